// Named loggers: static Logger logger{"MapService"}; logger.Warn("map '{}' has no areas", id);
// A line reads [mm:ss.fff][Level] Name: text, with the time since the program started.
#pragma once

#include <fmt/core.h>

#include <functional>
#include <source_location>
#include <string>
#include <string_view>

enum class LogLevel { Trace, Debug, Info, Warn, Error, Fatal };

class Logger {
public:
    // The name is not copied; pass a string literal.
    explicit constexpr Logger(const char* name) : name(name) {}

    template <class... Args>
    void Trace(fmt::format_string<Args...> text, const Args&... args) const {
        Write(LogLevel::Trace, text, fmt::make_format_args(args...));
    }
    template <class... Args>
    void Debug(fmt::format_string<Args...> text, const Args&... args) const {
        Write(LogLevel::Debug, text, fmt::make_format_args(args...));
    }
    template <class... Args>
    void Info(fmt::format_string<Args...> text, const Args&... args) const {
        Write(LogLevel::Info, text, fmt::make_format_args(args...));
    }
    template <class... Args>
    void Warn(fmt::format_string<Args...> text, const Args&... args) const {
        Write(LogLevel::Warn, text, fmt::make_format_args(args...));
    }
    template <class... Args>
    void Error(fmt::format_string<Args...> text, const Args&... args) const {
        Write(LogLevel::Error, text, fmt::make_format_args(args...));
    }
    template <class... Args>
    void Fatal(fmt::format_string<Args...> text, const Args&... args) const {
        Write(LogLevel::Fatal, text, fmt::make_format_args(args...));
    }

private:
    void Write(LogLevel level, fmt::string_view text, fmt::format_args args) const;

    const char* name;
};

// A line as passed to listeners. They are called on the thread that logs, after the line is written to the console.
struct LogLine {
    LogLevel Level;
    std::string_view Name, Text;
    std::string_view Line;  // complete, as the console shows it
};
using LogListener = std::function<void(const LogLine&)>;

// Registers a log listener for the lifetime of this object.
class LogWatch {
public:
    explicit LogWatch(LogListener listener);
    ~LogWatch();
    LogWatch(const LogWatch&) = delete;
    LogWatch& operator=(const LogWatch&) = delete;
};

// Lines below this level are dropped. The default is Info.
void SetLogLevel(LogLevel least);

// "[{minutes:00}:{seconds:00.000}][{level}] {name}: {text}"
std::string FormatLogLine(float secondsSinceStart, LogLevel level, std::string_view name, std::string_view text);

// "map_completion.cpp:42"
std::string NameOf(std::source_location place);

// Runs a callback and catches its exceptions. A failure is logged as an error prefixed with `what`, and returns false.
template <class F>
bool Guarded(const Logger& logger, std::string_view what, F&& run) {
    try {
        run();
        return true;
    } catch (const std::exception& error) {
        logger.Error("{}: {}", what, error.what());
    } catch (...) {
        logger.Error("{}: failed without a reason", what);
    }
    return false;
}
