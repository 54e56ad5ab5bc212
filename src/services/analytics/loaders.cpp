/*
 * Makes the tracking services, readies the analytics kit and opens tracking, in three steps that
 * share their objects through the container. CreateTracking makes the event blocker first because
 * two of the services take it. ConnectAnalytics makes AnalyticsInitialized only when the kit
 * reports itself available, and OpenTracking passes on whether that marker exists. So the kit has
 * to be connected before tracking is opened, or Init is told that there is none.
 */
#include "services/analytics/loaders.h"

#include "app/hub/fendral_service.h"
#include "app/loading/loader.h"
#include "app/tracking/crash_reporter.h"
#include "base/core/log.h"
#include "services/analytics/event_builders.h"
#include "services/analytics/tracking_consent.h"
#include "services/analytics/tracking_pages.h"
#include "services/attribution/fendral_attribution.h"
#include "services/kits/analytics_kit.h"
#include "services/publisher/orrivant_core.h"

namespace {

const Logger logger{"AnalyticsLoader"};

// Provided only if the kit's dependencies are available.
struct AnalyticsInitialized {};

void ApplyConsent() {
    const TrackingConsent& consent = The<TrackingConsent>();
    consent.Apply();
    const std::string& userId = The<OrrivantCore>().UserId();
    // The switches are set by now, so a refusal or an empty id skips only the handing over of the
    // id.
    if (!consent.IsOptedIn(ConsentPurpose::Crash) || userId.empty()) return;
    The<CrashReporter>().SetUserId(userId);
    logger.Debug("Crash UserId: {}", userId);
}

}  // namespace

void CreateTracking(Loading& loading) {
    const EventBlockers blockers{&loading.Make<GdprTrackingEventBlocker>()};
    loading.Make<AnalyticsTrackingService>(The<Analytics>(), blockers);
    loading.Make<FendralAttribution>();
    loading.Make<AttributionTrackingService>(blockers);
}

void ConnectAnalytics(Loading& loading) {
    loading.Make<CrashTester>();
    Guarded(logger, "Could not resolve all analytics dependencies.", [&] {
        const std::string status = The<AnalyticsKit>().CheckAndFixDependencies();
        // Another status returns before the marker is made, so Init later receives false.
        if (status != AnalyticsKit::Available) {
            return logger.Error("Could not resolve all analytics dependencies: {}", status);
        }
        loading.Make<AnalyticsInitialized>();
        ApplyConsent();
    });
}

void OpenTracking(Loading& loading) {
    const FendralService& hub = The<FendralService>();
    The<Tracking>().Init(The<Analytics>(), hub.CurrentPlatform, hub.IsFirstSession,
                         Maybe<AnalyticsInitialized>() != nullptr);
    loading.Life.Defer([] { The<Tracking>().Close(); });
}
