/*
 * Runs the popups at the end of a level, from the staged entrance to the start of the next
 * attempt. Linking picks a title, Show plays the entrance and later enables the button, and
 * OnContinue hands over to the subclass, which awaits an ad or a rating request before it starts a
 * level and closes. The entrance and that wait share the scope whileOpen, so Show must reopen it
 * before either begins.
 */
#include "level_loop/level_end_popups.h"

#include "app/config/config.h"
#include "base/containers/lists.h"
#include "base/math/random.h"
#include "base/text/text.h"
#include "engine/tween/tween.h"
#include "level_loop/level_config.h"
#include "level_loop/level_service.h"
#include "services/ads/ad_service.h"
#include "ui/rating/app_rating.h"
#include "ui/texts/localization.h"

namespace {

constexpr double FadeSeconds = 0.5;
constexpr float SlideDistance = 50;

// Empty entries are dropped before the pick, so "a,,b" gives a or b, and an empty list gives an
// empty text.
std::string RandomEntry(const std::string& list) {
    std::vector<std::string_view> entries = Split(list);
    std::erase(entries, std::string_view());
    return entries.empty() ? "" : std::string(Trimmed(The<RandomServices>().View.Element(entries)));
}

// RatePopupLevelStart counts from 1 and CompletedLevels from 0, so a start at level 5 is compared
// as 4.
bool IsRatingDue() {
    const LevelConfig& config = Config<LevelConfig>();
    return !The<AppRatingService>().IsAppRated() &&
           IsInSequence(LevelService::CompletedLevels(), config.RatePopupLevelStart - 1, config.RatePopupLevelInterval);
}

}  // namespace

Task<> LevelCompleteHelper::Continue(Scope& scope, Widget button, std::string location) {
    if (IsRatingDue()) {
        co_await The<AppRatingService>().RateOrganically(scope, "level_complete", true);
    } else {
        co_await The<AdService>().ShowInterstitial(scope, {"level", std::move(location)}, button);
    }
}

void LevelEndPopupView::Describe(Names& names) {
    names("TitleText", TitleText)("Emoji", emoji)("Title", title)("Subtitle", subtitle);
    names("ContinueButton", continueButton)("Continue", &LevelEndPopupView::OnContinue);
}

void LevelEndPopupView::OnLinked() {
    hasContinued = false;
    TitleText = RandomEntry(Localized(titlesKey));
}

void LevelEndPopupView::Show(std::function<void()> done) {
    ModalStageView::Show(std::move(done));
    whileOpen.Reopen(WhileLinked);

    Tweens& tweens = The<Tweens>();
    const Tween sequence = tweens.Sequence(whileOpen);
    const auto fadeIn = [&](Widget widget, double at) {
        widget.SetAlpha(0);
        sequence.Insert(at, tweens.To<WidgetAlpha>(widget, 1, FadeSeconds));
    };
    const auto slideIn = [&](Widget widget, double at) {
        fadeIn(widget, at);
        widget.SetShift({0, -SlideDistance});
        sequence.Insert(at, tweens.To<WidgetShift>(widget, Vec2{}, FadeSeconds));
    };
    fadeIn(emoji, 0.3);
    slideIn(title, 0.4);
    slideIn(subtitle, 0.5);
    slideIn(continueButton, 1.5);

    continueButton.SetEnabled(false);
    // The button fades in from 1.5 to 2 seconds. A delay of 1.5 enables it as the fade starts, a
    // delay of 2 as it ends.
    sequence.CallAt(continueDelay, [this] { continueButton.SetEnabled(true); });
}

void LevelEndPopupView::Hide(std::function<void()> done) {
    // Ended first, so that the delayed enabling cannot reach the button during the closing
    // animation.
    whileOpen.End();
    ModalStageView::Hide(std::move(done));
}

void LevelEndPopupView::OnContinue() {
    // A second click while the ad or the rating is awaited would start a level twice.
    if (std::exchange(hasContinued, true)) return;
    continueButton.SetEnabled(false);
    Continue(whileOpen, continueButton).Forget();
}

Task<> LevelCompletePopupView::Continue(Scope& scope, Widget button) {
    co_await LevelCompleteHelper::Continue(scope, button);
    StartNextLevel();
}

void LevelCompletePopupView::StartNextLevel() {
    LevelService::StartNextLevel();
    Close();
}

Task<> LevelFailPopupView::Continue(Scope& scope, Widget button) {
    co_await The<AdService>().ShowInterstitial(scope, {"level", "level_fail"}, button);
    RestartLevel();
}

void LevelFailPopupView::RestartLevel() {
    LevelService::StartCurrentLevel();
    Close();
}
