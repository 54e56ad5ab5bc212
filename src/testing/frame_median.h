// For benchmarks: the median time of frames, since other programs take their share of some.
#pragma once

#include <algorithm>
#include <chrono>
#include <vector>

#include "base/core/the.h"
#include "engine/frame/frame_times.h"

class FrameMedian {
public:
    // The game's last frame. Pause the sounds first, because a phone mixes them on the side.
    void AddGameFrame() { times.push_back(The<FrameTimes>().Microseconds()); }

    // A bare loop that does the same work.
    template <class F>
    void Measure(F frame) {
        const auto begin = std::chrono::steady_clock::now();
        frame();
        const std::chrono::duration<double, std::micro> passed = std::chrono::steady_clock::now() - begin;
        times.push_back(passed.count());
    }

    double Microseconds() {
        const auto middle = times.begin() + std::ssize(times) / 2;
        std::ranges::nth_element(times, middle);
        return *middle;
    }

private:
    std::vector<double> times;
};
