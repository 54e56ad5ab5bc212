/*
 * Counts a retry, saves and tracks it, then shows an interstitial and starts the level again. The
 * attempt noted at the tap is compared again after the ad.
 */
#include "level_loop/restart_button.h"

#include "level_loop/level_events.h"
#include "level_loop/level_records.h"
#include "level_loop/level_service.h"
#include "services/ads/ad_service.h"

void RestartButton::Restart(const Act& act) {
    const std::optional<int> attempt = LevelService::AttemptInPlay();
    if (!attempt || attempt == restartedAttempt) return;
    // Remembered before the ad, so a second tap during it neither counts another retry nor shows
    // another ad.
    restartedAttempt = attempt;

    ++LevelService::MetaData().Retries;
    LevelService::SaveMetaData();
    Game().Replace(LevelEndResult{"retry"});
    TrackLevelRestart(LevelService::MetaData());
    RestartAfterAd(WhileLinked, *attempt, act.Widget).Forget();
}

void RestartButton::TrackLevelRestart(const LevelMetaData& data) {
    LevelTrackingExtension::TrackLevelRetry(TrackedLevel::InPlay(), data);
}

Task<> RestartButton::RestartAfterAd(Scope& scope, int attempt, Widget button) {
    co_await The<AdService>().ShowInterstitial(scope, {"level", "level_retry"}, button);
    OnInterstitialComplete.Raise();
    // If another attempt is in play by now, it is left alone.
    if (LevelService::AttemptInPlay() == attempt) LevelService::StartCurrentLevel();
}
