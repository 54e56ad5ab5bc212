/*
 * Builds the JSON record of an ad event, follows one placement through its steps, and keeps a
 * short stored history of shown prices. A record starts from ad or error data, and RecentEcpms can
 * add its price windows before the record is turned into JSON. A tracker gets its id from
 * RefreshAd and its place from ShowCalled; later steps update its result and event type, and some
 * of them send these to the publisher. The price history is loaded on construction and written
 * back after each accepted price.
 */
#include "services/ads/manager/ad_reports.h"

#include <algorithm>
#include <numeric>

#include "app/config/remote_values.h"
#include "base/records/json.h"
#include "engine/network/encoding.h"
#include "engine/store/store.h"
#include "services/publisher/monitoring.h"
#include "services/publisher/orrivant.h"

// Members marked SkipEmpty are left out; the others are written as null.
template <class F>
void Fields(F& f, Ilrd& r) {
    f("revenue", r.Revenue);
    f("eCPM", r.Ecpm);
    f("adUnitName", r.AdUnitName);
    f("floorMultiplier", r.FloorMultiplier);
    f("previousECPM", r.PreviousEcpm);
    f("floorECPM", r.FloorEcpm);
    f("consecutiveFailCycles", r.ConsecutiveFailCycles);
    f("maxConsecutiveFailCycles", r.MaxConsecutiveFailCycles);
    f("isRewardedReplacement", r.IsRewardedReplacement).SkipEmpty();
    f("replacementReason", r.ReplacementReason).SkipEmpty();
    f("displayDurationMs", r.DisplayDuration).SkipEmpty();
    f("grantedOnDismiss", r.GrantedOnDismiss).SkipEmpty();
    // An empty list leaves its key out altogether, whereas an unset adUnitName is still written as
    // null.
    f("recentInterstitialEcpms", r.RecentInterstitialEcpms).SkipEmpty();
    f("recentRewardedEcpms", r.RecentRewardedEcpms).SkipEmpty();
    f("suppressedCalls", r.SuppressedCalls).SkipEmpty();
    f("networkName", r.NetworkName);
    f("adUnitId", r.AdUnitId);
    f("placement", r.Placement);
    f("networkPlacement", r.NetworkPlacement);
    f("creativeId", r.CreativeId);
    f("adFormat", r.Format);
    // The cycle id and isReadyToShow are plain values, not optionals, so a record that leaves them
    // unset reports 0 and false instead of null.
    f("cycleId", r.CycleId);
    f("isReadyToShow", r.IsReadyToShow);
    f("errorMessage", r.ErrorMessage);
    f("adLoadFailInfo", r.AdLoadFailInfo);
}

Ilrd Ilrd::CreateIlrd(std::string_view adUnitId, std::string_view format, int cycleId) {
    Ilrd record;
    record.AdUnitId = adUnitId;
    record.Format = format;
    record.CycleId = cycleId;
    return record;
}

// Sets either the eCPM or the revenue, depending on isUsedEcpm. The other stays unset and is
// written as null, so a reader can tell which one the event carries.
Ilrd Ilrd::CreateIlrd(const AdInfo& ad, std::string_view format, int cycleId, bool isUsedEcpm) {
    Ilrd record = CreateIlrd(ad.AdUnitIdentifier, format, cycleId);
    record.NetworkName = ad.NetworkName;
    record.Placement = ad.Placement;
    record.NetworkPlacement = ad.NetworkPlacement;
    record.CreativeId = ad.CreativeIdentifier;
    if (isUsedEcpm) {
        record.Ecpm = ad.Ecpm();
    } else {
        record.Revenue = ad.Revenue;
    }
    return record;
}

// The network, placement and creative stay null here, since only the unit id, the message and the
// load failure details are taken from the error.
Ilrd Ilrd::CreateError(const ErrorInfo& error, std::string_view format, int cycleId) {
    Ilrd record = CreateIlrd(error.AdUnitIdentifier, format, cycleId);
    record.ErrorMessage = error.Message;
    record.AdLoadFailInfo = error.AdLoadFailureInfo;
    return record;
}

std::string Ilrd::ConvertToJson() const { return WriteJson(*this); }

// --- Placements

namespace {

struct PlacementNames {
    std::string_view LogTag;
    std::string_view Requested, ShowFailed, Impression;  // event types
};

// Every format other than Rewarded gets the interstitial names. The views point at literals, so
// they stay valid after the return.
PlacementNames NamesOf(AdFormat format) {
    if (format == AdFormat::Rewarded) {
        return {.LogTag = "TemblaRewardedAd",
                .Requested = "ad_placement_rewarded_ad_tapped",
                .ShowFailed = "ad_placement_rewarded_ad_show_failed",
                .Impression = "ad_placement_rewarded_ad_impression"};
    }
    return {.LogTag = "TemblaInterstitialAd",
            .Requested = "ad_placement_interstitial_ad_show_called",
            .ShowFailed = "ad_placement_interstitial_ad_show_failed",
            .Impression = "ad_placement_interstitial_ad_impression"};
}

}  // namespace

// Gives the tracker its format and a new id made from the current UTC time. A default-constructed
// tracker has an empty id and counts as an interstitial, so start each placement here.
PlacementTracker PlacementTracker::RefreshAd(AdFormat format) {
    PlacementTracker tracker;
    tracker.format = format;
    tracker.adUuid = NewUlid(The<Clock>().UtcNow());
    LogAds(NamesOf(format).LogTag, "RefreshAd");
    return tracker;
}

// Updates the result and event type and logs them, but sends nothing. Send reads both members, so
// a step that reports must call this first.
void PlacementTracker::Step(std::string_view name, std::string_view event, int newResult) {
    result = newResult;
    eventType = event;
    const auto& [category, source, item] = placement;
    const std::string where = IsRewarded()
                                  ? fmt::format("_category: {}, _source: {}, _item: {}", category, source, item)
                                  : fmt::format("_source: {}", source);
    LogAds(NamesOf(format).LogTag, "{} {}, adUuid: {}, _eventType: {}, _result: {}", name, where, adUuid, eventType,
           result);
}

// Takes the level at the moment of sending, so events of one placement can carry different levels
// if the player moves on in between.
void PlacementTracker::Send() const {
    const OrrivantLevel& level = The<MonitoringUtils>().GetCurrentLevel();
    const Orrivant::AdOutcome outcome{.AdUuid = adUuid, .Result = result, .MediationInfo = mediationInfo};
    if (IsRewarded()) {
        Orrivant::RewardedEvent(eventType, level, {placement.Category, placement.Source, placement.Item}, outcome);
    } else {
        Orrivant::InterstitialEvent(eventType, level, placement.Source, outcome);
    }
}

void PlacementTracker::ShowCalled(WirePlacement where) {
    placement = std::move(where);
    // The result is passed on unchanged: -1 for a fresh tracker, or 1 if VideoFailedToLoad came
    // before the request.
    Step(IsRewarded() ? "ShowTapped" : "ShowCalled", NamesOf(format).Requested, result);
    Send();
}

void PlacementTracker::SetMediationInfo(const AdInfo& ad) {
    // Joined as creative, network and placement, for example "c1|net|home". Events sent before
    // this call carry an empty text.
    mediationInfo = fmt::format("{}|{}|{}", ad.CreativeIdentifier, ad.NetworkName, ad.Placement);
}

// This step and Impression only update the tracker and log; neither calls Send.
void PlacementTracker::VideoShown() { Step("VideoShown", NamesOf(format).Requested, 0); }
void PlacementTracker::Impression() { Step("Impression", NamesOf(format).Impression, 0); }

void PlacementTracker::VideoFailedToPlay() {
    Step("VideoFailedToPlay", NamesOf(format).ShowFailed, 2);
    Send();
}

void PlacementTracker::VideoClosed() {
    // The event name is fixed to the interstitial one while Send chooses its call by format, so
    // call this on interstitial trackers only. VideoSkipped is the counterpart for videos.
    Step("VideoClosed", "ad_placement_interstitial_ad_closed", 0);
    Send();
}

void PlacementTracker::VideoSkipped() {
    Step("VideoSkipped", "ad_placement_rewarded_ad_skipped", 0);
    Send();
}

// --- Recent prices

template <class F>
void Fields(F& f, RecentEcpms::RecentEcpmSnapshot& r) {
    // The same list serves reading and writing, so these names are the format of the stored file.
    f("interstitialEcpms", r.InterstitialEcpms);
    f("rewardedEcpms", r.RewardedEcpms);
}

namespace {

constexpr std::string_view RecentEcpmsFileName = "recent_shown_ecpms";

// The remote count is read on every call, so a change takes effect at once. It is held between 1
// and 20: a remote 0 gives 1, and 50 gives 20.
std::size_t GetRecentEcpmWindowSize() {
    const int wanted = The<RemoteValues>().Get("fendral_recent_shown_ecpm_count", 3);
    return static_cast<std::size_t>(std::clamp<int>(wanted, 1, RecentEcpms::MaxRecentEcpmCount));
}

std::vector<double> Last(std::span<const double> values, std::size_t count) {
    // A span may not be asked for more than it holds, so the count is capped: the last 3 of {5, 6}
    // are both values.
    const std::span<const double> last = values.last(std::min(count, values.size()));
    return {last.begin(), last.end()};
}

std::vector<double> GetRecentEcpmWindow(std::span<const double> values) {
    return Last(values, GetRecentEcpmWindowSize());
}

}  // namespace

RecentEcpms::RecentEcpms() {
    const std::string text = The<Store>().ReadFile(RecentEcpmsFileName).value_or("");
    // A missing or blank file is a normal first run and leaves both lists empty without an error.
    if (Trimmed(text).empty()) return;
    if (Problems problems; !ReadJson(text, shown, problems)) {
        OrrivantLog::LogError(AdEventsTag, "Failed to load persisted recent ecpms: " + problems.Text());
        The<Store>().DeleteFile(RecentEcpmsFileName);
        // A failed read may have filled part of the snapshot, so it is reset along with deleting
        // the file.
        shown = {};
    }
    for (std::vector<double>* list : {&shown.InterstitialEcpms, &shown.RewardedEcpms}) {
        // Stored prices pass the same check as new ones, which also drops NaN. The lists are then
        // cut to the fixed maximum of 20, and the remote window is applied only on use.
        std::erase_if(*list, std::not_fn(IsValidEcpm));
        *list = Last(*list, MaxRecentEcpmCount);
    }
}

void RecentEcpms::TrackShownEcpm(AdFormat format, double ecpm) {
    if (!IsValidEcpm(ecpm)) return;
    std::vector<double>& list = format == AdFormat::Rewarded ? shown.RewardedEcpms : shown.InterstitialEcpms;
    list.push_back(ecpm);
    // The list itself is shortened, so older prices are gone for good: if the remote count grows
    // later, the window fills up only with new prices.
    list = GetRecentEcpmWindow(list);
    The<Store>().WriteFile(RecentEcpmsFileName, WriteJson(shown));
}

void RecentEcpms::ApplyRecentEcpms(Ilrd& record) const {
    // The window is applied again because a loaded list can be longer than the present remote
    // count.
    record.RecentInterstitialEcpms = GetRecentEcpmWindow(shown.InterstitialEcpms);
    record.RecentRewardedEcpms = GetRecentEcpmWindow(shown.RewardedEcpms);
}

double RecentEcpms::GetRecentRewardedEcpmAverage() const {
    const std::vector<double> window = GetRecentEcpmWindow(shown.RewardedEcpms);
    // The empty case is handled apart to avoid dividing by zero.
    return window.empty() ? 0 : std::reduce(window.begin(), window.end()) / static_cast<double>(window.size());
}
