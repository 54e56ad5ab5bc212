/*
 * Draws and drives the strip of buttons under a level. A UiBottomUiButton turns touches into its
 * look, its sound and the signal Clicked, and a BottomUiButton finds it in its template.
 * BottomUiView listens for levels that start, end or fail, decides whether the strip belongs on
 * the screen, and fades it in or out.
 */
#include "level_loop/views/bottom_ui.h"

#include "app/config/config.h"
#include "app/config/config_catalog.h"
#include "base/math/curve.h"
#include "engine/tween/tween.h"
#include "level_loop/level_config.h"
#include "level_loop/level_records.h"
#include "level_loop/level_service.h"
#include "ui/sound/sounds.h"
#include "ui/themes/theme_config.h"

static constexpr double FadeSeconds = 0.5;

void UiBottomUiButton::OnEnabled() {
    The<ConfigCatalog>().Changed.Connect(WhileOn, [this](std::string_view) { ShowLook(false); });
    Listen();
}

void UiBottomUiButton::OnRenewed() {
    UiView::OnRenewed();
    Listen();
}

void UiBottomUiButton::Listen() {
    Root().Touched().Connect(WhileOn, [this](const Touching& touch) { OnTouched(touch); });
    // Applies the stored state to the root again, so that a button disabled earlier stays disabled
    // after it is renewed.
    SetInteractable(isInteractable);
}

void UiBottomUiButton::SetInteractable(bool value) {
    isInteractable = value;
    Root().SetEnabled(value);
    ShowLook(false);
}

// A disabled widget gets no touches.
void UiBottomUiButton::OnTouched(const Touching& touch) {
    using enum Touching::Step;
    if (touch.Is == Down) CreateAppAudio(Config<ThemeConfig>().BottomUiButton.Sound.Key);
    if (touch.Is == Down || touch.Is == Up || touch.Is == Exit) ShowLook(touch.Is == Down);
    if (touch.Is == Click) Clicked.Raise();
}

void UiBottomUiButton::ShowLook(bool isPressed) {
    const UiBottomUiButtonStyleContent& style = Config<ThemeConfig>().BottomUiButton;
    frame.SetTint(style.BorderColor);
    icon.SetTint(style.IconColor);
    const Gradient letters{{{.Tint = style.LabelColor}}};  // a tint would colour the ground of the label
    label.SetGradient(&letters);
    // Disabled wins over pressed, whatever isPressed says.
    Root().SetAlpha(!Root().IsEnabled() ? style.AlphaOnDisable : isPressed ? style.AlphaOnPress : 1);
}

UiBottomUiButton& BottomUiButton::Button() const {
    UiBottomUiButton* const button = Part<UiBottomUiButton>();
    if (!button) Fail("template '{}' holds no UiBottomUiButton", TemplateName());
    return *button;
}

void BottomUiView::OnLinked() {
    const auto update = [this] { UpdateVisible(); };
    Heard.On<Added<CurrentLevel>>(LinkedEntity(), [this] { OnLevelStarted(); });
    Heard.On<Added<LevelComplete>>(LinkedEntity(), update);
    Heard.On<Removed<LevelComplete>>(LinkedEntity(), update);
    Heard.On<Added<LevelFailed>>(LinkedEntity(), update);
    Heard.On<Removed<LevelFailed>>(LinkedEntity(), update);

    Root().MoveTo(0);
    // No level has the number -1, so the first start after linking does not pass for a restart.
    lastLevel = -1;
    isActive = false;
    fade.End();
    Root().SetAlpha(0);
    ShowButtons(false);
}

void BottomUiView::OnLevelStarted() {
    const int level = LevelService::CompletedLevels();
    // The first start of level 4 finds another number in lastLevel and leaves the strip inactive;
    // starting 4 again finds 4 and activates it. The comparison must come before lastLevel is
    // overwritten.
    isActive = level == lastLevel || The<GameContext>().Has<LevelHint>();
    lastLevel = level;
    UpdateVisible();
}

bool BottomUiView::IsVisible() const {
    // The minimum counts completed levels: with 3, the strip can first appear on the fourth level.
    return DefaultGameUiView::IsVisible() && isActive && !LevelService::HasLevelEnded() && LevelService::IsRunning() &&
           LevelService::CompletedLevels() >= Config<LevelConfig>().MinLevelForBottomUi;
}

void BottomUiView::UpdateVisible() {
    fade.Reopen(WhileLinked);
    if (IsVisible()) {
        // The buttons are on before the fade in begins, but are switched off only when the fade
        // out is done, so both fades can be seen.
        ShowButtons(true);
        The<Tweens>().To<WidgetAlpha>({fade, Root()}, 1, FadeSeconds);
    } else {
        The<Tweens>().To<WidgetAlpha>({fade, Root()}, 0, FadeSeconds).OnDone([this] { ShowButtons(false); });
    }
}

void BottomUiView::ShowButtons(bool shown) {
    for (View* part : Parts()) {
        // Other parts of the strip, such as its decoration, are not switched.
        if (dynamic_cast<BottomUiButton*>(part)) part->SetOn(shown);
    }
}
