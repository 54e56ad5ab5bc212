// The frame clock. It is sampled once at the start of a frame, so all code in that frame sees the same time.
#pragma once

#include <chrono>
#include <cstdint>
#include <optional>

// 100 nanoseconds, the unit in which times are saved.
using TimeSpan = std::chrono::duration<std::int64_t, std::ratio<1, 10'000'000>>;
using DateTime = std::chrono::time_point<std::chrono::system_clock, TimeSpan>;  // UTC

// Seconds since 1970, the format in which times are saved and sent. Converting back keeps whole milliseconds.
double UnixSeconds(DateTime time);
DateTime FromUnixSeconds(double seconds);  // fails outside the years 1 to 9999

// TimeSpan ticks since the year 1, the format of a few saved times. FromTicks clamps to the years 1 to 9999.
std::int64_t Ticks(DateTime time);
DateTime FromTicks(std::int64_t ticks);

class Clock {
public:
    // The upper limit of Delta in seconds, however long the frame took.
    static constexpr double LargestDelta = 1.0 / 3;

    // Starts a frame, given the real seconds since the previous one.
    void Advance(double realSeconds);

    float Delta() const { return static_cast<float>(delta); }
    // after a pause, includes the time paused
    float UnscaledDelta() const { return static_cast<float>(unscaledDelta); }
    double Time() const { return time; }
    double UnscaledTime() const { return unscaledTime; }
    std::int64_t Frame() const { return frame; }

    void SetScale(float value) { scale = value; }  // 0 freezes scaled time

    int TargetFrameRate = 60;  // frames a second; the display may show fewer

    DateTime UtcNow() const { return utc; }
    DateTime LocalNow() const;

    // Detaches UtcNow from the system clock: it starts at this value and advances with the frames. For tests and
    // scripts.
    void SetDeviceTime(DateTime value);
    void SetUtcOffset(TimeSpan offset) { utcOffset = offset; }  // replaces the system's time zone in LocalNow

private:
    double time = 0, unscaledTime = 0, delta = 0, unscaledDelta = 0;
    float scale = 1;
    std::int64_t frame = 0;
    DateTime utc = std::chrono::time_point_cast<TimeSpan>(std::chrono::system_clock::now());
    std::optional<TimeSpan> utcOffset;
    bool followsFrames = false;
};
