/*
 * Takes an interstitial or a video from the caller's request to its answer, and raises the events
 * on the way. ShowInterstitial and ShowRewardedVideo copy the tracker of the load cycle, choose a
 * unit and call Begin, which sets open; the kit's callbacks then lead to the handlers for
 * displayed, closed and failed. Closing and failing handlers act only if open fits, and clear it
 * before they raise the final events. An interstitial that replaces a video runs on the
 * interstitial cycle, but takes the video's placement, reward and events.
 */
#include "services/ads/manager/full_screen_shows.h"

#include <cmath>

#include "app/config/remote_values.h"
#include "base/core/enums.h"
#include "services/ads/manager/ad_rules.h"
#include "services/ads/manager/ads_events.h"
#include "services/ads/manager/rewarded_replacement.h"
#include "services/publisher/milestones.h"

namespace {

double Now() { return The<Clock>().UnscaledTime(); }

template <class Enum>
std::string WireText(Enum value) {
    return UnderscoreCase(NameOf(value));
}

// The server knows this category by another spelling.
std::string WireText(RewardedAdCategory category) {
    // For a category, overload resolution prefers this plain function to the template, which still
    // serves both kinds of source.
    return category == RewardedAdCategory::Gatcha ? "gotcha" : UnderscoreCase(NameOf(category));
}

}  // namespace

FullScreenShows::FullScreenShows(LoadCycle& interstitials, LoadCycle& videos, RewardedReplacement& replacement,
                                 InterstitialRules& rules, TemblaAdsEvents& events)
    : interstitials(interstitials), videos(videos), replacement(replacement), rules(rules), events(events) {
    ConnectInterstitials();
    ConnectVideos();
}

// The state is set before Show, so that a callback finds it in place however soon it comes. A
// fallback to a video passes here again, which restarts the time that DisplayMilliseconds
// measures.
void FullScreenShows::Begin(Kind kind, LoadCycle& cycle, const std::string& unit) {
    open = kind;
    requestedAt = Now();
    isRewardAvailable = false;
    if (kind != Kind::Replacement) cycle.Units().LogShow(unit);
    cycle.Show(unit);
}

// Clearing open first makes the handlers for closing and failing, and the one for the reward,
// ignore late callbacks of this show as long as no new one is open. A replacement belongs to the
// interstitial cycle, so only Kind::Video picks the videos. No event is raised.
void FullScreenShows::AbandonShow() {
    if (open == Kind::None) return;
    LoadCycle& cycle = std::exchange(open, Kind::None) == Kind::Video ? videos : interstitials;
    cycle.Units().CancelPendingShow();
    cycle.Units().Refill(cycle.ShownUnit());
}

// Counts from the request, not from the moment the ad appeared. 12.3456 seconds become 12346.
std::int64_t FullScreenShows::DisplayMilliseconds() const { return std::llround((Now() - requestedAt) * 1000); }

PaidImpression FullScreenShows::DescribeImpression(AdFormat format, const AdInfo& ad) {
    const bool isVideo = format == AdFormat::Rewarded, isReplacement = !isVideo && IsReplacement(ad.AdUnitIdentifier);
    PlacementTracker& tracker = isVideo || isReplacement ? shownVideo : shownInterstitial;
    const WirePlacement& where = tracker.Where();

    PaidImpression impression{.Format = format, .Ad = ad, .AdUuid = tracker.AdUuid()};
    AttributionParameters& extra = impression.Placement;
    // A replacement carries two ids: AdUuid is that of the interstitial, while "ad_uuid" and the
    // placement come from the video that the caller asked for. The list is assigned here, so this
    // must come before the additions below.
    if (isReplacement) {
        impression.AdUuid = interstitials.Tracker.AdUuid();
        extra = {{"is_rewarded_replacement", "true"}, {"replacement_reason", replacementReason}};
    } else {
        tracker.Impression();
    }
    extra.emplace_back("ad_uuid", tracker.AdUuid());
    if (isVideo || isReplacement) extra.emplace_back("ad_placement_category", where.Category);
    extra.emplace_back("ad_placement_source", where.Source);
    if (isVideo || isReplacement) extra.emplace_back("ad_placement_item", where.Item);
    return impression;
}

// --- Interstitials

void FullScreenShows::ConnectInterstitials() {
    interstitials.Loaded.Connect(life, [this](const AdInfo& ad) {
        interstitials.Tracker.SetMediationInfo(ad);
        events.OnTemblaAdsInterstitialLoadedEvent.Raise(ad.NetworkName);
    });
    interstitials.LoadFailed.Connect(life, [this](const ErrorInfo& error) {
        interstitials.Tracker.VideoFailedToLoad();
        events.OnTemblaAdsInterstitialFailedEvent.Raise(error);
    });
    AdCallbacks& on = interstitials.Kit.On(AdFormat::Interstitial);
    on.Displayed.Connect(life, std::bind_front(&FullScreenShows::InterstitialDisplayed, this));
    on.Hidden.Connect(life, std::bind_front(&FullScreenShows::InterstitialClosed, this));
    on.DisplayFailed.Connect(life, std::bind_front(&FullScreenShows::InterstitialFailedToDisplay, this));
    on.Clicked.Connect(life, [this](const AdInfo& ad) {
        const bool isReplacement = IsReplacement(ad.AdUnitIdentifier);
        // The click on a replacement is reported under the interstitial cycle's own tracker,
        // because shownInterstitial still belongs to the last plain interstitial.
        interstitials.ReportClicked(ad, (isReplacement ? interstitials.Tracker : shownInterstitial).AdUuid(),
                                    MarksOf(ad.AdUnitIdentifier));
        (isReplacement ? events.OnTemblaAdsRewardedVideoClickedEvent : events.OnTemblaAdsInterstitialClickedEvent)
            .Raise();
    });
}

// Also true for a callback that comes after the replacement has closed.
bool FullScreenShows::IsReplacement(const std::string& unit) const {
    // The reason outlives the show. It is cleared by the next ShowInterstitial or by the fallback
    // to a video, and until then the unit shown last counts as a replacement.
    return !replacementReason.empty() && unit == interstitials.ShownUnit();
}

Ilrd FullScreenShows::MarksOf(const std::string& unit) const {
    Ilrd marks;
    if (!IsReplacement(unit)) return marks;
    marks.IsRewardedReplacement = true;
    marks.ReplacementReason = replacementReason;
    return marks;
}

bool FullScreenShows::IsInterstitialReady() {
    const UnitChoice::ReadyCheck check = interstitials.Units().CheckReady();
    ReportShowCall(check);
    return check.IsReady;
}

void FullScreenShows::ReportShowCall(const UnitChoice::ReadyCheck& check) {
    const int throttle = The<RemoteValues>().Get("fendral_interstitial_show_call_event_throttle_seconds", 5);
    const bool isRepeated = lastShowCall && lastShowCall->Unit == check.Unit && lastShowCall->IsReady == check.IsReady;
    // Within the throttle, a repeated question with the same unit and answer is only counted. With
    // 5 seconds and questions at 0, 1, 2 and 6, those at 0 and 6 are sent, the latter with 2
    // suppressed calls. lastShowCallAt moves only on sending, so steady asking cannot silence the
    // event for good.
    if (isRepeated && Now() - lastShowCallAt < throttle) {
        ++suppressedShowCalls;
        return;
    }
    Ilrd record;
    record.AdUnitId = check.Unit;
    record.IsReadyToShow = check.IsReady;
    record.CycleId = interstitials.CycleId;
    if (suppressedShowCalls > 0) record.SuppressedCalls = std::exchange(suppressedShowCalls, 0);
    interstitials.Send("OnInterstitialUserShowCall", std::move(record));
    lastShowCall = check;
    lastShowCallAt = Now();
}

void FullScreenShows::ShowInterstitial(InterstitialAdSource source) {
    if (open != Kind::None) return;
    // A copy, so that later loads can change the cycle's tracker while this show and its late
    // revenue keep their own.
    shownInterstitial = interstitials.Tracker;
    shownInterstitial.ShowCalled({.Category = {}, .Source = WireText(source), .Item = {}});
    // Must come before Begin. Otherwise a plain show of a unit that was last used as a replacement
    // would be taken for one, and raise the video's events.
    replacementReason.clear();
    const std::string unit = interstitials.Units().SelectUnitToShow();
    if (unit.empty()) return events.OnTemblaAdsInterstitialAdShowFailedEvent.Raise();
    Begin(Kind::Interstitial, interstitials, unit);
}

void FullScreenShows::InterstitialDisplayed(const AdInfo& ad) {
    interstitials.Displayed(ad, MarksOf(ad.AdUnitIdentifier));
    if (IsReplacement(ad.AdUnitIdentifier)) {
        // After AbandonShow the callback may still come, and shownVideo may by then belong to
        // another request, so it is touched only while the replacement is open.
        if (open == Kind::Replacement) {
            shownVideo.SetMediationInfo(ad);
            shownVideo.VideoShown();
        }
        return events.OnTemblaAdsRewardedVideoShownEvent.Raise();
    }
    shownInterstitial.VideoShown();
    rules.InterstitialDisplayed();
    events.OnTemblaAdsInterstitialShownEvent.Raise();
}

void FullScreenShows::InterstitialClosed(const AdInfo& ad) {
    if (open != Kind::Interstitial && open != Kind::Replacement) return;
    // Closed before the events are raised, so that a listener can start the next show at once and
    // a second callback is ignored.
    const Kind closed = std::exchange(open, Kind::None);
    LogAds(AdEventsTag, "{}: {}", interstitials.Row.Closed, ad.AdUnitIdentifier);
    interstitials.Units().Refill(ad.AdUnitIdentifier);
    // The marks and the duration are taken before the events, because a show that a listener
    // starts would change replacementReason and requestedAt.
    Ilrd marks = MarksOf(ad.AdUnitIdentifier);
    marks.DisplayDuration = DisplayMilliseconds();

    if (closed == Kind::Interstitial) {
        shownInterstitial.VideoClosed();
        interstitials.ReportClosed(ad, std::move(marks));
        events.OnTemblaAdsInterstitialDismissedEvent.Raise();
        return The<TemblaEventUtils>().SendInterstitialEvents();
    }
    interstitials.ReportClosed(ad, std::move(marks));
    // For the rules a replacement counts as a video, which is why InterstitialDisplayed does not
    // tell them of it.
    rules.RewardedVideoClosed();
    // This show used a copy of the videos' tracker without using up a video. The next video gets
    // another one.
    videos.Tracker = PlacementTracker::RefreshAd(AdFormat::Rewarded);
    // An interstitial brings no reward callback, so closing the replacement is what earns the
    // reward.
    GrantReward(ad);
    events.RewardedAdResultCallback.Raise(TBRewardedAdResult::Finished);
    events.OnTemblaAdsRewardedVideoClosedEvent.Raise();
}

void FullScreenShows::InterstitialFailedToDisplay(const ErrorInfo& error, const AdInfo& ad) {
    if (open != Kind::Interstitial && open != Kind::Replacement) return;
    LogAds(AdEventsTag, "{}: {}", interstitials.Row.DisplayFailed, error.Message);
    const bool isReplacement = open == Kind::Replacement;
    const Ilrd marks = MarksOf(error.AdUnitIdentifier);

    // The caller is answered now, so an interstitial never waits for a later load.
    UnitChoice::Fallback fallback;
    if (isReplacement) fallback.IsEligible = [this](const std::string& unit) { return replacement.IsEligible(unit); };
    // True means that the show goes on: open stays set, and neither the caller nor the reports
    // hear of this failure. For a replacement, only units that RewardedReplacement finds eligible
    // may take over.
    if (interstitials.Units().OnDisplayFailed(error.AdUnitIdentifier, fallback)) return;

    open = Kind::None;
    if (isReplacement) {
        interstitials.ReportDisplayFailed(error, ad, interstitials.Tracker.AdUuid(), marks);
        return FallBackToVideo();
    }
    shownInterstitial.VideoFailedToPlay();
    interstitials.ReportDisplayFailed(error, ad, shownInterstitial.AdUuid());
    events.OnTemblaAdsInterstitialAdShowFailedEvent.Raise();
}

// The caller asked for a video, so a loaded one continues the same request, with the placement
// that ShowRewardedVideo stored in shownVideo. The reason is cleared first, as the show is no
// longer a replacement. Without a video the request ends here with Failed.
void FullScreenShows::FallBackToVideo() {
    replacementReason.clear();
    if (const std::string unit = videos.Units().SelectUnitToShow(); !unit.empty()) {
        LogAds(ReplacementTag, "Replacement show failed. Falling back to rewarded, unit: {}", unit);
        return Begin(Kind::Video, videos, unit);
    }
    LogAds(ReplacementTag, "Replacement show failed. No rewarded ad to fall back to");
    shownVideo.VideoFailedToPlay();
    videos.Tracker = PlacementTracker::RefreshAd(AdFormat::Rewarded);
    events.RewardedAdResultCallback.Raise(TBRewardedAdResult::Failed);
    events.OnTemblaAdsRewardedVideoFailedToPlayEvent.Raise();
}

// --- Videos

void FullScreenShows::ConnectVideos() {
    videos.Loaded.Connect(life, [this](const AdInfo& ad) {
        replacement.NoteRewardedLoaded();
        events.OnTemblaAdsRewardedVideoLoadedEvent.Raise(ad.NetworkName);
    });
    videos.LoadFailed.Connect(life, [this](const ErrorInfo& error) {
        videos.Tracker.VideoFailedToPlay();
        // Only the tracker for the next show is replaced; shownVideo is a copy and stays as it is.
        videos.Tracker = PlacementTracker::RefreshAd(AdFormat::Rewarded);
        events.OnTemblaAdsRewardedVideoFailedEvent.Raise(error);
    });
    AdCallbacks& on = videos.Kit.On(AdFormat::Rewarded);
    on.Displayed.Connect(life, std::bind_front(&FullScreenShows::VideoDisplayed, this));
    on.Hidden.Connect(life, std::bind_front(&FullScreenShows::VideoClosed, this));
    on.DisplayFailed.Connect(life, std::bind_front(&FullScreenShows::VideoFailedToDisplay, this));
    on.Clicked.Connect(life, [this](const AdInfo& ad) {
        videos.ReportClicked(ad, shownVideo.AdUuid());
        events.OnTemblaAdsRewardedVideoClickedEvent.Raise();
    });
    on.ReceivedReward.Connect(life, [this](const AdInfo& ad) {
        // Grants at most one reward for each show, and none after VideoClosed has given the
        // result.
        if (open != Kind::Video || isRewardAvailable) return;
        LogAds(AdEventsTag, "OnRewardedVideoReceivedRewardEvent: {}", ad.AdUnitIdentifier);
        videos.Report("OnRewardedVideoReceivedRewardEvent", ad);
        GrantReward(ad);
    });
}

bool FullScreenShows::IsRewardedVideoAvailable() {
    // A ready video settles it; the replacement is asked only when there is none.
    return videos.Units().CheckReady().IsReady || replacement.IsNoFillReplacementAvailable();
}

void FullScreenShows::ShowRewardedVideo(RewardedAdCategory category, RewardedAdSource source, std::string item) {
    if (open == Kind::Replacement) LogAds(ReplacementTag, "showRewardedVideo ignored, replacement already in progress");
    if (open != Kind::None) return;
    // Filled in before the choice below, because a replacement reports this placement too.
    shownVideo = videos.Tracker;
    shownVideo.ShowCalled({.Category = WireText(category), .Source = WireText(source), .Item = std::move(item)});

    // The video is chosen first even if it is then replaced, since the reason depends on it: an
    // empty choice means "no_fill", any other "ecpm".
    const std::string video = videos.Units().SelectUnitToShow();
    if (const std::string unit = replacement.SelectUnit(); !unit.empty()) {
        replacementReason = video.empty() ? "no_fill" : "ecpm";
        LogAds(ReplacementTag, "showRewardedVideo showing interstitial instead, unit: {}", unit);
        return Begin(Kind::Replacement, interstitials, unit);
    }
    // open is still None here, so the next request is accepted at once.
    if (video.empty()) return events.RewardedAdResultCallback.Raise(TBRewardedAdResult::Failed);
    Begin(Kind::Video, videos, video);
}

void FullScreenShows::VideoDisplayed(const AdInfo& ad) {
    replacement.NoteRewardedPresence();
    videos.Displayed(ad);
    shownVideo.SetMediationInfo(ad);
    shownVideo.VideoShown();
    events.OnTemblaAdsRewardedVideoShownEvent.Raise();
}

// Serves the kit's reward callback, a closed replacement and the grant on dismiss. The flag is
// what VideoClosed reads to choose between Finished and Skipped.
void FullScreenShows::GrantReward(const AdInfo& ad) {
    isRewardAvailable = true;
    events.OnTemblaAdsRewardedVideoReceivedRewardEvent.Raise(ad.NetworkName);
    The<TemblaEventUtils>().SendRewardedEvents();
}

void FullScreenShows::VideoClosed(const AdInfo& ad) {
    if (open != Kind::Video) return;
    open = Kind::None;
    LogAds(AdEventsTag, "{}: {}", videos.Row.Closed, ad.AdUnitIdentifier);
    rules.RewardedVideoClosed();
    videos.Units().Refill(ad.AdUnitIdentifier);

    Ilrd marks;
    marks.DisplayDuration = DisplayMilliseconds();
    // If no reward came, this setting turns the dismissal into a rewarded one, so the result below
    // is Finished instead of Skipped. It is off by default.
    if (!isRewardAvailable && The<RemoteValues>().Get("fendral_rewarded_grant_on_dismiss_enabled", false)) {
        LogAds("RW-GRANT", "Granting reward on dismiss");
        marks.GrantedOnDismiss = true;
        GrantReward(ad);
    }
    if (!isRewardAvailable) shownVideo.VideoSkipped();
    events.RewardedAdResultCallback.Raise(isRewardAvailable ? TBRewardedAdResult::Finished
                                                            : TBRewardedAdResult::Skipped);
    videos.ReportClosed(ad, std::move(marks));
    events.OnTemblaAdsRewardedVideoClosedEvent.Raise();
}

void FullScreenShows::VideoFailedToDisplay(const ErrorInfo& error, const AdInfo& ad) {
    if (open != Kind::Video) return;
    LogAds(AdEventsTag, "{}: {}", videos.Row.DisplayFailed, error.Message);
    // Unlike an interstitial, a video may wait for a later load. The show then stays open and
    // blocks other requests until it ends or AbandonShow cancels the wait.
    if (videos.Units().OnDisplayFailed(error.AdUnitIdentifier, {.MayWaitForLoad = true})) return;

    open = Kind::None;
    events.RewardedAdResultCallback.Raise(TBRewardedAdResult::Failed);
    videos.ReportDisplayFailed(error, ad, shownVideo.AdUuid());
    events.OnTemblaAdsRewardedVideoFailedToPlayEvent.Raise();
}
