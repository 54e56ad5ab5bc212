// Time as the frame sees it: read once when a frame begins, so everyone in the frame gets the same values.
#pragma once

#include <chrono>
#include <cstdint>

// 100 nanoseconds, the unit in which times are saved.
using TimeSpan = std::chrono::duration<std::int64_t, std::ratio<1, 10'000'000>>;
using DateTime = std::chrono::time_point<std::chrono::system_clock, TimeSpan>;  // UTC

// Seconds since 1970, the form in which times are saved and sent; back to whole milliseconds.
double UnixSeconds(DateTime time);
DateTime FromUnixSeconds(double seconds);  // fails outside the years 1 to 9999

// In units of a TimeSpan since the year 1, the form of a few saved times. Ticks beyond the year 9999 count as its end,
// those below 0 as 0.
std::int64_t Ticks(DateTime time);
DateTime FromTicks(std::int64_t ticks);

class Clock {
public:
    // Scaled time never steps farther than this, however long the frame took.
    static constexpr double LargestDelta = 1.0 / 3;

    // A frame begins, so many real seconds after the last one.
    void Advance(double realSeconds);

    float Delta() const { return static_cast<float>(delta); }
    float UnscaledDelta() const { return static_cast<float>(unscaledDelta); }  // holds the time away after a pause
    double Time() const { return time; }
    double UnscaledTime() const { return unscaledTime; }
    std::int64_t Frame() const { return frame; }

    float Scale() const { return scale; }
    void SetScale(float value) { scale = value; }  // 0 stops all that runs in scaled time

    int TargetFrameRate = 60;  // frames a second; the display may show fewer

    DateTime UtcNow() const { return utc; }
    DateTime LocalNow() const;

    // From now on the device clock stands at this time and runs on with the frames. Tests and scripts use it.
    void SetDeviceTime(DateTime value);

private:
    double time = 0, unscaledTime = 0, delta = 0, unscaledDelta = 0;
    float scale = 1;
    std::int64_t frame = 0;
    DateTime utc = std::chrono::time_point_cast<TimeSpan>(std::chrono::system_clock::now());
    bool followsFrames = false;
};
