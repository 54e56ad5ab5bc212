/*
 * Advances the frame counter, scaled and unscaled time and the UTC time together, once for each
 * call of Advance.
 */
#include "base/clock.h"

#include <algorithm>
#include <ctime>

void Clock::Advance(double realSeconds) {
    unscaledDelta = realSeconds;
    // The limit applies after scaling and only to scaled time; unscaled time takes the full step.
    delta = std::min(realSeconds * scale, LargestDelta);
    unscaledTime += unscaledDelta;
    time += delta;
    ++frame;
    // Once SetDeviceTime has set a time, it runs on with the frames and ignores the system clock.
    if (followsFrames) {
        utc += std::chrono::duration_cast<TimeSpan>(std::chrono::duration<double>(realSeconds));
    } else {
        utc = std::chrono::time_point_cast<TimeSpan>(std::chrono::system_clock::now());
    }
}

DateTime Clock::LocalNow() const {
    const std::time_t seconds = std::chrono::system_clock::to_time_t(utc);
    std::tm local = {};
    localtime_r(&seconds, &local);
    // tm_gmtoff is the offset from UTC in seconds, such as 3600 for one hour ahead.
    return utc + std::chrono::seconds(local.tm_gmtoff);
}

void Clock::SetDeviceTime(DateTime value) {
    utc = value;
    followsFrames = true;
}
