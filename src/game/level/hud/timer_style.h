// One colour step of the level timer's bar. content/config/TimerStyle.json lists the steps.
#pragma once

#include <vector>

#include "base/math/math.h"

struct TimerStyleStep {
    float TimePercent = 0;  // a fraction of the total time, 0 to 1
    ::Color Color;
};
struct TimerStyleData {
    std::vector<TimerStyleStep> TimerStates;
};

// Interpolates the colour between two steps. Returns red if `share` is above the highest step.
Color ProgressColor(const TimerStyleData& style, float share);

template <class F>
void Fields(F& f, TimerStyleStep& s) {
    f("TimePercent", s.TimePercent);
    f("Color", s.Color);
}
template <class F>
void Fields(F& f, TimerStyleData& s) {
    f("TimerStates", s.TimerStates);
}
