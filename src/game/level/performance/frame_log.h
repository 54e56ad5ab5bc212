// A debug flag: while it is set, frame times are logged every five seconds.
#pragma once

#include <vector>

#include "ecs/matcher.h"

class AppContext;
class Clock;
struct DebugPage;

struct LogPerformance {
    static constexpr ecs::Row Row{.Context = In::App, .Name = "LogPerformance", .Unique = true};
};

class PerformanceLoggerSystem {
public:
    static constexpr auto While = All<LogPerformance>();

    void Execute(const AppContext& app, const Clock& clock);

private:
    std::vector<float> frames;  // seconds
    float time = 0;
};

DebugPage PerformancePage();
