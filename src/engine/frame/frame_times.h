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

    struct Step {
        std::string_view Name;
        double Microseconds;
    };

    void BeginFrame();
    void Enter(std::string_view step);  // not copied; pass a string literal
    void EndFrame();

    // The steps of the last complete frame, in the order in which they first ran.
    std::span<const Step> Steps() const { return last; }
    std::uint64_t Allocations() const { return allocations; }

    // Whether work that is spread over frames may go on in this one. Never under a script, whose run must not depend on
    // the speed of the machine.
    bool HasTimeToSpare() const;

private:
    void Close(std::chrono::steady_clock::time_point now);

    const bool isScripted;
    std::vector<Step> steps, last;
    std::size_t current = 0;
    std::chrono::steady_clock::time_point frameStart, since;
    std::uint64_t allocationsBefore = 0, allocations = 0;
};
