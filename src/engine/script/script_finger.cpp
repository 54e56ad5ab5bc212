/*
 * Each tap presses at once, then a task in the `tap` scope moves finger 0 along a straight line
 * over the next turns, releases it, and clears isTapping one turn later.
 */
#include "engine/script/script_finger.h"

#include "base/core/the.h"
#include "engine/input/input.h"

void ScriptFinger::Tap(Vec2 screen) {
    tap.Reopen();
    isTapping = true;
    The<Input>().Press(0, screen);
    SlipAndRelease(tap, screen).Forget();
}

Task<> ScriptFinger::SlipAndRelease(Scope&, Vec2 from) {
    constexpr int Shortest = 2, Longest = 9;  // in frames
    Input& input = The<Input>();
    // value_or evaluates its argument even when Slip is set, so the later draws stay the same.
    const float distance = Slip.value_or(random.Float(0, 0.9f) * input.SlipDistance());
    const Vec2 slip = distance * Heading(random.Float(0, 360));
    const int frames = random.Int(Shortest, Longest + 1);
    for (int frame = 1; frame <= frames; ++frame) {
        co_await Turn();
        input.Move(0, from + slip * (static_cast<float>(frame) / static_cast<float>(frames)));
    }
    input.Release(0, from + slip);
    co_await Turn();
    isTapping = false;
}
