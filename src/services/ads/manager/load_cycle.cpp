/*
 * Drives one ad format through request, load, retry and reporting on top of the kit's callbacks.
 * Request reports the attempt, then BidAndLoad may await a header bid before the UnitChoice loads
 * the unit; the kit answers later in OnLoaded or OnLoadFailed, and a failure returns to the
 * UnitChoice after a wait. CycleId and Tracker describe the newest request, so an event of an
 * earlier ad cannot rely on them. Use must supply the UnitChoice before the first request.
 */
#include "services/ads/manager/load_cycle.h"

#include "services/publisher/ad_constants.h"
#include "services/publisher/orrivant.h"
#include "services/publisher/parent_publisher.h"

namespace {

// The rows follow the order of the AdFormat enumerators, because RowOf takes the enumerator's
// value as the index: Rewarded is 1 and finds the second row. AppOpen is 3 and has no row, so it
// must not be passed to RowOf.
constexpr AdFormatRow AdFormatRows[] = {
    {.Format = AdFormat::Interstitial,
     .WireName = AdFormatNames::Interstitial,
     .RequestLog = "RequestInterstitial",
     .BidderLog = "Inter",
     .Requested = "OnInterstitialRequested",
     .Loaded = "OnInterstitialLoadedEvent",
     .LoadFailed = "OnInterstitialFailedEvent",
     .Clicked = "OnInterstitialClickedEvent",
     .Shown = "OnInterstitialShownEvent",
     .Closed = "OnInterstitialDismissedEvent",
     .DisplayFailed = "OnInterstitialFailedToShowEvent",
     .ShowLog = "showInterstitial"},
    {.Format = AdFormat::Rewarded,
     .WireName = AdFormatNames::RewardedAd,
     .RequestLog = "RequestRewardedAd",
     .BidderLog = "Rewarded",
     .Requested = "OnRewardedRequested",
     .Loaded = "OnRewardedVideoLoadedEvent",
     .LoadFailed = "OnRewardedVideoFailedEvent",
     .Clicked = "OnRewardedVideoClickedEvent",
     .Shown = "OnRewardedVideoShownEvent",
     .Closed = "OnRewardedVideoClosedEvent",
     .DisplayFailed = "OnRewardedVideoFailedToPlayEvent",
     .ShowLog = "showRewardedVideo"},
    {.Format = AdFormat::Banner,
     .WireName = AdFormatNames::Banner,
     .RequestLog = "RequestBanner",
     .BidderLog = "Banner",
     .Requested = "OnBannerRequested",
     .Loaded = "OnAdLoadedEvent",
     .LoadFailed = "OnAdFailedEvent",
     .Clicked = "OnAdClickedEvent",
     .BidHeight = 50,
     .AsksBidderEveryTime = true},
};

IQuellmarPublishingOrrivantAdapter* Telemetry() { return Maybe<IQuellmarPublishingOrrivantAdapter>(); }

// Takes over just these four members; anything else set in `marks` is dropped.
Ilrd Marked(Ilrd record, Ilrd marks) {
    record.IsRewardedReplacement = marks.IsRewardedReplacement;
    record.ReplacementReason = std::move(marks.ReplacementReason);
    record.DisplayDuration = marks.DisplayDuration;
    record.GrantedOnDismiss = marks.GrantedOnDismiss;
    return record;
}

}  // namespace

const AdFormatRow& RowOf(AdFormat format) { return AdFormatRows[static_cast<std::size_t>(format)]; }

LoadCycle::LoadCycle(AdFormat format, MediationKit& kit, RecentEcpms& recent, std::vector<int> retryPeriods,
                     std::string bidderSlot)
    : Row(RowOf(format)),
      Kit(kit),
      recent(recent),
      retryPeriods(std::move(retryPeriods)),
      bidderSlot(std::move(bidderSlot)) {
    if (IsFullScreen()) Tracker = PlacementTracker::RefreshAd(format);
    kit.On(format).Loaded.Connect(life, [this](const AdInfo& ad) { OnLoaded(ad); });
    kit.On(format).LoadFailed.Connect(life, [this](const ErrorInfo& error) { OnLoadFailed(error); });
}

// --- Loading

void LoadCycle::Request(const std::string& unit) {
    LogAds(AdEventsTag, "{}: {}", Row.RequestLog, unit);
    // Must precede CreateIlrd, so that the request that opens a cycle is already reported under
    // the new number.
    if (units->StartsCycle(unit)) ++CycleId;
    Ilrd record = Ilrd::CreateIlrd(unit, Row.WireName, CycleId);
    units->Describe(record, UnitChoice::Step::Load);
    Send(Row.Requested, std::move(record));
    if (auto* telemetry = Telemetry()) telemetry->LogAdLoadEvent(unit);
    if (IsFullScreen()) Tracker = PlacementTracker::RefreshAd(Row.Format);
    BidAndLoad(requests, unit).Forget();
}

Task<> LoadCycle::BidAndLoad(Scope& scope, std::string unit) {
    constexpr int BidWidth = 320;
    HeaderBidder* const bidder = Maybe<HeaderBidder>();
    // The flag is tested last, so a missing bidder or an empty slot does not use up the single
    // request.
    if (bidder && !bidderSlot.empty() && (Row.AsksBidderEveryTime || !std::exchange(hasAskedBidder, true))) {
        const HeaderBidder::Bid bid = co_await bidder->RequestBid(scope, bidderSlot, BidWidth, Row.BidHeight);
        LogAds("ORADS-BIDDER", "{} {}: {}", Row.BidderLog, bid.IsSuccessful ? "success" : "failed", bid.Text);
        Kit.SetLocalExtraParameter(Row.Format, unit, bid.IsSuccessful ? "bidder_ad_response" : "bidder_ad_error",
                                   bid.Text);
    }
    // Comes after the bid, because the parameter set above has to be in place for this load. A
    // failed bid delays the load but does not prevent it.
    units->Load(unit);
}

void LoadCycle::OnLoaded(const AdInfo& ad) {
    LogAds(AdEventsTag, "{}: {}", Row.Loaded, ad.AdUnitIdentifier);
    loadedEcpmByAdUnit[ad.AdUnitIdentifier] = ad.Ecpm();
    retryIndex = 0;

    // The record names the multiplier before this load steps it up, and the cycle after the next request.
    Ilrd record = RecordOf(ad, IsFullScreen());
    units->Describe(record, UnitChoice::Step::Load);
    units->OnLoaded(ad);
    record.CycleId = CycleId;
    Send(Row.Loaded, std::move(record));
    if (auto* telemetry = Telemetry()) {
        telemetry->LogAdLoadedEvent(Tracker.AdUuid(), ad);
        telemetry->LogAdLoadedDetailsEvent(Tracker.AdUuid(), Row.Format, ad);
    }
    Loaded.Raise(ad);
    Orrivant::ResetSoundWithDelay(life).Forget();
}

void LoadCycle::OnLoadFailed(const ErrorInfo& error) {
    LogAds(AdEventsTag, "{}: {}", Row.LoadFailed, error.Message);
    units->MarkNotLoaded(error.AdUnitIdentifier, Row.LoadFailed);
    // The retry waits at least until the next frame, so it cannot change CycleId or Tracker before
    // the failure is reported below.
    RetryLater(error.AdUnitIdentifier);

    Ilrd record = Ilrd::CreateError(error, Row.WireName, CycleId);
    units->Describe(record, UnitChoice::Step::LoadFailed);
    Send(Row.LoadFailed, std::move(record));
    if (auto* telemetry = Telemetry()) telemetry->LogAdLoadFailedEvent(Tracker.AdUuid(), error);
    LoadFailed.Raise(error);
}

void LoadCycle::RetryLater(const std::string& unit) { Retry(requests, unit).Forget(); }

Task<> LoadCycle::Retry(Scope&, std::string unit) {
    // Needs at least one period. With three, failures in a row wait for entries 0, 1, 2 and then 0
    // again; a successful load sets the index back to 0.
    const int period = retryPeriods[retryIndex];
    if (period > 0) {
        co_await Seconds(period, Time::Real);
    } else {
        co_await NextFrame();
    }
    retryIndex = (retryIndex + 1) % retryPeriods.size();
    units->Retry(unit);
}

// Neither a failed load nor a show erases the entry, so a value here does not mean that an ad is
// ready.
double LoadCycle::LoadedEcpm(const std::string& unit) const {
    const auto found = loadedEcpmByAdUnit.find(unit);
    return found == loadedEcpmByAdUnit.end() ? 0 : found->second;
}

// --- Showing

void LoadCycle::Show(const std::string& unit) {
    shownUnit = unit;
    Kit.Show(Row.Format, unit);
}

void LoadCycle::Displayed(const AdInfo& ad, Ilrd marks) {
    LogAds(AdEventsTag, "{}: {}", Row.Shown, ad.AdUnitIdentifier);
    units->OnDisplayed(ad.AdUnitIdentifier);
    // Tracked before Send, which applies the recent eCPMs to the record.
    recent.TrackShownEcpm(Row.Format, ad.Ecpm());
    Ilrd record = Marked(RecordOf(ad, true), std::move(marks));
    units->Describe(record, UnitChoice::Step::Shown);
    Send(Row.Shown, std::move(record));
}

// The caller passes `adId` because Tracker may already belong to the next ad, requested while this
// one was on screen.
void LoadCycle::ReportClicked(const AdInfo& ad, std::string_view adId, Ilrd marks) {
    Send(Row.Clicked, Marked(RecordOf(ad, false), std::move(marks)));
    if (auto* telemetry = Telemetry()) telemetry->LogAdClickEvent(adId, ad);
}

void LoadCycle::ReportClosed(const AdInfo& ad, Ilrd marks) {
    Send(Row.Closed, Marked(RecordOf(ad, false), std::move(marks)));
    Orrivant::ResetSoundWithDelay(life).Forget();
}

void LoadCycle::ReportDisplayFailed(const ErrorInfo& error, const AdInfo& ad, std::string_view adId, Ilrd marks) {
    Send(Row.DisplayFailed, Marked(Ilrd::CreateError(error, Row.WireName, CycleId), std::move(marks)));
    if (auto* telemetry = Telemetry()) telemetry->LogAdFailedEvent(adId, ad, error);
}

Ilrd LoadCycle::RecordOf(const AdInfo& ad, bool isUsedEcpm) const {
    return Ilrd::CreateIlrd(ad, Row.WireName, CycleId, isUsedEcpm);
}

// Full-screen events pass through here to get the recent eCPMs; banner records go out without
// them.
void LoadCycle::Send(std::string_view type, Ilrd record) {
    if (IsFullScreen()) recent.ApplyRecentEcpms(record);
    Orrivant::AdEventV2(type, record.ConvertToJson());
}
