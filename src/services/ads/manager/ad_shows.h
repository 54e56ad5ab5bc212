// The showing of the ad manager's three formats, and the events that it raises.
#pragma once

#include <optional>

#include "services/ads/manager/ad_revenue.h"
#include "services/ads/manager/ad_sources.h"
#include "services/ads/manager/load_cycle.h"

class InterstitialRules;

enum class TBRewardedAdResult : std::uint8_t { Failed, Skipped, Finished };

// An interstitial that replaces a video raises the video's events. The text of an event is the name of the ad network,
// or the message of an error.
struct TemblaAdsEvents {
    using WithText = Signal<const std::string&>;

    Signal<> OnTemblaAdsSdkInitializedEvent;
    Signal<> OnAnalyticsInitialized;

    Signal<> OnTemblaAdsAdLoadedEvent, OnTemblaAdsAdClickedEvent;  // the banner's
    WithText OnTemblaAdsAdFailedEvent, OnTemblaAdsAdExpandedEvent, OnTemblaAdsAdCollapsedEvent;

    WithText OnTemblaAdsInterstitialLoadedEvent;
    Signal<const ErrorInfo&> OnTemblaAdsInterstitialFailedEvent;
    Signal<> OnTemblaAdsInterstitialShownEvent, OnTemblaAdsInterstitialClickedEvent;
    Signal<> OnTemblaAdsInterstitialDismissedEvent, OnTemblaAdsInterstitialAdShowFailedEvent;

    WithText OnTemblaAdsRewardedVideoLoadedEvent, OnTemblaAdsRewardedVideoReceivedRewardEvent;
    Signal<const ErrorInfo&> OnTemblaAdsRewardedVideoFailedEvent;
    Signal<> OnTemblaAdsRewardedVideoShownEvent, OnTemblaAdsRewardedVideoClickedEvent;
    Signal<> OnTemblaAdsRewardedVideoClosedEvent, OnTemblaAdsRewardedVideoFailedToPlayEvent;
    Signal<TBRewardedAdResult> RewardedAdResultCallback;  // once for each show
};

// Decides whether a loaded interstitial is shown in place of a video: because it pays more, or because no video is
// there. The second case is guarded, so that a cheap interstitial does not stand in for a video that is soon back.
class RewardedReplacement {
public:
    RewardedReplacement(const LoadCycle& interstitials, const LoadCycle& videos, const RecentEcpms& recent)
        : interstitials(interstitials), videos(videos), recent(recent) {}

    std::string SelectUnit();  // empty if the video is not replaced
    bool IsEligible(const std::string& interstitialUnit);
    bool IsNoFillReplacementAvailable();

    void NoteRewardedPresence();
    void NoteRewardedLoaded();

private:
    bool PassesNoFillEcpmGuard(const std::string& interstitialUnit);
    bool HasNoFillGuardTimedOut() const;
    double DroughtSeconds() const;

    const LoadCycle& interstitials;
    const LoadCycle& videos;
    const RecentEcpms& recent;
    double lastRewardedPresenceAt = 0;
    bool isGuardBlockReported = false;
};

// Interstitials and videos. One show is open at a time, and it ends with exactly one answer.
class FullScreenShows {
public:
    FullScreenShows(LoadCycle& interstitials, LoadCycle& videos, RewardedReplacement& replacement,
                    InterstitialRules& rules, TemblaAdsEvents& events);

    bool IsInterstitialReady();  // also reports that it was asked
    bool IsRewardedVideoAvailable();
    void ShowInterstitial(InterstitialAdSource source);
    void ShowRewardedVideo(RewardedAdCategory category, RewardedAdSource source, std::string item);
    void AbandonShow();  // the caller waits no longer, so nothing more may be shown for it

    PaidImpression DescribeImpression(AdFormat format, const AdInfo& ad);

private:
    enum class Kind : std::uint8_t { None, Interstitial, Video, Replacement };

    void ConnectInterstitials();
    void ConnectVideos();
    void Begin(Kind kind, LoadCycle& cycle, const std::string& unit);
    bool IsReplacement(const std::string& unit) const;
    Ilrd MarksOf(const std::string& interstitialUnit) const;
    std::int64_t DisplayMilliseconds() const;
    void ReportShowCall(const UnitChoice::ReadyCheck& check);

    void InterstitialDisplayed(const AdInfo& ad);
    void InterstitialClosed(const AdInfo& ad);
    void InterstitialFailedToDisplay(const ErrorInfo& error, const AdInfo& ad);
    void FallBackToVideo();
    void VideoDisplayed(const AdInfo& ad);
    void VideoClosed(const AdInfo& ad);
    void VideoFailedToDisplay(const ErrorInfo& error, const AdInfo& ad);
    void GrantReward(const AdInfo& ad);

    LoadCycle& interstitials;
    LoadCycle& videos;
    RewardedReplacement& replacement;
    InterstitialRules& rules;
    TemblaAdsEvents& events;

    Kind open = Kind::None;
    double requestedAt = 0;
    bool isRewardAvailable = false;
    // Of the last show of each format. They outlive it, because its revenue may be reported later.
    PlacementTracker shownInterstitial, shownVideo;
    std::string replacementReason;  // "ecpm" or "no_fill" while the last interstitial was a replacement

    std::optional<UnitChoice::ReadyCheck> lastShowCall;
    double lastShowCallAt = 0;
    int suppressedShowCalls = 0;
    Scope life{"full-screen ads"};
};

// The banner is visible exactly while it is loaded and wanted.
class BannerShows {
public:
    BannerShows(LoadCycle& cycle, std::string unit, TemblaAdsEvents& events);

    void MediationStarted();
    void LoadBanner(bool autoShow);  // waits for the mediation
    void ShowBanner() { Update(isLoaded, true); }
    void HideBanner() { Update(isLoaded, false); }
    void DestroyBanner();
    bool IsVisible() const { return isLoaded && isWanted; }

    // Both hold from the next load on.
    void SetBannerBackground(std::string htmlColor) { backgroundColor = std::move(htmlColor); }
    void SetAdaptiveBannerEnabled(bool isEnabled) { isAdaptive = isEnabled; }

private:
    class Unit;

    Task<> Load(Scope& scope);
    void Create();
    void Update(bool loaded, bool wanted);

    LoadCycle& cycle;
    const std::string unit;
    std::string backgroundColor = "#ffffff";
    std::optional<double> mediationStartTime;
    bool isLoaded = false, isWanted = false, isAdaptive = false;
    Scope loading{"banner load"};
    Scope life{"banner"};
};
