/*
 * Fills rows of page dots and stars. The dots and the event stars rebuild their whole list of
 * LightRow at a change, so a light never depends on its former state. StarsView follows the
 * records of the running event and its timer. The adventure stars hold fractions instead:
 * SetStarsRating sets the final fill, and CreateShowSequence then empties the stars and replays
 * them up to it, so it must be called second.
 */
#include "game/economy/widgets/bullets_and_stars.h"

#include <algorithm>

#include "base/records/fields.h"
#include "engine/tween/tween.h"
#include "game/map/level_timer_records.h"
#include "game/map/map_records.h"
#include "game/model/events/event_data.h"
#include "ui/sound/sounds.h"

template <class F>
void Fields(F& f, LightRow& r) {
    f("IsOn", r.IsOn);
}

void PaginationBulletGroup::Setup(int pages) {
    Dots.Show(std::vector<LightRow>(static_cast<std::size_t>(pages)));
    Select(0);
}

void PaginationBulletGroup::Select(int wanted) {
    // Without dots the upper bound would be -1, below the lower one, which std::clamp does not
    // allow.
    if (Dots.Count() == 0) return;
    page = std::clamp(wanted, 0, Dots.Count() - 1);
    std::vector<LightRow> rows(static_cast<std::size_t>(Dots.Count()));
    rows[static_cast<std::size_t>(page)].IsOn = true;
    Dots.Show(std::move(rows));
}

void StarsView::OnLinked() {
    Listeners.On<Added<PlayableTimeLimitedEvent>>(LinkedEntity(), [this] { SetStarsAmount(3); });
    Listeners.On<Removed<PlayableTimeLimitedEvent>>(LinkedEntity(), [this] { IsUsed = false; });
    Listeners.On<Added<LevelTimer>>(LinkedEntity(), [this] { FollowTimer(); });
    // Covers an event that was already there when the view was linked.
    if (Game().Has<PlayableTimeLimitedEvent>()) SetStarsAmount(3);
}

// Stopping sets the timer to 0, which must not bring the stars back.
void StarsView::FollowTimer() {
    const GameContext& game = Game();
    const auto* event = game.Find<PlayableTimeLimitedEvent>();
    if (UpdatesEnabled && event && !game.Has<LevelTimerStopped>())
        SetStarsAmount(event->Value->FulfilledRewardsCount());
}

void StarsView::SetStarsAmount(int amount) {
    std::vector<LightRow> rows(3);
    for (int i = 0; i < 3; ++i) rows[static_cast<std::size_t>(i)].IsOn = i < amount;
    Stars.Show(std::move(rows));
    IsUsed = true;
}

std::vector<AdventureModeStarView*> AdventureModeStarGroupView::Stars() const {
    std::vector<AdventureModeStarView*> stars;
    for (View* part : Parts()) {
        if (auto* star = dynamic_cast<AdventureModeStarView*>(part)) stars.push_back(star);
    }
    return stars;
}

// Each star takes up to 1 of what is left: 2.4 gives 1, 1 and 0.4. The limits apply to a partly
// filled star alone, so with {0.2, 0.8} a rating of 2.95 ends in 0.8, while full and empty stars
// stay exact.
void AdventureModeStarGroupView::SetStarsRating(float completedStars, Vec2 clampMinMax) {
    for (AdventureModeStarView* star : Stars()) {
        const float fill = std::clamp(completedStars, 0.0f, 1.0f);
        const bool isClamped = fill > 0 && fill < 1 && clampMinMax != Vec2{};
        star->SetFillAmount(isClamped ? std::clamp(fill, clampMinMax.X, clampMinMax.Y) : fill);
        completedStars -= 1;
    }
}

// `scope` is held by reference across the waits and must outlive the task. Each refilled star
// takes 0.2 + 0.3 seconds, so three take 1.5 after the first delay.
Task<> AdventureModeStarGroupView::CreateShowSequence(Scope& scope, double firstDelay, int notAnimatedStars) {
    constexpr double FillSeconds = 0.2, PunchSeconds = 0.3;
    std::vector<std::pair<AdventureModeStarView*, float>> toFill;
    for (int index = 0; AdventureModeStarView * star : Stars()) {
        // The index also counts stars that are skipped. Stars with no fill are left out, so they
        // cost no time and play no sound.
        if (index++ < notAnimatedStars || star->FillAmount() == 0) continue;
        toFill.emplace_back(star, star->FillAmount());
        star->SetFillAmount(0);
    }
    co_await Seconds(firstDelay, Time::Real);
    for (const auto& [star, fill] : toFill) {
        The<Tweens>().To<WidgetFill>({scope, star->CompletedStarImage}, fill, FillSeconds).On(Time::Real);
        co_await Seconds(FillSeconds, Time::Real);
        The<Tweens>()
            .Punch<WidgetScale>({scope, star->CompletedStarImage}, {0.3f, 0.3f}, PunchSeconds, 2)
            .On(Time::Real);
        CreateAppAudio("star");
        co_await Seconds(PunchSeconds, Time::Real);
    }
}
