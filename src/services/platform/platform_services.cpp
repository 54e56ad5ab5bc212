/*
 * Holds two start-up steps: one waits for the online services, the other makes sure that crash
 * reports carry a user id.
 */
#include "services/platform/platform_services.h"

#include "app/loading/loader.h"
#include "app/tracking/crash_reporter.h"
#include "base/core/log.h"
#include "engine/device/device.h"
#include "services/publisher/orrivant_core.h"

static const Logger logger{"OnlineServices"};

Task<> StartOnlineServices(Loading& loading) {
    const bool isThere = co_await The<Device>().Ask(loading.Life, Party::OnlineServices, "environment 'production'");
    // A failure is only logged and the task ends normally, so loading goes on.
    if (!isThere) logger.Error("the online services did not start");
}

// The publisher's user id, which the analytics loader sets, is preferred.
void StartCrashReports(Loading&) {
    if (The<OrrivantCore>().UserId().empty()) The<CrashReporter>().SetUserId(The<Device>().Id);
}
