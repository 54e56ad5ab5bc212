// What the ad manager reports of each ad: the record of its events, the tracker of its placement and the recent prices.
#pragma once

#include <fmt/core.h>

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "base/text/true_or_false.h"
#include "services/ads/manager/mediation_kit.h"
#include "services/publisher/orrivant_log.h"

template <class... Args>
void LogAds(std::string_view tag, fmt::format_string<Args...> text, const Args&... args) {
    OrrivantLog::Log(tag, fmt::vformat(text, fmt::make_format_args(args...)));
}

constexpr std::string_view AdEventsTag = "ORADS-EVENTS", PostBidTag = "POSTBID", ReplacementTag = "RW-REPLACEMENT";

// Impression-level data, which travels as JSON in every ad event.
struct Ilrd {
    std::optional<double> Revenue, Ecpm;
    std::optional<std::string> AdUnitName;
    std::optional<double> FloorMultiplier, PreviousEcpm, FloorEcpm;
    std::optional<int> ConsecutiveFailCycles, MaxConsecutiveFailCycles;
    std::optional<bool> IsRewardedReplacement;
    std::optional<std::string> ReplacementReason;
    std::optional<std::int64_t> DisplayDuration;
    std::optional<bool> GrantedOnDismiss;
    std::vector<double> RecentInterstitialEcpms, RecentRewardedEcpms;
    std::optional<int> SuppressedCalls;
    std::optional<std::string> NetworkName, AdUnitId, Placement, NetworkPlacement, CreativeId, Format;
    int CycleId = 0;
    bool IsReadyToShow = false;
    std::optional<std::string> ErrorMessage, AdLoadFailInfo;

    static Ilrd CreateIlrd(const AdInfo& ad, std::string_view format, int cycleId, bool isUsedEcpm);
    static Ilrd CreateIlrd(std::string_view adUnitId, std::string_view format, int cycleId);
    static Ilrd CreateError(const ErrorInfo& error, std::string_view format, int cycleId);
    std::string ConvertToJson() const;
};

// Where an ad is shown, in the words of the wire. An interstitial has only a source.
struct WirePlacement {
    std::string Category, Source, Item;
};

// One placement of an interstitial or a video. All its events carry the same id.
class PlacementTracker {
public:
    PlacementTracker() = default;
    static PlacementTracker RefreshAd(AdFormat format);

    void ShowCalled(WirePlacement where);
    void SetMediationInfo(const AdInfo& ad);
    void VideoFailedToLoad() { result = 1; }
    void VideoShown();
    void Impression();
    void VideoFailedToPlay();
    void VideoClosed();   // an interstitial
    void VideoSkipped();  // a video

    const std::string& AdUuid() const { return adUuid; }
    const WirePlacement& Where() const { return placement; }

private:
    bool IsRewarded() const { return format == AdFormat::Rewarded; }
    void Step(std::string_view name, std::string_view event, int newResult);
    void Send() const;

    AdFormat format = AdFormat::Interstitial;
    WirePlacement placement;
    std::string adUuid, mediationInfo, eventType;
    int result = -1;
};

// The prices of the last interstitials and videos that were shown, oldest first. They are kept across runs.
class RecentEcpms {
public:
    static constexpr std::size_t MaxRecentEcpmCount = 20;
    static constexpr double MaxValidEcpm = 10000;
    static bool IsValidEcpm(double ecpm) { return ecpm > 0 && ecpm <= MaxValidEcpm; }

    RecentEcpms();  // reads the stored file

    void TrackShownEcpm(AdFormat format, double ecpm);
    void ApplyRecentEcpms(Ilrd& record) const;
    double GetRecentRewardedEcpmAverage() const;  // 0 without any

    struct RecentEcpmSnapshot {
        std::vector<double> InterstitialEcpms, RewardedEcpms;
    };

private:
    RecentEcpmSnapshot shown;
};
