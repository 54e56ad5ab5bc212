/*
 * Collects the measurements of a session until CreateMonitoringData hands them over. SampleFrame
 * keeps the rates of the last 60 frames in a ring and logs their average about once a second,
 * beside the current level. That level is saved on each change and restored by the constructor.
 */
#include "services/publisher/monitoring.h"

#include <cmath>
#include <numeric>

#include "base/records/json.h"
#include "engine/device/device.h"
#include "engine/store/store.h"
#include "services/publisher/device_facts.h"
#include "services/publisher/platform_bridge.h"

static constexpr std::string_view CurrentLevelKey = "OrrivantSDK_CurrentLevel";

MonitoringUtils::MonitoringUtils() {
    if (Problems ignored; !ReadJson(The<Store>().GetText(CurrentLevelKey, "{}"), currentLevel, ignored)) {
        // A failed read may have filled some fields already, so all go back to their defaults.
        currentLevel = {};
    }
    currentLevel.LevelTime = std::max<std::int64_t>(currentLevel.LevelTime, 0);

    // Room for an hour, so that a resting frame does not allocate.
    constexpr std::size_t ReservedSeconds = 3600;
    logged.FpsLogs.reserve(ReservedSeconds);
    logged.CurrentLevelLog.reserve(ReservedSeconds);
}

void MonitoringUtils::SetCurrentLevel(int level, std::string originalLevelId) {
    currentLevel = {.Level = level, .OriginalLevel = std::move(originalLevelId), .LevelTime = Timestamp()};
    The<Store>().SetText(CurrentLevelKey, WriteJson(currentLevel));
}

void MonitoringUtils::SampleFrame(bool withMemory) {
    const Clock& clock = The<Clock>();
    // One infinite sample makes the average infinite until 60 newer frames have replaced it; the
    // isfinite test below skips those seconds.
    fpsBuffer[nextSample] = 1 / clock.Delta();  // infinite while the game time stands still
    nextSample = (nextSample + 1) % fpsBuffer.size();
    if (clock.Time() - lastLogTime < 1) return;

    // Set even if no rate is logged, so the next attempt comes a second later and not in the next
    // frame.
    lastLogTime = clock.Time();
    if (const double fps = CalculateFps(); std::isfinite(fps)) {
        // Both lists grow together, so the same index gives a rate and the level it was measured
        // in.
        logged.FpsLogs.push_back(fps);
        logged.CurrentLevelLog.push_back(currentLevel.Level);
    }
    if (withMemory) {
        logged.MemoryUsage = The<OrrivantAndroid>().GameMemoryUsage();
        logged.MemoryUsagePercentage = The<OrrivantAndroid>().GameMemoryUsagePercentage();
    }
}

double MonitoringUtils::CalculateFps() const {
    // nearbyint rounds halves to even.
    return std::nearbyint(std::accumulate(fpsBuffer.begin(), fpsBuffer.end(), 0.0) / std::ssize(fpsBuffer));
}

void MonitoringUtils::LogBatteryAtSessionStart() {
    logged.SessionStartBatteryLevel = The<OrrivantAndroid>().GetBatteryLevel();
}

void MonitoringUtils::LogBatteryAtSessionEnd() {
    logged.SessionEndBatteryLevel = The<OrrivantAndroid>().GetBatteryLevel();
}

MonitoringData MonitoringUtils::CreateMonitoringData() {
    // Copied, not moved: clearing the lists then keeps their reserved room, and the battery and
    // memory values stay for the next call.
    MonitoringData data = logged;
    data.SystemMemory = The<Device>().MemoryMegabytes;
    logged.FpsLogs.clear();
    logged.CurrentLevelLog.clear();
    return data;
}
