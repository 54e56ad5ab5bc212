/*
 * Runs the buttons at the bottom of a level: how one looks and answers touches, and when the group
 * is on show. A button takes its colours from the theme and repaints on every change of press,
 * state or configuration. The view decides at each level start whether the buttons are due, then
 * fades them in or out as the level ends or goes on.
 */
#include "level_loop/bottom_ui.h"

#include "app/config/config.h"
#include "app/config/config_catalog.h"
#include "base/math/curve.h"
#include "engine/canvas/interface.h"
#include "engine/tween/tween.h"
#include "level_loop/level_config.h"
#include "level_loop/level_records.h"
#include "level_loop/level_service.h"
#include "ui/sound/sounds.h"
#include "ui/themes/theme_config.h"

static constexpr double FadeSeconds = 0.5;

void UiBottomUiButton::OnEnabled() {
    The<ConfigCatalog>().Changed.Connect(WhileOn, [this](std::string_view) { ShowLook(false); });
    SetUpWidgets();
}

void UiBottomUiButton::OnRebuilt() {
    UiView::OnRebuilt();
    SetUpWidgets();
}

// The canvas does not announce that an ancestor was enabled or disabled.
void UiBottomUiButton::OnFrame() {
    if (Root().IsEnabled() != looksEnabled) ShowLook(false);
}

void UiBottomUiButton::SetUpWidgets() {
    isThemeable = The<Interface>().Attribute(TemplateName(), "Themeable") != "no";
    hitArea.Touched().Connect(WhileOn, [this](const TouchEvent& touch) { OnTouched(touch); });
    // Puts the remembered state back on the widgets after a rebuild and repaints them.
    SetEnabled(isEnabled);
}

int UiBottomUiButton::AddClickListener(UiButtonClickDelegate listener) {
    clickListeners.emplace(++lastListenerId, std::move(listener));
    return lastListenerId;
}

void UiBottomUiButton::SetEnabled(bool value) {
    isEnabled = value;
    Root().SetEnabled(value);
    ShowLook(false);
}

const UiBottomUiButtonStyleContent& UiBottomUiButton::GetStyleContent(UiBottomUiButtonStyle) {
    return Config<ThemeConfig>().BottomUiButton;
}

void UiBottomUiButton::OnTouched(const TouchEvent& touch) {
    using Action = TouchEvent::Action;
    // The release comes before the check, so a button that is disabled while held down still loses
    // its pressed look.
    if (touch.Type == Action::Up || touch.Type == Action::Exit) ShowLook(false);
    if (!RespondsToInteraction()) return;
    if (touch.Type == Action::Down) {
        ShowLook(true);
        CreateAppAudio(GetStyleContent(Style).Sound.Key);
    } else if (touch.Type == Action::Click) {
        Click();
    }
}

void UiBottomUiButton::Click() {
    const auto listeners = clickListeners;  // a listener may add or remove listeners
    for (const auto& [id, listener] : listeners) listener(*this);
}

void UiBottomUiButton::ShowLook(bool isPressed) {
    // Noted even for a button without a theme; otherwise OnFrame would find a difference and call
    // this again in every frame.
    looksEnabled = Root().IsEnabled();
    if (!isThemeable) return;
    const UiBottomUiButtonStyleContent& style = GetStyleContent(Style);
    frame.SetTint(style.BorderColor);
    icon.SetTint(style.IconColor);
    const Gradient letters{{{.Tint = style.LabelColor}}};  // a tint would colour the ground of the label
    label.SetGradient(&letters);
    // Disabled wins over pressed.
    Root().SetAlpha(!looksEnabled ? style.AlphaOnDisable : isPressed ? style.AlphaOnPress : 1);
}

void BottomUiButton::SetEnabled(bool value) {
    Button().SetEnabled(value);
    Button().IsInteractable = value;
}

UiBottomUiButton& BottomUiButton::Button() const { return *Part<UiBottomUiButton>(); }

void BottomUiView::OnLinked() {
    const auto update = [this] { UpdateVisible(); };
    Listeners.On<Added<CurrentLevel>>(LinkedEntity(), [this] { OnLevelStarted(); });
    Listeners.On<Added<LevelComplete>>(LinkedEntity(), update);
    Listeners.On<Removed<LevelComplete>>(LinkedEntity(), update);
    Listeners.On<Added<LevelFailed>>(LinkedEntity(), update);
    Listeners.On<Removed<LevelFailed>>(LinkedEntity(), update);

    Root().MoveTo(0);
    // No count of completed levels is -1, so the first start after linking is not taken for a
    // repeat.
    lastLevel = -1;
    isActive = false;
    fade.End();
    Root().SetAlpha(0);
    ShowButtons(false);
}

void BottomUiView::OnLevelStarted() {
    const int level = LevelService::CompletedLevels();
    // The buttons are for a level started again, or for one with a hint. With 7 levels completed,
    // the first start compares 7 with -1 and leaves them off; a restart compares 7 with 7 and
    // turns them on.
    isActive = level == lastLevel || Game().Has<LevelHint>();
    lastLevel = level;
    UpdateVisible();
}

bool BottomUiView::IsVisible() const {
    return DefaultGameUiView::IsVisible() && isActive && !LevelService::HasLevelEnded() && LevelService::IsRunning() &&
           LevelService::CompletedLevels() >= Config<LevelConfig>().MinLevelForBottomUi;
}

void BottomUiView::UpdateVisible() {
    // Renewing the scope drops a fade still under way, so that an earlier fade-out cannot hide the
    // buttons after they were called back.
    fade.Reopen(WhileLinked);
    if (IsVisible()) {
        ShowButtons(true);
        The<Tweens>().To<WidgetAlpha>({fade, Root()}, 1, FadeSeconds);
    } else {
        // The buttons stay shown until the fade is over, or they would vanish at once.
        The<Tweens>().To<WidgetAlpha>({fade, Root()}, 0, FadeSeconds).OnDone([this] { ShowButtons(false); });
    }
}

void BottomUiView::ShowButtons(bool shown) {
    for (View* part : Parts()) {
        // Only the buttons are switched; other parts of the view keep their state.
        if (dynamic_cast<BottomUiButton*>(part)) part->SetShown(shown);
    }
}
