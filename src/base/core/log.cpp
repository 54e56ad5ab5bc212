/*
 * Formats log lines, prints them to stderr and passes them to the registered listeners. Write
 * drops lines below the least level, builds the line, then takes the lock for both printing and
 * the listener calls, so lines from several threads come out one after another. LogWatch adds and
 * removes its entry in the shared list under the same lock.
 */
#include "base/core/log.h"

#include <algorithm>
#include <atomic>
#include <chrono>
#include <cmath>
#include <cstdio>
#include <mutex>
#include <vector>

namespace {

using SteadyClock = std::chrono::steady_clock;
const SteadyClock::time_point started = SteadyClock::now();

std::atomic<LogLevel> leastLevel = LogLevel::Info;
std::recursive_mutex lock;  // a listener may log

struct Listening {
    const LogWatch* Watch;
    LogListener Listener;
};
// Built on the first call, so a LogWatch created during static initialization finds a constructed
// list.
std::vector<Listening>& Listeners() {
    static std::vector<Listening> listeners;
    return listeners;
}

// Indexed by LogLevel, so the order must match the enumeration.
constexpr const char* LevelNames[] = {"Trace", "Debug", "Info", "Warn", "Error", "Fatal"};

}  // namespace

std::string FormatLogLine(float secondsSinceStart, LogLevel level, std::string_view name, std::string_view text) {
    // In whole milliseconds, so that 59.9996 does not show as second 60.
    const long milliseconds = std::lround(secondsSinceStart * 1000.0);
    return fmt::format("[{:02}:{:02}.{:03}][{}] {}: {}", milliseconds / 60000, milliseconds / 1000 % 60,
                       milliseconds % 1000, LevelNames[static_cast<int>(level)], name, text);
}

std::string NameOf(std::source_location place) {
    const std::string_view file = place.file_name();
    // Without a slash rfind gives npos, and adding 1 wraps to 0, which keeps the whole name.
    return fmt::format("{}:{}", file.substr(file.rfind('/') + 1), place.line());
}

void SetLogLevel(LogLevel least) { leastLevel = least; }

void Logger::Write(LogLevel level, fmt::string_view text, fmt::format_args args) const {
    if (level < leastLevel) return;
    const std::string message = fmt::vformat(text, args);
    const float seconds = std::chrono::duration<float>(SteadyClock::now() - started).count();
    const std::string line = FormatLogLine(seconds, level, name, message);

    const std::lock_guard hold(lock);
    std::fprintf(stderr, "%s\n", line.c_str());
    // A copy, because a listener may create or destroy a LogWatch, and changing the list would
    // invalidate the loop's iterators.
    const std::vector<Listening> listeners = Listeners();
    for (const Listening& listening : listeners) listening.Listener({level, name, message, line});
}

LogWatch::LogWatch(LogListener listener) {
    const std::lock_guard hold(lock);
    Listeners().push_back({this, std::move(listener)});
}

LogWatch::~LogWatch() {
    // Waits for listener calls running on another thread, as Write makes them under this lock.
    const std::lock_guard hold(lock);
    std::erase_if(Listeners(), [this](const Listening& listening) { return listening.Watch == this; });
}
