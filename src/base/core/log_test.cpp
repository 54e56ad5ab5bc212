/*
 * Checks the line format and that a guarded failure is logged without stopping the caller.
 */
#include "base/core/log.h"

#include <gtest/gtest.h>

#include <vector>

TEST(Log, LinesShowTimeLevelAndName) {
    EXPECT_EQ(FormatLogLine(75.5f, LogLevel::Info, "Assets", "Loaded"), "[01:15.500][Info] Assets: Loaded");
    EXPECT_EQ(FormatLogLine(59.9f, LogLevel::Warn, "A", "b"), "[00:59.900][Warn] A: b");
    // Rounds to 60000 milliseconds, which carries into the minute.
    EXPECT_EQ(FormatLogLine(59.9996f, LogLevel::Debug, "A", "b"), "[01:00.000][Debug] A: b");
}

TEST(Log, GuardedNamesWhatFailedAndGoesOn) {
    const Logger logger{"Frame"};
    std::vector<std::string> heard;
    {
        LogWatch watch([&](const LogLine& line) { heard.emplace_back(line.Text); });
        EXPECT_FALSE(Guarded(logger, "CollectSystem", [] { throw std::runtime_error("no map"); }));
        EXPECT_TRUE(Guarded(logger, "CollectSystem", [] {}));
    }
    logger.Error("nobody listens any more");
    // The successful run logs nothing, and the last error came after the watch was gone. Text
    // holds the message without time, level or name.
    EXPECT_EQ(heard, std::vector<std::string>{"CollectSystem: no map"});
}
