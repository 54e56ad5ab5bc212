/*
 * Gathers unscaled frame times while the flag is set, logs their mean and extremes once the window
 * has passed, and then starts an empty window.
 */
#include "game/level/performance/frame_log.h"

#include <algorithm>

#include "app/debug/debug_page.h"
#include "base/core/clock.h"
#include "base/core/log.h"
#include "base/math/math.h"
#include "ecs/contexts.h"

static const Logger logger{"FrameLog"};

// Needs a duration above zero, as it divides by it: 0.02 seconds gives "20.0ms / 50fps". The
// minimum in the log is therefore the entry with the highest fps.
static std::string Entry(float seconds) { return fmt::format("{:.1f}ms / {:.0f}fps", seconds * 1000, 1 / seconds); }

void PerformanceLoggerSystem::Execute(const AppContext& app, const Clock& clock) {
    constexpr float Window = 5;
    if (app.Has<LogPerformance>()) {
        time += clock.UnscaledDelta();
        if (time <= Window) return frames.push_back(clock.UnscaledDelta());
        if (!frames.empty()) {
            const auto [least, most] = std::ranges::minmax(frames);
            logger.Info("avg: {}, min: {}, max: {}", Entry(MeanOf(frames)), Entry(least), Entry(most));
        }
    }
    frames.clear();
    time = 0;
}

DebugPage PerformancePage() {
    return {"Performance", {{.Name = "LogPerformance", .Value = DebugFlag<AppContext, LogPerformance>()}}};
}
