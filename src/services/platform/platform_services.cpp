#include "services/platform/platform_services.h"

#include "app/startup/loader.h"
#include "app/tracking/crash_reporter.h"
#include "base/core/log.h"
#include "engine/device/device.h"

static const Logger logger{"OnlineServices"};

Task<> StartOnlineServices(Loading& loading) {
    const bool isThere = co_await The<Device>().Ask(loading.Life, Party::OnlineServices, "environment 'production'");
    if (!isThere) logger.Error("the online services did not start");
}

namespace {

// The desktop's stand-in, which writes to the journal.
class CrashReporterOnDesk : public CrashReporter {
public:
    void SetCollectionEnabled(bool enabled) override {
        isCollecting = enabled;
        The<Journal>().Write("crash reports: collection is {}", enabled ? "on" : "off");
    }
    bool IsCollectionEnabled() const override { return isCollecting; }
    void SetUserId(std::string_view id) override { The<Journal>().Write("crash reports: user_id is {}", id); }
    void Log(std::string_view line) override { The<Journal>().Write("crash reports: {}", line); }
    void LogException(std::string_view message) override {
        The<Journal>().Write("crash reports: exception: {}", message);
    }

private:
    bool isCollecting = true;
};

}  // namespace

void StartCrashReports(Loading& loading) {
    loading.Make<CrashReporterOnDesk, CrashReporter>();
    The<CrashReporter>().SetUserId(The<Device>().Id);
}
