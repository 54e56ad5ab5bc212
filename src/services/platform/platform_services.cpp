#include "services/platform/platform_services.h"

#include "app/startup/loader.h"
#include "base/core/log.h"
#include "engine/device/device.h"

static const Logger logger{"OnlineServices"};

Task<> StartOnlineServices(Loading& loading) {
    const bool isThere = co_await The<Device>().Ask(loading.Life, Party::OnlineServices, "environment 'production'");
    if (!isThere) logger.Error("the online services did not start");
}

// Reports map loading errors to the developers, although the game survives them.
static void ReportMapLoading(const LogLine& line) {
    if (line.Name != "MapLoading" || line.Level < LogLevel::Error) return;
    The<Journal>().Write("crash reports: [MapLoading] : {}", line.Text);
}

void StartCrashReports(Loading& loading) {
    The<Journal>().Write("crash reports: user_id is {}", The<Device>().Id);
    loading.Make<LogWatch>(ReportMapLoading);
}
