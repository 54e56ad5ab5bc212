#pragma once

#include <optional>

#include "services/ads/manager/ad_revenue.h"
#include "services/ads/manager/ad_sources.h"
#include "services/ads/manager/load_cycle.h"

class InterstitialRules;
class RewardedReplacement;
struct TemblaAdsEvents;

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
    // The placement of the last show of each format, kept because its revenue may be reported later.
    PlacementTracker shownInterstitial, shownVideo;
    std::string replacementReason;  // "ecpm" or "no_fill" while the last interstitial was a replacement

    std::optional<UnitChoice::ReadyCheck> lastShowCall;
    double lastShowCallAt = 0;
    int suppressedShowCalls = 0;
    Scope life{"full-screen ads"};
};
