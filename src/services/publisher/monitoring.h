// The current level, and the frame rates, memory and battery of a session.
#pragma once

#include <array>

#include "services/publisher/wire_records.h"

struct OrrivantLevel {
    int Level = -1;
    std::string OriginalLevel;
    std::int64_t LevelTime = 0;  // when it started
};
template <class F>
void Fields(F& f, OrrivantLevel& r) {
    f("level", r.Level);
    f("original_level", r.OriginalLevel);
    f("level_time", r.LevelTime);
}

class MonitoringUtils {
public:
    MonitoringUtils();  // restores the level of the last run

    const OrrivantLevel& GetCurrentLevel() const { return currentLevel; }
    void SetCurrentLevel(int level, std::string originalLevelId);

    // Every frame. Once a second it logs the frame rate and the level, and if asked the memory in use.
    void SampleFrame(bool withMemory);

    void LogBatteryAtSessionStart();
    void LogBatteryAtSessionEnd();

    // All that was logged since the last call; the common fields are not filled.
    MonitoringData CreateMonitoringData();

private:
    double CalculateFps() const;

    OrrivantLevel currentLevel;
    MonitoringData logged;
    std::array<float, 60> fpsBuffer{};
    std::size_t nextSample = 0;
    double lastLogTime = 0;
};
