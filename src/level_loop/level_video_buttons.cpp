/*
 * Offers a reward for watching a video while a level is in play. A click notes the attempt,
 * disables the button and waits for the video; the reward follows only if it was earned and the
 * same attempt is still in play. A hint then restarts the level, and a skip completes it.
 */
#include "level_loop/level_video_buttons.h"

#include "level_loop/level_events.h"
#include "level_loop/level_records.h"
#include "level_loop/level_service.h"
#include "services/ads/ad_service.h"

void LevelVideoButton::OnLinked() {
    isWatching = false;
    Button().RemoveAllClickListeners();  // a pooled view is linked more than once
    Button().AddClickListener([this](UiBottomUiButton&) { WatchVideo(WhileLinked).Forget(); });
    Listeners.On<Added<CurrentLevel>>(LinkedEntity(), [this] { UpdateVisibility(); });
    Listeners.On<Added<LevelFailed>>(LinkedEntity(), [this] { UpdateVisibility(); });
    UpdateVisibility();
}

void LevelVideoButton::UpdateVisibility() { SetEnabled(!isWatching && !Game().Has<LevelFailed>() && IsOffered()); }

Task<> LevelVideoButton::WatchVideo(Scope& scope) {
    const std::optional<int> attempt = LevelService::AttemptInPlay();
    if (!attempt) co_return;
    // Set before the update, so that the button is disabled and a second click cannot ask for
    // another video.
    isWatching = true;
    UpdateVisibility();
    const bool isEarned = co_await The<AdService>().ShowRewardedVideo(scope, {"level", adLocation});
    isWatching = false;
    if (isEarned && LevelService::AttemptInPlay() == attempt) Reward();
    UpdateVisibility();
}

void LevelHintView::OnLinked() {
    LevelVideoButton::OnLinked();
    Listeners.On<Added<LevelHint>>(LinkedEntity(), [this] { UpdateVisibility(); });
    Listeners.On<Removed<LevelHint>>(LinkedEntity(), [this] { UpdateVisibility(); });
}

bool LevelHintView::IsOffered() const { return !Game().Has<LevelHint>(); }

void LevelHintView::Reward() {
    LevelService::MetaData().Hint = true;
    LevelService::SaveMetaData();
    Game().Replace(LevelEndResult{"hint"});
    // The hint has to be in place before the restart below, since BottomUiView looks for it when a
    // level starts.
    Game().Replace(LevelHint{LevelService::CompletedLevels()});
    LevelHintTrackingExtension::TrackLevelHint(TrackedLevel::InPlay());
    LevelService::StartCurrentLevel();
}

void LevelSkipView::Reward() {
    LevelService::MetaData().Skipped = true;
    LevelService::SaveMetaData();
    Game().Replace(LevelEndResult{"skip"});
    TrackLevelSkip(LevelService::MetaData());
    // Completing the level comes last, so that what reacts to it finds the metadata and the result
    // "skip".
    Game().Set<LevelComplete>(true);
}

void LevelSkipView::TrackLevelSkip(const LevelMetaData& data) {
    LevelSkipTrackingExtension::TrackLevelSkip(TrackedLevel::InPlay(), data);
}
