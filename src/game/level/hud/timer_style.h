// How the clock of a map shows that time runs short: content/config/TimerStyle.json has the steps.
#pragma once

#include <vector>

#include "base/math/math.h"

struct TimerStyleStep {
    float TimePercent = 0;  // a share of all the time, 0 to 1
    ::Color Color;
};
struct TimerStyleData {
    std::vector<TimerStyleStep> TimerStates;
};

// Between two steps one colour turns into the other; red where more time is left than any step knows.
Color ProgressColor(const TimerStyleData& style, float share);

template <class F>
void Fields(F& f, TimerStyleStep& s) {
    f("TimePercent", s.TimePercent), f("Color", s.Color);
}
template <class F>
void Fields(F& f, TimerStyleData& s) {
    f("TimerStates", s.TimerStates);
}
