// Fixtures for the tween tests.
#pragma once

#include "base/core/clock.h"
#include "base/core/the.h"
#include "base/math/math.h"
#include "base/tasks/task.h"
#include "engine/tween/tween.h"

#include <string>

// Has one member for each property below. Its Life lets a tween take the thing alone as its
// target.
struct Thing {
    float Alpha = 0, Angle = 0;
    Vec2 Place;
    Color Tint;
    Scope Life{"thing"};
};

struct Alpha {
    using Value = float;
    static float Get(const Thing& thing) { return thing.Alpha; }
    static void Set(Thing& thing, float value) { thing.Alpha = value; }
};
struct Angle {
    using Value = float;
    // Makes tweens take the shorter way round: from 350 to 10 they aim for 370.
    static constexpr bool IsAngle = true;
    static float Get(const Thing& thing) { return thing.Angle; }
    static void Set(Thing& thing, float value) { thing.Angle = value; }
};
struct Place {
    using Value = Vec2;
    static Vec2 Get(const Thing& thing) { return thing.Place; }
    static void Set(Thing& thing, Vec2 value) { thing.Place = value; }
};

struct Tint {
    using Value = Color;
    static Color Get(const Thing& thing) { return thing.Tint; }
    static void Set(Thing& thing, Color value) { thing.Tint = value; }
};

struct TweenWorld {
    // Declared first because the services below are constructed from it.
    Clock Time;
    Provided<Tasks> Waiting{Time};
    Provided<Tweens> Moving{Time};
    Scope Map{"map"};
    std::string Told;

    // The clock advances once, so both phases see the same time. Tasks run in between, after the
    // normal tweens have moved and before the late ones.
    void Frame(double seconds) {
        Time.Advance(seconds);
        Moving.Step(Tweens::Phase::Normal);
        Waiting.RunTurn();
        Moving.Step(Tweens::Phase::Late);
    }

    std::function<void()> Tells(std::string what) {
        // Captures this, so the world must stay in place while a tween can still call back.
        return [this, what = std::move(what)] { Told += what; };
    }
    // Logs the start, step, done and kill callbacks to Told as <, -, > and x, each prefixed with the name.
    Tween Listen(Tween tween, const std::string& name = "") {
        // Replaces earlier callbacks for these events, because a tween keeps one of each.
        return tween.OnStart(Tells(name + "<"))
            .OnStep(Tells(name + "-"))
            .OnDone(Tells(name + ">"))
            .OnKill(Tells(name + "x"));
    }
};
