/*
 * Offers debug pages that switch the campaign type and produce test exceptions at a steady pace.
 * The buttons act on one shared CrashTester, whose scope carries the endless loop, so ending the
 * scope is what stops it.
 */
#include "services/analytics/tracking_pages.h"

#include <stdexcept>

#include "app/debug/debug_page.h"
#include "app/startup/registry.h"
#include "app/tracking/faultlog_reporting_service.h"
#include "base/core/log.h"
#include "services/attribution/attribution_service.h"

namespace {

const Logger logger{"CrashTester"};

Task<> FailRepeatedly(Scope&) {
    // The counter runs from 0 to 120 and starts over, so passes 0, 121 and 242 report an exception
    // and the others only wait for a frame.
    for (int frame = 0;; frame = (frame + 1) % 121) {
        co_await NextFrame();
        if (frame != 0) continue;
        const std::runtime_error error("Test exception - please ignore");
        logger.Error("{}", error.what());
        FaultlogReportingService::LogException(error);
    }
}

DebugPage AttributionCheats() {
    // Without the service the page has a title but no options, so the functions below are not
    // offered.
    if (!Maybe<AttributionService>()) return {"Ads"};
    const auto set = [](bool isCpe) {
        The<AttributionService>().SetCampaign(isCpe ? CampaignType::Cpe : CampaignType::Other);
    };
    return {"Ads",
            {{.Name = "IsCpeCampaign", .Value = {[] { return The<AttributionService>().IsCpeCampaign(); }, set}}}};
}

DebugPage AnalyticsCheats() {
    return {"Analytics",
            {{.Name = "StartCrashTester", .Run = [] { The<CrashTester>().Start(); }},
             {.Name = "StopCrashTester", .Run = [] { The<CrashTester>().Stop(); }}}};
}

}  // namespace

void CrashTester::Start() {
    // Stop ends the scope, so it is reopened before a new loop is given to it.
    life.Reopen();
    FailRepeatedly(life).Forget();
}

void RegisterTrackingPages(Registry& registry) {
    registry.AddDebugPage(AttributionCheats);
    registry.AddDebugPage(AnalyticsCheats);
}
