/*
 * Decides whether an ad of each format may be shown, covers the game while a full-screen one runs
 * and reports how it went. A call for a full-screen ad first passes the refusals that need no
 * waiting, then awaits the provider; interstitials and rewarded videos afterwards record in
 * AdService what was shown or watched. Interstitials are paced by two values kept there, the time
 * of the last one and a count of skipped ones. The free functions at the end read the same two
 * values.
 */
#include "services/ads/ad_format_services.h"

#include "app/config/app_config.h"
#include "app/config/config.h"
#include "app/systems/game_state_service.h"
#include "base/core/log.h"
#include "base/text/true_or_false.h"
#include "services/ads/ad_service.h"
#include "services/publisher/orrivant.h"
#include "ui/system_popups/ad_popups.h"

static const Logger logger{"AdsService"};

static double SecondsSinceInterstitial(const AdService& ads) {
    return std::chrono::duration<double>(The<Clock>().UtcNow() - ads.LastInterstitialTime()).count();
}

bool BannerAdsService::TryShowBanner(bool adsDisabled) {
    if (adsDisabled || !The<GameStateService>().IsGameReady()) {
        logger.Debug("TryShowBanner - Ignore because ads are disabled");
        return false;
    }
    logger.Debug("TryShowBanner");
    return provider.TryShowBanner();
}

void BannerAdsService::DestroyBanner() {
    logger.Debug("DestroyBanner");
    provider.DestroyBanner();
}

// The hard conditions, which even forceShow cannot pass; the pacing is left to
// IsInterstitialAvailable.
bool InterstitialAdsService::CanShowInterstitial(bool adsDisabled) const {
    return !adsDisabled && provider.IsEnabled() && provider.IsAdReady();
}

bool InterstitialAdsService::IsInterstitialAvailable() const {
    const AppConfig& config = Config<AppConfig>();
    const double elapsed = SecondsSinceInterstitial(ads);
    logger.Debug("IsInterstitialAvailable - AdFreeSeconds: {} - elapsed: {}, AdFreeSkips: {}, AreAdsBlocked: {}",
                 config.AdFreeSeconds, elapsed, config.AdFreeSkips, ads.AreAdsBlocked());
    // Either condition is enough. With AdFreeSeconds 60 and AdFreeSkips 3, an interstitial 20
    // seconds after the last one is held back at 2 skips and allowed at 3.
    return !ads.AreAdsBlocked() && (elapsed >= config.AdFreeSeconds || ads.SkippedInterstitial >= config.AdFreeSkips);
}

Task<bool> InterstitialAdsService::ShowInterstitial(Scope& scope, bool adsDisabled, InterAdCallParameters parameters,
                                                    bool forceShow) {
    logger.Debug("ShowInterstitial");
    if (!CanShowInterstitial(adsDisabled)) {
        logger.Debug("ShowInterstitial - Cannot show interstitial. Ads disabled: {}, inters enabled: {}", adsDisabled,
                     provider.IsEnabled());
        co_return false;
    }
    if (!forceShow && !IsInterstitialAvailable()) {
        logger.Debug("ShowInterstitial - skip");
        co_return false;
    }

    const LoadingAd cover;
    co_await cover.Transition();
    // Asked again because the transition takes time, in which the ad may have stopped being ready.
    // The cover is a local, so it ends with this return too.
    if (!provider.IsAdReady()) co_return false;
    const ShowAdResult result = co_await provider.ShowAd(scope, std::move(parameters));
    // A failed show keeps the old time, so it does not start a new ad-free period.
    if (result.Success) ads.SetLastInterstitialTime(The<Clock>().UtcNow());
    co_return result.Success;
}

Task<ShowAdResult> RewardedVideoAdsService::ShowRewardedVideo(Scope& scope, bool videosDisabled,
                                                              RvAdCallParameters parameters) {
    // With videos off the player gets the reward without an ad; no event is sent and the watched
    // count stays as it is.
    if (PaysAtOnce(videosDisabled)) co_return {.Success = true, .Rewarded = true};
    if (!provider.IsAdReady()) {
        logger.Debug("ShowRewardedVideo - not ready");
        ShowNoAdsAvailablePopup();
        co_return {};
    }

    const Params item = Params().Set("item", parameters.Item);
    Orrivant::Event("rw_ad_tapped", parameters.Level, item);
    logger.Debug("ShowRewardedVideo");
    const LoadingAd cover;
    co_await cover.Transition();
    // Passed without std::move, unlike in ShowInterstitial, since the events below still read the
    // level, the item and the base parameters.
    const ShowAdResult result = co_await provider.ShowAd(scope, parameters);
    logger.Debug("DisplayRewardedVideo - Success: {}, Rewarded: {}", result.Success, result.Rewarded);

    // A video that was shown but not rewarded falls through both branches: no popup, no event, no
    // count.
    if (!result.Success) {
        Orrivant::Event("rw_ad_failed", parameters.Level, item);
        ShowNoAdsAvailablePopup();
    } else if (result.Rewarded) {
        if (!parameters.Item.empty()) parameters.BaseParams.Set("item", parameters.Item);
        Orrivant::Event("rw_ad_completed", parameters.Level, parameters.BaseParams);
        ads.RewardedVideoWatched();
    }
    co_return result;
}

Task<bool> AppOpenAdsService::ShowAppOpenAd(Scope& scope, bool adsDisabled, AdCallParameters where) {
    if (!IsAppOpenAdReady(adsDisabled)) {
        logger.Info("ShowAppOpenAd: Cannot show AppOpen ad. Ads disabled? {}; AdReady? {}", TrueOrFalse(adsDisabled),
                    TrueOrFalse(provider.IsAdReady()));
        co_return false;
    }

    logger.Debug("ShowAppOpenAd");
    const LoadingAd cover;
    Orrivant::Event("app_open_ad_started", -1);
    const ShowAdResult result = co_await provider.ShowAd(scope, std::move(where));
    if (result.Success) {
        Orrivant::Event("app_open_ad_completed", -1);
    } else {
        Orrivant::Event("app_open_ad_error", -1, Params().Set("error", result.Message));
    }
    // Requests the next ad after a success and a failure alike; a refusal above returns before
    // this.
    provider.LoadAd();
    co_return result.Success;
}

int GetRemainingAdFreeSkips(const AdService& ads) {
    return std::max(0, Config<AppConfig>().AdFreeSkips - ads.SkippedInterstitial);
}

float GetRemainingAdFreeSeconds(const AdService& ads) {
    return static_cast<float>(std::max(0.0, Config<AppConfig>().AdFreeSeconds - SecondsSinceInterstitial(ads)));
}

std::string_view GetAdTrigger(const AdService& ads) {
    // Comparing with 0 works because both functions clamp at 0. With 60 seconds and 3 skips
    // configured, 75 seconds and 1 skip leave 0 and 2, which gives "seconds".
    const bool bySeconds = GetRemainingAdFreeSeconds(ads) == 0, bySkips = GetRemainingAdFreeSkips(ads) == 0;
    if (bySeconds) return bySkips ? "seconds + skips" : "seconds";
    return bySkips ? "skips" : "";
}
