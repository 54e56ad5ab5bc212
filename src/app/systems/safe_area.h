// What a notch and round corners leave of the screen. Templates keep clear of them by themselves (safe=top); the
// records are for who computes with them. Measured once, at the start.
#pragma once

#include "base/math/math.h"
#include "ecs/row.h"

class Loading;

struct SafeAreaRecord {
    static constexpr ecs::Row Row{.Context = In::App, .Name = "SafeArea", .Unique = true, .Events = {{On::Added, 7}}};
    int Top = 0, Bottom = 0, Left = 0, Right = 0;  // pixels that stay free
};

// How large a canvas must be, so that the size it is drawn for fits between them.
struct SafeAreaFactor {
    static constexpr ecs::Row Row{.Context = In::App, .Name = "SafeAreaFactor", .Unique = true};
    Vec2 BorderScreenSize;  // both sides together, in pixels
    Vec2 BorderCanvasSize;  // the same in units of that canvas
    Vec2 RequiredCanvasSize;

    static SafeAreaFactor For(const SafeAreaRecord& area, Vec2 screen, Vec2 reference);
    int CalculatePhysicalHeight(float pixels) const;  // in units of that canvas
};

void MeasureSafeArea(Loading& loading);
