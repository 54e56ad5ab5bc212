/*
 * Converts between dates, Unix seconds and ticks, and moves the frame clock. Advance sets the
 * deltas, the running times and the UTC time together, and the getters only read them until the
 * next frame. After SetDeviceTime the UTC time grows by the frame's length instead of being read
 * from the system.
 */
#include "base/core/clock.h"

#include "base/core/error.h"

#include <algorithm>
#include <cmath>
#include <ctime>

double UnixSeconds(DateTime time) { return std::chrono::duration<double>(time.time_since_epoch()).count(); }

DateTime FromUnixSeconds(double seconds) {
    constexpr double First = -62'135'596'800, End = 253'402'300'800;
    // Written as a negation so that NaN, for which both comparisons are false, fails too.
    if (!(seconds >= First && seconds < End)) Fail<OutOfRange>("{} seconds since 1970 is no date", seconds);
    return DateTime(std::chrono::milliseconds(std::llround(seconds * 1000)));
}

// From the year 1 to 1970.
static constexpr std::int64_t TicksBefore1970 = 621'355'968'000'000'000;

std::int64_t Ticks(DateTime time) { return time.time_since_epoch().count() + TicksBefore1970; }

DateTime FromTicks(std::int64_t ticks) {
    constexpr std::int64_t LastTick = 3'155'378'975'999'999'999;  // of the year 9999
    // Clamping comes before the subtraction, which could overflow for very low ticks.
    return DateTime(TimeSpan(std::clamp<std::int64_t>(ticks, 0, LastTick) - TicksBefore1970));
}

void Clock::Advance(double realSeconds) {
    unscaledDelta = realSeconds;
    // The limit applies after scaling: a frame of 1 second at scale 0.5 adds 1/3, while the
    // unscaled time adds the full second.
    delta = std::min(realSeconds * scale, LargestDelta);
    unscaledTime += unscaledDelta;
    time += delta;
    ++frame;
    if (followsFrames) {
        // Rounded, so that 60 frames are not just short of a second.
        utc += std::chrono::round<TimeSpan>(std::chrono::duration<double>(realSeconds));
    } else {
        utc = std::chrono::time_point_cast<TimeSpan>(std::chrono::system_clock::now());
    }
}

DateTime Clock::LocalNow() const {
    if (utcOffset) return utc + *utcOffset;
    // to_time_t is avoided because it counts nanoseconds, which overflow in the year 2262.
    const std::time_t seconds = std::chrono::floor<std::chrono::seconds>(utc.time_since_epoch()).count();
    std::tm local = {};
    localtime_r(&seconds, &local);
    return utc + std::chrono::seconds(local.tm_gmtoff);
}

void Clock::SetDeviceTime(DateTime value) {
    utc = value;
    followsFrames = true;
}
