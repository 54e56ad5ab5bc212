#include "engine/frame/frame_times.h"

#include <algorithm>

#include "base/the.h"
#include "engine/frame/allocations.h"

void FrameTimes::BeginFrame() {
    for (Step& step : steps) step.Microseconds = 0;
    allocationsBefore = AllocationCount();
}

void FrameTimes::EndFrame() {
    allocations = AllocationCount() - allocationsBefore;
    last = steps;
}

FrameStep::FrameStep(const char* name) : name(name), begin(std::chrono::steady_clock::now()) {}

FrameStep::~FrameStep() {
    FrameTimes* times = Maybe<FrameTimes>();
    if (!times) return;
    const double took = std::chrono::duration<double, std::micro>(std::chrono::steady_clock::now() - begin).count();
    const auto step = std::ranges::find(times->steps, name, &FrameTimes::Step::Name);
    if (step == times->steps.end()) {
        times->steps.push_back({name, took});
    } else {
        step->Microseconds += took;
    }
}
