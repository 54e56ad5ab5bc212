// What the last frame took, step by step. A step measures itself for as long as it lives:
//
//     FrameStep step{"tweens"};
#pragma once

#include <chrono>
#include <cstdint>
#include <span>
#include <vector>

class FrameTimes {
public:
    struct Step {
        const char* Name;
        double Microseconds;
    };

    void BeginFrame();
    void EndFrame();

    // Of the last complete frame, in the order in which they ran first.
    std::span<const Step> Steps() const { return last; }
    std::uint64_t Allocations() const { return allocations; }

private:
    friend class FrameStep;
    std::vector<Step> steps, last;
    std::uint64_t allocationsBefore = 0, allocations = 0;
};

class FrameStep {
public:
    explicit FrameStep(const char* name);
    ~FrameStep();
    FrameStep(const FrameStep&) = delete;
    FrameStep& operator=(const FrameStep&) = delete;

private:
    const char* name;
    std::chrono::steady_clock::time_point begin;
};
