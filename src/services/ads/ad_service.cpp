/*
 * Lets a full-screen request through if the services are there and no other such ad is running,
 * starts the ad on the services' scope and keeps its task in `show`, which all three full-screen
 * formats share. The caller's own scope bounds just the wait for that task, so an ad may outlive
 * the view that asked for it. The formats themselves are run by the services handed over in Init;
 * before it, requests are answered at once. The rest keeps the saved counters, the last times of
 * ads and the last known answer to whether ads are off.
 */
#include "services/ads/ad_service.h"

#include "app/config/app_config.h"
#include "app/config/config.h"
#include "app/config/service_config.h"
#include "app/data/persistent.h"
#include "app/hub/app_paused_service.h"
#include "app/hub/fendral_service.h"
#include "app/systems/game_records.h"
#include "app/tracking/tracking.h"
#include "base/records/fields.h"
#include "ecs/contexts.h"
#include "engine/device/journal.h"
#include "engine/sound/audio.h"
#include "services/ads/ad_format_services.h"

static const Logger logger{"AdService"};

namespace {

namespace saved {
// The strings are the keys in storage, so a changed key would lose what players have already
// saved.
const Persistent<int> TotalInterstitials{"Fendral.Ads.TotalInterstitials"};
const Persistent<int> TotalInterstitialsFirstSession{"Fendral.Ads.TotalInterstitialsFirstSession"};
const Persistent<int> TotalRewardedVideos{"Fendral.Ads.TotalRewardedVideos"};
const Persistent<int> TotalRewardedVideosFirstSession{"Fendral.Ads.TotalRewardedVideosFirstSession"};
const Persistent<bool> RewardedVideosDisabled{"Fendral.Ads.AreRewardedVideosDisabled"};
const Persistent<bool> AdsDisabled{"Fendral.Ads.AreAdsDisabled"};
}  // namespace saved

// Holds a button disabled for as long as a coroutine waits. The destructor enables it again
// however the wait ends: with an answer, an exception or the end of the scope. A copy would enable
// it too early, hence the deleted copying.
struct DisabledButton {
    explicit DisabledButton(Widget button) : Button(button) { Button.SetEnabled(false); }
    ~DisabledButton() { Button.SetEnabled(true); }
    DisabledButton(const DisabledButton&) = delete;
    DisabledButton& operator=(const DisabledButton&) = delete;

    const Widget Button;
};

bool IsFirstSession() { return The<FendralService>().IsFirstSession; }

}  // namespace

std::string AdCallParameters::ToString() const {
    return fmt::format(R"(Feature: "{}", AdLocation: "{}", Details: "{}")", Feature, AdLocation, Details);
}

// The qualified call picks the base version; without the qualifier the method would call itself
// without end.
std::string InterAdCallParameters::ToString() const {
    return fmt::format(R"(AdSource: "{}", {})", NameOf(AdSource), AdCallParameters::ToString());
}

std::string RvAdCallParameters::ToString() const {
    return fmt::format(R"(AdCategory: "{}", AdSource: "{}", Item: "{}", Level: "{}", {})", NameOf(AdCategory),
                       NameOf(AdSource), Item, Level, AdCallParameters::ToString());
}

void AdService::Init(Scope& scope, AdFormatServices& formats) {
    services = &formats;
    life = &scope;
    // From here on the null pointer makes MayShow refuse. `life` keeps its old value, but it is
    // dereferenced only after MayShow has passed.
    scope.Defer([this] { services = nullptr; });
    The<AppPausedService>().PauseChanged.Connect(scope, [](bool paused) { logger.Debug("OnPauseChanged {}", paused); });

    const AppConfig& config = Config<AppConfig>();
    DateTime start = The<Clock>().UtcNow();
    if (IsFirstSession()) {
        // Moves the start into the future, so that the usual interval, counted from it, ends when
        // the longer first delay does. With FirstAdFreeSeconds 9 and AdFreeSeconds 3 the start
        // lies 6 seconds ahead, and 6 + 3 = 9. A first delay shorter than the interval gives 0,
        // not a start in the past.
        start += std::chrono::seconds(
            std::max<std::int64_t>(0, std::int64_t{config.FirstAdFreeSeconds} - config.AdFreeSeconds));
    }
    // The baseline for RefreshAdsDisabled, which would otherwise take a flag saved in an earlier
    // run for a change.
    wereAdsDisabled = AdsDisabled();
    SkippedInterstitial = 0;
    SetLastInterstitialTime(start);
    SetLastRewardedVideoTime(start);

    logger.Debug("Initialize interstitials and banners");
    // App-open ads are left out here; they wait for a call of InitializeAppOpenAds.
    formats.Interstitials.InitializeInterstitialAds();
    formats.Banner.InitializeBannerAds();
    formats.RewardedVideos.InitializeRewardedAds();
}

void AdService::Start() { isStarted = true; }

// --- Full-screen ads

Task<bool> AdService::AwaitShow(Scope&, Widget button) {
    const DisabledButton waits(button);
    // The copy keeps this caller on its own ad, even if another request replaces `show` before the
    // wait resumes.
    const Task<bool> awaited = show;
    try {
        co_return co_await awaited;
    } catch (const std::exception& error) {
        // An exception from the ad ends here and becomes the answer false, so callers need no
        // handler of their own.
        logger.Error("{}", error.what());
    }
    co_return false;
}

// On some platforms an ad leaves the sound device silent. Sounds that are playing survive the reset. The publisher can
// order a second, later one on all platforms: Orrivant::ResetSoundWithDelay.
Task<> AdService::ResetIosAudio(Scope&) {
    const CurrentPlatformData& platform = The<FendralService>().CurrentPlatform;
    // The flag is read before the delay, so a caller has to set it before the ad is over.
    if (IsAudioAdPlaying || !(platform.IsIos || platform.IsEditor)) co_return;
    co_await Seconds(0.2, Time::Real);
    The<Journal>().Write("sound: reset");
    The<Audio>().Reset();
}

Task<bool> AdService::ShowInterstitial(Scope& scope, AdCallParameters where, Widget button) {
    return RequestInterstitial(scope, {InterstitialAdSource::Other, std::move(where)}, false, button);
}

Task<bool> AdService::ShowInterstitial(Scope& scope, InterAdCallParameters parameters, Widget button) {
    return RequestInterstitial(scope, std::move(parameters), false, button);
}

// Forcing changes what the interstitial service is told, not the gate: while another full-screen
// ad runs, a forced request fails as well.
Task<bool> AdService::ForceShowInterstitial(Scope& scope, InterAdCallParameters parameters, Widget button) {
    return RequestInterstitial(scope, std::move(parameters), true, button);
}

Task<bool> AdService::RequestInterstitial(Scope& scope, InterAdCallParameters parameters, bool forceShow,
                                          Widget button) {
    if (!MayShow()) co_return false;
    // From this assignment until the ad ends, MayShow refuses interstitials, videos and app-open
    // ads alike.
    show = ShowInterstitialAsync(*life, std::move(parameters), forceShow);
    co_return co_await AwaitShow(scope, button);
}

// Runs on the services' scope and counts the ad itself, so the count is right even if nobody waits
// for the answer any more. The audio reset is not awaited, because its delay would hold back the
// answer.
Task<bool> AdService::ShowInterstitialAsync(Scope& scope, InterAdCallParameters parameters, bool forceShow) {
    const bool isShown =
        co_await services->Interstitials.ShowInterstitial(scope, AdsDisabled(), std::move(parameters), forceShow);
    ResetIosAudio(scope).Forget();
    if (isShown) InterstitialDisplayed();
    co_return isShown;
}

bool AdService::AreInterstitialsEnabled() const {
    return services && services->Interstitials.AreInterstitialsEnabled();
}

bool AdService::CanShowInterstitial() const {
    return services && services->Interstitials.CanShowInterstitial(AdsDisabled());
}

bool AdService::IsInterstitialAvailable() const {
    return services && services->Interstitials.IsInterstitialAvailable();
}

Task<bool> AdService::ShowRewardedVideo(Scope& scope, AdCallParameters where, Widget button) {
    RvAdCallParameters parameters(RewardedAdCategory::Other, RewardedAdSource::Other, "", -1, std::move(where));
    return ShowRewardedVideo(scope, std::move(parameters), button);
}

Task<bool> AdService::ShowRewardedVideo(Scope& scope, RvAdCallParameters parameters, Widget button) {
    // Has to come before MayShow, which is also false without services: here the player gets the
    // reward without a video, as PaysVideosAtOnce announces, while an interstitial in the same
    // state is answered with false.
    if (!services) co_return true;
    if (!MayShow()) co_return false;
    show = ShowRewardedVideoAsync(*life, std::move(parameters));
    co_return co_await AwaitShow(scope, button);
}

// Runs on Life, not on a scope of the caller, so `finish` is still called if the view has closed.
// It gets true only if the reward was earned and the game that was active at the request is still
// the active one.
void AdService::PlayPaidVideo(AdCallParameters where, Widget button, std::function<void(bool isEarned)> finish) {
    // Everything is passed as a parameter, because the coroutine keeps its parameters, whereas
    // captures would die with this lambda when PlayPaidVideo returns.
    const auto play = [](Scope& scope, AdCallParameters place, Widget pressed, auto tell) -> Task<> {
        const AppEntity game = The<AppContext>().Holder<ActiveGame>();
        const bool isWatched = co_await The<AdService>().ShowRewardedVideo(scope, std::move(place), pressed);
        const bool isGameLeft = The<AppContext>().Holder<ActiveGame>() != game;
        if (isWatched && isGameLeft) logger.Warn("nothing is paid for a video that outlasted its game");
        tell(isWatched && !isGameLeft);
    };
    play(Life, std::move(where), button, std::move(finish)).Forget();
}

Task<ShowAdResult> AdService::TryShowRewardedVideoAsync(Scope& scope, AdCallParameters where, Widget button) {
    // Cleared first, so that a request that is refused without a show does not report the success
    // of an earlier video.
    wasLastVideoShown = false;
    const bool isRewarded = co_await ShowRewardedVideo(scope, std::move(where), button);
    // A skipped video gives Success without Rewarded, a failed one neither. Without services no
    // show sets wasLastVideoShown, and the reward alone makes it a success.
    co_return ShowAdResult{.Success = isRewarded || wasLastVideoShown, .Rewarded = isRewarded};
}

Task<bool> AdService::ShowRewardedVideoAsync(Scope& scope, RvAdCallParameters parameters) {
    const ShowAdResult result =
        co_await services->RewardedVideos.ShowRewardedVideo(scope, RewardedVideosDisabled(), std::move(parameters));
    // ShowRewardedVideo passes on just the reward, so this field carries the other half of the
    // result to TryShowRewardedVideoAsync. It must be set before the task completes. The video is
    // not counted here; RewardedVideoWatched does that.
    wasLastVideoShown = result.Success;
    ResetIosAudio(scope).Forget();
    co_return result.Rewarded;
}

bool AdService::AreRewardedVideosEnabled() const {
    return services && services->RewardedVideos.AreRewardedVideosEnabled();
}

bool AdService::PaysVideosAtOnce() const {
    return !services || services->RewardedVideos.PaysAtOnce(RewardedVideosDisabled());
}

Task<bool> AdService::ShowAppOpenAd(Scope& scope, AdCallParameters where) {
    const std::chrono::duration<double> installed = The<Clock>().UtcNow() - The<FendralService>().AppInstall;
    // Counts from the installation, not from the start of this run. With a limit of 3600 and an
    // app installed 600 seconds ago, 3000 are left and the ad is refused; a limit of 0 lets it
    // pass.
    if (const double left = Config<ServiceConfig>().AppOpenAdsInitialAdFreeSeconds - installed.count(); left > 0) {
        logger.Info("Skipping AppOpen Ad until {} more seconds are passed.", left);
        co_return false;
    }
    if (!MayShow()) co_return false;
    show = ShowAppOpenAsync(*life, std::move(where));
    co_return co_await AwaitShow(scope, {});
}

Task<bool> AdService::ShowAppOpenAsync(Scope& scope, AdCallParameters where) {
    const bool isShown = co_await services->AppOpen.ShowAppOpenAd(scope, AdsDisabled(), std::move(where));
    ResetIosAudio(scope).Forget();
    // Also sets the time of the last interstitial, so an app-open ad delays the next interstitial.
    if (isShown) InterstitialDisplayed();
    co_return isShown;
}

bool AdService::IsAppOpenAdReady() const { return services && services->AppOpen.IsAppOpenAdReady(AdsDisabled()); }
bool AdService::IsAppOpenAdLoaded() const { return services && services->AppOpen.IsAppOpenAdLoaded(); }

void AdService::InitializeAppOpenAds() {
    if (services) services->AppOpen.InitializeAppOpenAds();
}

void AdService::LoadAppOpenAd() {
    if (services) services->AppOpen.LoadAppOpenAd();
}

// --- The banner

void AdService::TryShowBanner() {
    if (services) services->Banner.TryShowBanner(AdsDisabled());
}

void AdService::DestroyBanner() {
    if (services) services->Banner.DestroyBanner();
}

void AdService::SetBannerBackgroundColor(Color color) {
    if (services) services->Banner.SetBannerBackgroundColor(color);
}

bool AdService::IsBannerVisible() const { return services && services->Banner.IsBannerVisible(); }

void AdService::SetRoomForBanner(bool hasRoom) {
    // The field already holds the new value when the signal is raised, so listeners may read
    // HasRoomForBanner. Setting the same value again raises nothing.
    if (std::exchange(hasRoomForBanner, hasRoom) != hasRoom) BannerRoomChanged.Raise();
}

// --- Who sees ads

bool AdService::IsAnyFormatEnabled() const {
    // App-open ads are not asked about, so on their own they do not make this true.
    return AreInterstitialsEnabled() || AreRewardedVideosEnabled() || (services && services->Banner.IsBannerEnabled());
}

void AdService::RefreshAdsDisabled() {
    const bool areDisabled = AdsDisabled();
    // Remembers the new answer and returns if it equals the old one, which makes frequent calls
    // cheap and keeps the banner from being requested again and again.
    if (std::exchange(wereAdsDisabled, areDisabled) == areDisabled) return;
    if (isStarted) The<Tracking>().SetAnalyticsUserProperty("noads", areDisabled ? "true" : "false");
    if (services && services->Banner.IsBannerEnabled()) areDisabled ? DestroyBanner() : TryShowBanner();
    AdsDisabledChanged.Raise(areDisabled);
}

bool AdService::RewardedVideosDisabled() const { return saved::RewardedVideosDisabled.Get(); }
void AdService::SetRewardedVideosDisabled(bool value) { saved::RewardedVideosDisabled.Set(value); }

bool AreAdsDisabledPermanently() { return saved::AdsDisabled.GetAndStore(); }

bool AreAdsDisabled() {
    const AdService* ads = Maybe<AdService>();
    // Before the service exists there is no AdsDisabledRule to ask, so the stored purchase alone
    // decides.
    return ads ? ads->AdsDisabled() : AreAdsDisabledPermanently();
}

void SetAdsDisabledPermanently(bool value) {
    // Stored before the refresh, because the default rule reads this flag; the other way round the
    // change would go unnoticed until the next refresh.
    saved::AdsDisabled.Set(value);
    The<AdService>().RefreshAdsDisabled();
}

// --- Counters and times

int AdService::TotalInterstitials() const { return saved::TotalInterstitials.Get(); }
int AdService::TotalInterstitialsFirstSession() const { return saved::TotalInterstitialsFirstSession.Get(); }
int AdService::TotalRewardedVideos() const { return saved::TotalRewardedVideos.Get(); }
int AdService::TotalRewardedVideosFirstSession() const { return saved::TotalRewardedVideosFirstSession.Get(); }

void AdService::SetLastInterstitialTime(DateTime time) {
    lastInterstitialTime = time;
    LastInterstitialTimeChanged.Raise(time);
}

void AdService::SetLastRewardedVideoTime(DateTime time) {
    lastRewardedVideoTime = time;
    LastRewardedVideoTimeChanged.Raise(time);
}

void AdService::InterstitialDisplayed() {
    SetLastInterstitialTime(The<Clock>().UtcNow());
    const int total = TotalInterstitials() + 1;
    // Saved before the signal, so a listener that asks for TotalInterstitials gets the new number.
    saved::TotalInterstitials.Set(total);
    TotalInterstitialsChanged.Raise(total);
    // In the first session the total has no earlier sessions in it, so it can be copied. Later the
    // saved number stays as it was.
    if (IsFirstSession()) saved::TotalInterstitialsFirstSession.Set(total);
}

void AdService::RewardedVideoWatched() {
    const DateTime now = The<Clock>().UtcNow();
    SetLastRewardedVideoTime(now);
    // A video also counts as a pause from interstitials, so both times move to the same moment.
    SetLastInterstitialTime(now);
    SkippedInterstitial = 0;
    const int total = TotalRewardedVideos() + 1;
    saved::TotalRewardedVideos.Set(total);
    TotalRewardedVideosChanged.Raise(total);
    if (IsFirstSession()) saved::TotalRewardedVideosFirstSession.Set(TotalRewardedVideosFirstSession() + 1);
}
