/*
 * Builds the ads at start-up and adds their debug pages. CreateAds comes first: it makes the
 * manager, the providers and AdFormatServices, and initialises AdService, which the other steps
 * then use. ShowAppOpenAds may hold the loading while an app-open ad arrives, and leaves an
 * AppOpenAds object behind that shows ads when the player returns. InitAds starts the service and
 * shows the banner once the game is ready. Without a MediationKit CreateAds makes nothing.
 */
#include "services/ads/loaders.h"

#include "app/config/config.h"
#include "app/config/config_catalog.h"
#include "app/config/service_config.h"
#include "app/debug/debug_page.h"
#include "app/hub/app_paused_service.h"
#include "app/hub/fendral_service.h"
#include "app/loading/loader.h"
#include "app/startup/registry.h"
#include "app/systems/game_state_service.h"
#include "base/core/log.h"
#include "engine/device/journal.h"
#include "services/ads/ad_format_services.h"
#include "services/ads/ad_network_on_desk.h"
#include "services/ads/ad_service.h"
#include "services/ads/banner_room.h"
#include "services/ads/manager/ad_manager.h"
#include "services/ads/publisher_providers.h"
#include "services/publisher/orrivant_core.h"
#include "ui/themes/theme_config.h"

static const Logger logger{"AdsLoader"};

namespace {

bool IsGameReady() { return The<GameStateService>().IsGameReady(); }

std::string AppOpenAdUnitId(const ServiceConfig& config, const CurrentPlatformData& platform) {
    if (platform.IsAndroid) return config.AndroidAppOpenAdUnitId;
    return platform.IsIos ? config.IosAppOpenAdUnitId : "Editor-AppOpenAdUnitId";
}

// Waits in real time, and returns whether the condition came true.
Task<bool> HoldsWithin(Scope&, double seconds, std::function<bool()> holds) {
    const double end = The<Clock>().UnscaledTime() + seconds;
    co_await Until([&] { return holds() || The<Clock>().UnscaledTime() >= end; });
    // Asks once more instead of reporting a timeout, so a condition that comes true just as the
    // time runs out still counts.
    co_return holds();
}

// Requests an app-open ad when it is made, then shows ads during loading, through
// TryShowAppOpenAd, and after long enough absences, through the pause signal.
class AppOpenAds {
public:
    // Starting from now gives a sensible time away even if the first signal is a return without a
    // pause before it.
    AppOpenAds() : lastPauseTime(The<Clock>().UtcNow()) {
        The<AppPausedService>().PauseChanged.Connect(life, [this](bool paused) { OnAppPauseChanged(paused); });
        Request();
    }

    static void Request() {
        The<AdService>().InitializeAppOpenAds();
        The<AdService>().LoadAppOpenAd();
    }

    // An ad that comes after the game is ready would interrupt the player, so it is kept for the next return.
    Task<bool> TryShowAppOpenAd(Scope& scope, double maxWaitSeconds) {
        AdService& ads = The<AdService>();
        // False means only that no ad became ready in time. An ad that is ready but kept back also
        // gives true, so the caller does not start its second wait.
        if (!co_await HoldsWithin(scope, maxWaitSeconds, [&ads] { return ads.IsAppOpenAdReady(); })) co_return false;
        if (IsGameReady()) {
            logger.Debug("ShowAppOpenAdsLoader: AppOpen Ad is ready but game is already loaded...");
        } else {
            Show("loading");
        }
        co_return true;
    }

private:
    void Show(std::string location) {
        The<AdService>().ShowAppOpenAd(life, {"app_open_ads", std::move(location), ""}).Forget();
    }

    void OnAppPauseChanged(bool paused) {
        logger.Debug("ShowAppOpenAdsLoader OnAppPauseChanged: {}", TrueOrFalse(paused));
        if (paused) {
            lastPauseTime = The<Clock>().UtcNow();
            // Noted at the moment of the pause, because by the time of the return the ad may no
            // longer be showing.
            wasShowingAdDuringPause = The<AppPausedService>().IsShowingAd();
            return;
        }
        // Coming back from an ad must not bring up another one. While the game is still loading
        // this does not apply, and the time away alone decides.
        if (wasShowingAdDuringPause && IsGameReady()) return;
        const std::chrono::duration<double> away = The<Clock>().UtcNow() - lastPauseTime;
        logger.Debug("App paused for {} seconds.", away.count());
        // With a minimum of 30 seconds, for example, an absence of 45 shows an ad and one of 20
        // does not. Exactly 30 is enough.
        if (away.count() >= Config<ServiceConfig>().AppOpenAdsMinAppPauseSeconds) Show("app_resume");
    }

    DateTime lastPauseTime;
    bool wasShowingAdDuringPause = false;
    Scope life{"app-open ads"};
};

Task<> ShowInterstitialCheat(Scope& scope) {
    const bool isShown = co_await The<AdService>().ShowInterstitial(scope, {"cheat", "", ""});
    logger.Info("ShowInterstitial: success={}", TrueOrFalse(isShown));
}

void CheckRules() {
    const TBAdvertisementManager& manager = The<TBAdvertisementManager>();
    // Asks the rules without showing an ad, and writes the answers to the journal by name.
    const AdShowResult interstitial = manager.ShouldShowInterstitial();
    The<Journal>().Write("ad rules: interstitial {}, banner {}", NameOf(interstitial),
                         NameOf(manager.ShouldShowBanner()));
}

DebugPage AdsCheats() {
    // Without a manager the page stays empty, as its entries fetch the manager and the ad service
    // when they run.
    if (!Maybe<TBAdvertisementManager>()) return {};
    const auto setDisabled = [](bool isDisabled) {
        The<AdService>().SetRewardedVideosDisabled(isDisabled);
        SetAdsDisabledPermanently(isDisabled);
        // Lifting the permanent switch does not end a period without ads, so ads can still be off
        // here.
        if (!isDisabled && AreAdsDisabled()) logger.Info("Ads stay off until the days without them are over.");
    };
    const auto showVideo = [] {
        const RvAdCallParameters parameters(RewardedAdCategory::Other, RewardedAdSource::Other, "cheat", -1, {});
        The<AdService>().ShowRewardedVideo(The<OrrivantCore>().Life, parameters).Forget();
    };
    return {"Ads",
            {{.Name = "Show interstitial",
              .Run = [] { ShowInterstitialCheat(The<OrrivantCore>().Life).Forget(); },
              .ClosesPanel = true},
             {.Name = "Show rewarded video", .Run = showVideo, .ClosesPanel = true},
             {.Name = "Disable ads", .Run = std::bind_front(setDisabled, true)},
             {.Name = "Enable ads", .Run = std::bind_front(setDisabled, false)},
             {.Name = "Print ad id", .Run = [] { logger.Info("{}", The<AdService>().AdvertisingId); }},
             {.Name = "Check rules", .Run = CheckRules},
             {.Name = "Rate us", .Run = [] { The<TBAdvertisementManager>().RateUs.ShowRateUsIncremental(); }},
             {.Name = "Rate us by level", .Run = [] { The<TBAdvertisementManager>().RateUs.ShowRateUsLevelBased(); }},
             {.Name = "Ad-free seconds left", .Value = [] { return GetRemainingAdFreeSeconds(The<AdService>()); }},
             {.Name = "Ad trigger", .Value = [] { return GetAdTrigger(The<AdService>()); }}}};
}

DebugPage MediationCheats() {
    if (!Maybe<MediationKit>()) return {};
    return {"Mediation",
            {{.Name = "Show mediation debugger", .Run = [] { The<MediationKit>().ShowMediationDebugger(); }}}};
}

}  // namespace

void CreateAds(Loading& loading) {
    if (!Maybe<MediationKit>()) return;  // then there are no ads
    AdService& ads = The<AdService>();
    MediationKit& kit = The<MediationKit>();
    TBAdvertisementManager& manager = loading.Make<TBAdvertisementManager>(The<OrrivantCore>(), kit);
    loading.Make<OrrivantAdsManager, IOrrivantAdsAdapter>();
    // Init runs before the providers exist. They receive the manager by reference and are made
    // afterwards in either branch below.
    manager.Init();

    if (Maybe<UseDebugAds>()) {
        // One DebugAds object fills the places of all four formats: banner, interstitial, rewarded
        // and app-open.
        DebugAds& debug = loading.Make<DebugAds>();
        loading.Make<AdFormatServices>(ads, debug, debug, debug, debug);
    } else {
        auto& banner = loading.Make<TemblaBannerAdProvider>(manager, ads);
        auto& interstitials = loading.Make<TemblaInterstitialAdProvider>(manager);
        auto& videos = loading.Make<TemblaRewardedAdProvider>(manager);
        auto& appOpen = loading.Make<AppOpenAdProvider>(
            kit, AppOpenAdUnitId(Config<ServiceConfig>(), The<FendralService>().CurrentPlatform));
        loading.Make<AdFormatServices>(ads, banner, interstitials, videos, appOpen);
    }
    ads.AdvertisingId = The<OrrivantCore>().Idfa();
    // Needs the AdFormatServices that both branches above have made.
    ads.Init(loading.Life, The<AdFormatServices>());
    // Comes last because its constructor asks AdService at once whether there is room for a
    // banner.
    loading.Make<BannerRoom>();
}

// The next banner has the colour of the theme that was chosen last.
void SetBannerBackground(Loading& loading) {
    const auto show = [] { The<AdService>().SetBannerBackgroundColor(Config<ThemeConfig>().BannerBackgroundColor); };
    The<ConfigCatalog>().Changed.Connect(loading.Life, [show](std::string_view config) {
        // The signal names the config that changed, and the others do not touch the banner. The
        // call below covers the theme already in force.
        if (config == "Theme") show();
    });
    show();
}

Task<> ShowAppOpenAds(Loading& loading) {
    logger.Debug("ShowAppOpenAdsLoader Load");
    AdService& ads = The<AdService>();
    const ServiceConfig& config = Config<ServiceConfig>();
    // The first reason that applies is the one logged. A refusal returns before AppOpenAds is
    // made, so returns to the app show no ad either, and InitAds notices the missing object.
    const char* const refusal = ads.AdsDisabled()                      ? "Ignore AppOpenAd. Ads are disabled"
                                : The<FendralService>().IsFirstSession ? "Ignore AppOpenAd during first session."
                                : !config.AppOpenAdsEnabled            ? "AppOpenAds are disabled"
                                                                       : nullptr;
    if (refusal) {
        logger.Debug("{}", refusal);
        co_return;
    }

    AppOpenAds& appOpen = loading.Make<AppOpenAds>();
    logger.Debug("ShowAppOpenAdsLoader: Wait for AppOpen Ad loading");
    const double start = The<Clock>().UnscaledTime();
    const float maxWait = config.AppOpenMaxAdLoadingWaitTime;
    // Holds the loading for at most maxWait seconds. On a timeout the AppOpenAds made above goes
    // on listening, so an ad that loads late can still be shown on a return.
    if (!co_await HoldsWithin(loading.Life, maxWait, [&ads] { return ads.IsAppOpenAdLoaded(); })) {
        logger.Debug("ShowAppOpenAdsLoader: AppOpen Ad couldn't load under {}s", maxWait);
        co_return;
    }
    logger.Debug("ShowAppOpenAdsLoader: AppOpen Ad loaded under {:.1f}s", The<Clock>().UnscaledTime() - start);
    if (co_await appOpen.TryShowAppOpenAd(loading.Life, 1)) co_return;
    logger.Debug("ShowAppOpenAdsLoader: AppOpen Ad wasn't ready under 1s");
    // Waits up to 30 more seconds without holding the loading, since the task is not awaited. If
    // the game becomes ready first, TryShowAppOpenAd keeps the ad back.
    appOpen.TryShowAppOpenAd(loading.Life, 30).Forget();
}

Task<> InitAds(Loading& loading) {
    constexpr double BannerDelaySeconds = 3;
    const bool usesAppOpenAds = Config<ServiceConfig>().AppOpenAdsEnabled;
    AdService& ads = The<AdService>();
    // The extra second is spent only when app-open ads are off and some format is enabled. It
    // passes in real time, whatever the speed of the game.
    if (!usesAppOpenAds && ads.IsAnyFormatEnabled()) co_await Seconds(1, Time::Real);
    ads.Start();

    // The due time is fixed here, not when the game becomes ready. If that takes 1 second, the
    // banner waits 2 more; if it takes 5, the difference is negative and max turns it into no
    // wait.
    const auto tryShowBanner = [&ads, &life = loading.Life, due = The<Clock>().UnscaledTime() + BannerDelaySeconds] {
        if (!IsGameReady()) return;
        Later(life, std::max(0.0, due - The<Clock>().UnscaledTime()), [&ads] { ads.TryShowBanner(); });
    };
    The<GameStateService>().ReadyChanged.Connect(loading.Life, [tryShowBanner](bool) { tryShowBanner(); });
    // The game may already be ready, in which case the signal might not come again. If it is not,
    // the call does nothing.
    tryShowBanner();
    // AppOpenAds makes this request in its constructor. When ShowAppOpenAds refused, for instance
    // in a first session, no such object exists and the ad is requested here.
    if (usesAppOpenAds && !Maybe<AppOpenAds>()) AppOpenAds::Request();
}

void RegisterAds(Registry& registry) {
    registry.AddConfig<AdUnitIds>("AdUnitIds");
    registry.AddDebugPage(AdsCheats);
    registry.AddDebugPage(MediationCheats);
    RegisterAdNetworkOnDesk(registry);
}
