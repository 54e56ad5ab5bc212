// The game's one way to ads. README.md follows a request from here to the network.
//
// A view that pays for a video uses PayForVideo (paid_video.h), because it may close before the video ends.
#pragma once

#include <functional>
#include <set>
#include <string>

#include "base/math/math.h"
#include "base/tasks/signal.h"
#include "base/tasks/task.h"
#include "engine/canvas/widget.h"
#include "services/ads/ad_requests.h"

struct AdFormatServices;

// Whether ads are off now, for good or for a period.
bool AreAdsDisabled();

// The stored flag of the permanent purchase.
bool AreAdsDisabledPermanently();
void SetAdsDisabledPermanently(bool value);

// Until Init, and if the ad layer fails to load, every format counts as not enabled.
class AdService {
public:
    // The services must live until the scope ends.
    void Init(Scope& scope, AdFormatServices& services);
    void Start();  // from now on banners may load, and a change of AdsDisabled is reported to analytics
    bool TemblaAdsInitialized() const { return isStarted; }

    // --- Full-screen ads. Each call gets one answer; while one ad is under way, a second call fails at once. The
    // optional `button` is the one that asked for the ad, and is disabled until it is over. If the scope ends, the ad
    // still plays to its end and is counted.

    // Returns whether an ad was shown. The pacing and the blockers may refuse it.
    Task<bool> ShowInterstitial(Scope& scope, AdCallParameters where, Widget button = {});
    Task<bool> ShowInterstitial(Scope& scope, InterAdCallParameters parameters, Widget button = {});
    Task<bool> ForceShowInterstitial(Scope& scope, InterAdCallParameters parameters, Widget button = {});
    bool AreInterstitialsEnabled() const;
    bool CanShowInterstitial() const;      // one is loaded and ads are not disabled
    bool IsInterstitialAvailable() const;  // the pacing test

    // Returns whether the player earned the reward. If no video is available, a popup says so.
    Task<bool> ShowRewardedVideo(Scope& scope, AdCallParameters where, Widget button = {});
    Task<bool> ShowRewardedVideo(Scope& scope, RvAdCallParameters parameters, Widget button = {});
    // The same, for a caller that treats a video that failed differently from one that the player skipped.
    Task<ShowAdResult> TryShowRewardedVideoAsync(Scope& scope, AdCallParameters where, Widget button = {});
    void PlayPaidVideo(AdCallParameters where, Widget button,
                       std::function<void(bool isEarned)> finish);  // paid_video.h
    bool AreRewardedVideosEnabled() const;
    bool PaysVideosAtOnce() const;  // without showing them, because they are not enabled or are disabled

    Task<bool> ShowAppOpenAd(Scope& scope, AdCallParameters where);  // counts as an interstitial
    bool IsAppOpenAdReady() const;
    bool IsAppOpenAdLoaded() const;
    void InitializeAppOpenAds();
    void LoadAppOpenAd();

    // --- The banner

    void TryShowBanner();
    void DestroyBanner();
    void SetBannerBackgroundColor(Color color);
    bool IsBannerVisible() const;
    // From the first banner that has loaded until ads are disabled, so that no strip stays empty where none comes.
    bool HasRoomForBanner() const { return hasRoomForBanner; }
    void SetRoomForBanner(bool hasRoom);
    void TriggerBannerVisibleChanged(bool visible) { BannerVisibleChanged.Raise(visible); }

    // --- Who sees ads

    // False for the offline player, who then also sees no break bar, board or promotion.
    bool IsAnyFormatEnabled() const;

    // It does not affect rewarded videos.
    bool AdsDisabled() const { return AdsDisabledRule(); }
    std::function<bool()> AdsDisabledRule = AreAdsDisabledPermanently;  // a game may have more reasons
    // Shows or destroys the banner and raises AdsDisabledChanged if the answer has changed. Trovara calls it each
    // second, and at once after a purchase.
    void RefreshAdsDisabled();
    bool RewardedVideosDisabled() const;
    void SetRewardedVideosDisabled(bool value);

    // No unforced interstitial is shown while any owner blocks them.
    void Block(const void* owner) { blockers.insert(owner); }
    void Unblock(const void* owner) { blockers.erase(owner); }
    bool AreAdsBlocked() const { return !blockers.empty(); }

    // --- The counters are saved; the times start anew with every run.

    int TotalInterstitials() const;
    int TotalInterstitialsFirstSession() const;
    int TotalRewardedVideos() const;
    int TotalRewardedVideosFirstSession() const;
    DateTime LastInterstitialTime() const { return lastInterstitialTime; }
    DateTime LastRewardedVideoTime() const { return lastRewardedVideoTime; }
    void SetLastInterstitialTime(DateTime time);
    void InterstitialDisplayed();
    void RewardedVideoWatched();  // also restarts the interval between interstitials

    int SkippedInterstitial = 0;    // the pacing reads it, but nothing increments it
    bool IsAudioAdPlaying = false;  // a caller may set it to prevent the audio reset after an ad
    std::string AdvertisingId;      // empty if the phone has none

    Scope Life{"ads"};  // for shows that may outlast the view that asks for them

    Signal<int> TotalInterstitialsChanged, TotalRewardedVideosChanged;
    Signal<DateTime> LastInterstitialTimeChanged, LastRewardedVideoTimeChanged;
    Signal<bool> AdsDisabledChanged, BannerVisibleChanged;
    Signal<> BannerRoomChanged;

private:
    Task<bool> RequestInterstitial(Scope& scope, InterAdCallParameters parameters, bool forceShow, Widget button);
    Task<bool> ShowInterstitialAsync(Scope& scope, InterAdCallParameters parameters, bool forceShow);
    Task<bool> ShowRewardedVideoAsync(Scope& scope, RvAdCallParameters parameters);
    Task<bool> ShowAppOpenAsync(Scope& scope, AdCallParameters where);
    Task<> ResetIosAudio(Scope& scope);
    Task<bool> AwaitShow(Scope& scope, Widget button);
    bool MayShow() const { return services && !show.IsRunning(); }
    void SetLastRewardedVideoTime(DateTime time);

    AdFormatServices* services = nullptr;
    Scope* life = nullptr;  // of the services
    Task<bool> show;        // the full-screen ad that is under way
    std::set<const void*> blockers;
    DateTime lastInterstitialTime, lastRewardedVideoTime;
    bool isStarted = false;
    bool wereAdsDisabled = false;  // at the last refresh
    bool wasLastVideoShown = false;
    bool hasRoomForBanner = false;
};
