/*
 * Times whole frames and, in one of every StepsEvery frames, their steps too. Between BeginFrame
 * and EndFrame, each Measure closes the running step and opens the next; a step that returns
 * within the frame adds to its earlier time. EndFrame copies the result, so readers keep a
 * complete set while another is measured.
 */
#include "engine/frame/frame_times.h"

#include <algorithm>

#include "engine/frame/allocations.h"

void FrameTimes::BeginFrame() {
    frameStart = std::chrono::steady_clock::now();
    allocationsBefore = AllocationCount();
    measuresSteps = frames++ % StepsEvery == 0;
    if (!measuresSteps) return;
    for (Step& step : steps) step.Microseconds = 0;
    // One past the end means that no step is open, so the first Close adds nothing and the search
    // starts at step 0.
    current = steps.size();
}

void FrameTimes::Measure(std::string_view step) {
    const auto now = std::chrono::steady_clock::now();
    Close(now);
    since = now;
    // The steps mostly come in the same order in every frame.
    current = current + 1 < steps.size() ? current + 1 : 0;
    if (current < steps.size() && steps[current].Name.data() == step.data()) return;
    current = static_cast<std::size_t>(std::ranges::find(steps, step, &Step::Name) - steps.begin());
    if (current == steps.size()) steps.push_back({step, 0});
}

void FrameTimes::EndFrame() {
    const auto now = std::chrono::steady_clock::now();
    allocations = AllocationCount() - allocationsBefore;
    microseconds = std::chrono::duration<double, std::micro>(now - frameStart).count();
    if (!measuresSteps) return;
    Close(now);
    last = steps;
}

void FrameTimes::Close(std::chrono::steady_clock::time_point now) {
    if (current == steps.size()) return;
    steps[current].Microseconds += std::chrono::duration<double, std::micro>(now - since).count();
}

bool FrameTimes::HasTimeToSpare() const {
    constexpr std::chrono::milliseconds Budget{10};  // leaves the rest of a frame for layout and drawing
    return !isScripted && std::chrono::steady_clock::now() - frameStart < Budget;
}
