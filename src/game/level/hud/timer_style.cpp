/*
 * Finds the nearest steps above and below a share in two passes, so the steps may be listed in any
 * order.
 */
#include "game/level/hud/timer_style.h"

Color ProgressColor(const TimerStyleData& style, float share) {
    const TimerStyleStep *upper = nullptr, *lower = nullptr;
    for (const TimerStyleStep& state : style.TimerStates) {
        if (state.TimePercent >= share && (!upper || state.TimePercent <= upper->TimePercent)) upper = &state;
    }
    if (!upper) return {1, 0, 0, 1};
    for (const TimerStyleStep& state : style.TimerStates) {
        const bool isBelow = state.TimePercent < upper->TimePercent;
        if (isBelow && (!lower || state.TimePercent >= lower->TimePercent)) lower = &state;
    }
    // The share lies at or below the lowest step, which has nothing to blend with.
    if (!lower) return upper->Color;
    // Between steps at 0.25 and 0.5, a share of 0.375 mixes both colours evenly.
    return Lerp(lower->Color, upper->Color, InverseLerp(lower->TimePercent, upper->TimePercent, share));
}
