/*
 * Adds the performance settings to the registry under the name "PerformanceMonitoring", and the
 * performance page for debugging.
 */
#include "game/level/performance/register.h"

#include "app/startup/registry.h"
#include "game/level/performance/frame_log.h"
#include "game/level/performance/performance_monitoring.h"

void RegisterPerformance(Registry& registry) {
    registry.AddConfig<PerformanceMonitoringConfig>("PerformanceMonitoring");
    registry.AddDebugPage(PerformancePage);
}
