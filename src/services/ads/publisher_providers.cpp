/*
 * Adapts the callback-driven ad manager and mediation kit to coroutines that return one
 * ShowAdResult per show. InitializeAds must run before a show, because it connects the events that
 * complete a PendingShow. ShowAd checks readiness, starts the ad inside PendingShow::Run and waits
 * there until an event or the time limit supplies the result. The banner has no such result and
 * tracks its state in isCreated, while the debug ads report success after a second without showing
 * anything.
 */
#include "services/ads/publisher_providers.h"

#include "app/config/remote_values.h"
#include "base/core/enums.h"
#include "base/core/log.h"
#include "services/ads/ad_service.h"
#include "services/ads/manager/ad_manager.h"
#include "services/attribution/attribution.h"
#include "services/lifetime_value/lifetime_value.h"
#include "services/publisher/adapters/attribution_adapter.h"

static const Logger logger{"AdProvider"};

Task<ShowAdResult> PendingShow::Run(Scope&, std::function<void()> show, std::function<void()> giveUp) {
    // Both resets come before show(), which may raise its events at once. A result set during that
    // call ends the wait before the first frame.
    result.reset();
    hasAppeared = false;
    show();

    // Time in the background does not count, because no ad can appear then.
    for (double waited = 0; !result;) {
        co_await NextFrame();
        // Each frame adds at most LargestDelta, so one long stall cannot use up the limit. Once
        // the ad has appeared the count stops, and the wait lasts until a result arrives, however
        // long the ad runs.
        if (!hasAppeared) waited += std::min<double>(The<Clock>().UnscaledDelta(), Clock::LargestDelta);
        if (!result && waited >= TimeOutSeconds) {
            logger.Warn("no ad appeared within {} seconds", TimeOutSeconds);
            // The result is set before giveUp(), so a failure event raised by giving up cannot
            // replace this message.
            result = ShowAdResult{.Message = "No ad appeared"};
            giveUp();
        }
    }
    co_return *result;
}

void PendingShow::Complete(ShowAdResult given) {
    // The first result wins. An event that arrives after the time limit is dropped, and Run clears
    // the slot for the next show.
    if (!result) result = std::move(given);
}

// --- Interstitials

void TemblaInterstitialAdProvider::InitializeAds() {
    isEnabledInConfig = The<RemoteValues>().Get("fendral_interstitial_enabled", false);
    logger.Debug("Initializing Interstitials Ads: _areInterstitialsEnabledInConfig {}", isEnabledInConfig);
    manager.OnTemblaAdsInterstitialShownEvent.Connect(life, [this] {
        logger.Debug("Interstitial opened");
        pending.AdAppeared();
    });
    manager.OnTemblaAdsInterstitialDismissedEvent.Connect(life, [this] {
        logger.Debug("Interstitial closed");
        // Closing is what completes an interstitial; its opening only stops the time limit.
        pending.Complete({.Success = true});
    });
    manager.OnTemblaAdsInterstitialAdShowFailedEvent.Connect(life, [this] {
        logger.Debug("Failed to show inter");
        pending.Complete({});
    });
}

// The remote switch is read once, in InitializeAds. Until then isEnabledInConfig decides the
// answer by its initial value.
bool TemblaInterstitialAdProvider::IsAdReady() const { return isEnabledInConfig && manager.IsInterstitialReady(); }

Task<ShowAdResult> TemblaInterstitialAdProvider::ShowAd(Scope& scope, InterAdCallParameters parameters) {
    if (!IsAdReady()) {
        logger.Debug("ShowAd - {}", isEnabledInConfig ? "not loaded yet" : "interstitials disabled");
        co_return {};
    }
    logger.Debug("Show ad {}", NameOf(parameters.AdSource));
    // The parameters live in this coroutine's frame, so the lambda may capture them by reference
    // while the show is awaited. Abandoning the show on a timeout tells the manager that nobody
    // waits for it any more.
    co_return co_await pending.Run(
        scope, [&] { manager.ShowInterstitial(parameters.AdSource); }, [this] { manager.AbandonShow(); });
}

// --- Rewarded videos

void TemblaRewardedAdProvider::InitializeAds() {
    isEnabledInConfig = The<RemoteValues>().Get("fendral_rewarded_enabled", false);
    manager.OnTemblaAdsRewardedVideoShownEvent.Connect(life, [this] { pending.AdAppeared(); });
    manager.RewardedAdResultCallback.Connect(life, [this](TBRewardedAdResult result) {
        logger.Debug("Rewarded result: {}", NameOf(result));
        // Success and reward are separate. A result that is neither Failed nor Finished gives
        // Success without Rewarded, so callers must check Rewarded before paying out.
        pending.Complete(
            {.Success = result != TBRewardedAdResult::Failed, .Rewarded = result == TBRewardedAdResult::Finished});
    });
}

bool TemblaRewardedAdProvider::IsAdReady() const { return manager.IsRewardedVideoAvailable(); }

Task<ShowAdResult> TemblaRewardedAdProvider::ShowAd(Scope& scope, RvAdCallParameters parameters) {
    if (!IsAdReady()) {
        logger.Debug("ShowAd - not loaded yet");
        co_return {};
    }
    logger.Debug("Show ad category: {}, source: {}, item: {}", NameOf(parameters.AdCategory),
                 NameOf(parameters.AdSource), parameters.Item);
    co_return co_await pending.Run(
        scope, [&] { manager.ShowRewardedVideo(parameters.AdCategory, parameters.AdSource, parameters.Item); },
        [this] { manager.AbandonShow(); });
}

// --- The banner

void TemblaBannerAdProvider::InitializeBannerAds() {
    isEnabledInConfig = The<RemoteValues>().Get("fendral_banner_enabled", false);
    // No fill is an everyday answer, so it is not logged as an error.
    manager.OnTemblaAdsAdFailedEvent.Connect(
        life, [](const std::string& message) { logger.Warn("Banner Ad Load Failed: {}", message); });
    manager.OnTemblaAdsAdLoadedEvent.Connect(life, [this] {
        // A load can be reported after the banner was destroyed. Without this check it would
        // reserve room for a banner that is gone.
        if (isCreated) ads.SetRoomForBanner(true);
    });
    manager.OnTemblaAdsAdClickedEvent.Connect(life, [] { logger.Debug("OnBannerAdClickedEvent"); });
}

bool TemblaBannerAdProvider::IsBannerVisible() const { return manager.Banner().IsVisible(); }

void TemblaBannerAdProvider::SetBannerBackgroundColor(Color color) {
    // The colour is passed on only before the banner is created; later calls have no effect until
    // DestroyBanner has run.
    if (!isCreated) manager.Banner().SetBannerBackground(ToText(color));
}

// Returns true only for the call that creates the banner. A banner that already exists gives
// false, just like a disabled one or an SDK that is not ready.
bool TemblaBannerAdProvider::TryShowBanner() {
    if (!isEnabledInConfig || isCreated) return false;
    if (!ads.TemblaAdsInitialized()) {
        logger.Warn("Trying to show banner while Tembla Ads is not initialized.");
        return false;
    }
    // Set before the load, because the loaded event makes room only for a created banner and would
    // otherwise be ignored if it came at once.
    isCreated = true;
    manager.Banner().LoadBanner(false);
    logger.Debug("TryShowBanner Banner Position: BottomCenter");
    manager.Banner().ShowBanner();
    ads.TriggerBannerVisibleChanged(true);
    return true;
}

void TemblaBannerAdProvider::DestroyBanner() {
    logger.Debug("DestroyBanner");
    // A call without a banner is logged, but the steps below still run, so the view, the reserved
    // room and the listeners end in the hidden state either way.
    if (!std::exchange(isCreated, false)) logger.Warn("Called 'Destroy Banner' but no banner is yet created!");
    manager.Banner().HideBanner();
    manager.Banner().DestroyBanner();
    ads.SetRoomForBanner(false);
    ads.TriggerBannerVisibleChanged(false);
}

// --- App-open ads

AppOpenAdProvider::AppOpenAdProvider(MediationKit& kit, std::string unit) : kit(kit), adUnitId(std::move(unit)) {
    logger.Debug("AppOpenAdProvider Constructor: AdUnitId -> {}", adUnitId);
}

void AppOpenAdProvider::InitializeAds() {
    logger.Debug("AppOpenAdProvider: InitializeAds");
    AdCallbacks& on = kit.On(AdFormat::AppOpen);
    // Only notes that an ad has arrived. IsAdReady also asks the kit, so this flag alone does not
    // make an ad showable.
    on.Loaded.Connect(life, [this](const AdInfo& ad) {
        logger.Debug("OnAppOpenAdLoadedEvent - {}", ad.AdUnitIdentifier);
        logger.Debug("AppOpen Ad loaded {}", ad.AdUnitIdentifier);
        isLoaded = true;
    });
    on.LoadFailed.Connect(life, [](const ErrorInfo& error) {
        logger.Debug("OnAppOpenAdLoadFailedEvent, error: {}", error.CodeName());
        logger.Debug("Ad load failed {} with error {} : {}", error.AdUnitIdentifier, error.CodeName(), error.Message);
    });
    on.Displayed.Connect(life, [this](const AdInfo& ad) {
        logger.Debug("OnAppOpenAdDisplayedEvent - {}", ad.AdUnitIdentifier);
        pending.AdAppeared();
    });
    on.Clicked.Connect(life,
                       [](const AdInfo& ad) { logger.Debug("OnAppOpenAdClickedEvent - {}", ad.AdUnitIdentifier); });
    on.Hidden.Connect(life, [this](const AdInfo& ad) {
        logger.Debug("OnAppOpenAdHiddenEvent - {}", ad.AdUnitIdentifier);
        pending.Complete({.Success = true});
    });
    on.DisplayFailed.Connect(life, [this](const ErrorInfo& error, const AdInfo& ad) {
        logger.Debug("OnAppOpenAdFailedToDisplayEvent, error: {} - {}", error.CodeName(), ad.AdUnitIdentifier);
        logger.Debug("AppOpen Ad display failed {} with error {} : {}", error.AdUnitIdentifier, error.CodeName(),
                     error.Message);
        // Passes the kit's message on to whoever awaits ShowAd. If the time limit has already
        // given a result, this one is dropped.
        pending.Complete({.Message = error.Message});
    });
    on.RevenuePaid.Connect(life, TrackAppOpenAdRevenue);
}

void AppOpenAdProvider::LoadAd() {
    if (adUnitId.empty()) return logger.Warn("Can't load an empty AppOpen Ad Unit id");
    logger.Debug("AppOpenAds: Try Load Ad: {}", adUnitId);
    // Cleared before the request, so that the previous load no longer counts while the new one is
    // under way. The loaded event sets it again.
    isLoaded = false;
    logger.Debug("AppOpenAdProvider: Try to load Ad {}", adUnitId);
    kit.Load(AdFormat::AppOpen, adUnitId);
}

bool AppOpenAdProvider::IsAdReady() const { return isLoaded && kit.IsReady(AdFormat::AppOpen, adUnitId); }

Task<ShowAdResult> AppOpenAdProvider::ShowAd(Scope& scope, AdCallParameters) {
    if (!IsAdReady()) {
        logger.Debug("ShowAd - AppOpen ads not loaded yet");
        // A show that finds nothing ready starts a load for a later attempt and returns at once;
        // it does not wait for that load.
        LoadAd();
        co_return {};
    }
    logger.Debug("Showing AppOpen ad {}", adUnitId);
    co_return co_await pending.Run(scope, [this] { kit.Show(AdFormat::AppOpen, adUnitId); }, [] {});
}

void AppOpenAdProvider::TrackAppOpenAdRevenue(const AdInfo& ad) {
    logger.Debug("OnAppOpenAdRevenuePaidEvent - {}", ad.AdUnitIdentifier);
    // A negative amount is refused before either service sees it, so it cannot lower the lifetime
    // value. Zero passes and is reported.
    if (ad.Revenue < 0) return logger.Error("an app-open ad reported the negative revenue {}", ad.Revenue);
    // The lifetime value is optional here, but attribution is reported in any case. The amount is
    // added before TrackLtv, so that the tracked total includes this ad.
    if (LtvService* ltv = Maybe<LtvService>()) {
        ltv->IncreaseAdLtv(static_cast<float>(ad.Revenue));
        TrackLtv(*ltv);
    }
    The<Attribution>().TrackAdRevenue({.Source = std::string(OrrivantAttributionManager::MediationRevenueSource),
                                       .Revenue = {ad.Revenue, "USD"},
                                       .Network = ad.NetworkName,
                                       .Unit = ad.AdUnitIdentifier,
                                       .Placement = ad.Placement,
                                       .CallbackParameters = {},
                                       .PartnerParameters = {{"ad_format", "FullScreen"}}});
}

// --- Debug ads

static Task<ShowAdResult> SucceedInASecond(Scope&, std::string parameters) {
    logger.Debug("ShowAd {}", parameters);
    co_await Seconds(1, Time::Real);
    co_return {.Success = true};
}

void DebugAds::InitializeAds() { logger.Debug("InitializeAds"); }
void DebugAds::LoadAd() { logger.Debug("LoadAd"); }
void DebugAds::InitializeBannerAds() { logger.Debug("InitializeBannerAds"); }
void DebugAds::DestroyBanner() { logger.Debug("DestroyBanner"); }

Task<ShowAdResult> DebugAds::ShowAd(Scope& scope, InterAdCallParameters parameters) {
    // Hands back the helper's task directly, since there is nothing left to do after the wait.
    return SucceedInASecond(scope, parameters.ToString());
}

Task<ShowAdResult> DebugAds::ShowAd(Scope& scope, AdCallParameters where) {
    return SucceedInASecond(scope, where.ToString());
}

Task<ShowAdResult> DebugAds::ShowAd(Scope& scope, RvAdCallParameters parameters) {
    // Awaited here instead of returned, because the reward comes after it. The helper's result is
    // discarded, as it lacks Rewarded, and a fixed 0.1 is added to the lifetime value in place of
    // real revenue.
    co_await SucceedInASecond(scope, parameters.ToString());
    The<LtvService>().IncreaseAdLtv(0.1f);
    co_return {.Success = true, .Rewarded = true};
}
