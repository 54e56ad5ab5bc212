// A profiler for the steps of a frame. A step lasts until the next one begins:
//
//     times.Enter("tweens");
#pragma once

#include <chrono>
#include <cstdint>
#include <span>
#include <string_view>
#include <vector>

class FrameTimes {
public:
    explicit FrameTimes(bool isScripted = false) : isScripted(isScripted) {}

    // Reading the clock takes time too, so only one frame in this many is measured step by step.
    int StepsEvery = 16;

    struct Step {
        std::string_view Name;
        double Microseconds;
    };

    void BeginFrame();
    std::chrono::steady_clock::time_point FrameStart() const { return frameStart; }
    // The name is not copied, so pass a string literal.
    void Enter(std::string_view step) {
        if (measuresSteps) Measure(step);
    }
    void EndFrame();

    double Microseconds() const { return microseconds; }  // of the last complete frame
    // The steps of the frame that was last measured step by step, in the order in which they first ran.
    std::span<const Step> Steps() const { return last; }
    std::uint64_t Allocations() const { return allocations; }

    // Whether work that is spread over frames may go on in this one. Never under a script, whose run must not depend on
    // the speed of the machine.
    bool HasTimeToSpare() const;

private:
    void Measure(std::string_view step);
    void Close(std::chrono::steady_clock::time_point now);

    const bool isScripted;
    bool measuresSteps = false;
    int frames = 0;
    std::vector<Step> steps, last;
    std::size_t current = 0;
    double microseconds = 0;
    std::chrono::steady_clock::time_point frameStart, since;
    std::uint64_t allocationsBefore = 0, allocations = 0;
};
