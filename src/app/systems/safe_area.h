// The screen's insets for a notch and rounded corners, measured at start-up. Templates respect them with safe=top;
// this record is for code that needs the numbers.
#pragma once

#include "base/math/math.h"
#include "ecs/row.h"

class Loading;

struct SafeAreaRecord {
    static constexpr ecs::Row Row{.Context = In::App, .Name = "SafeArea", .Unique = true, .Events = {{On::Added, 7}}};
    int Top = 0, Bottom = 0, Left = 0, Right = 0;  // in pixels
};

// The canvas size needed for the reference size to fit inside the safe area.
struct SafeAreaFactor {
    static constexpr ecs::Row Row{.Context = In::App, .Name = "SafeAreaFactor", .Unique = true};
    Vec2 BorderScreenSize;  // both sides together, in pixels
    Vec2 BorderCanvasSize;  // BorderScreenSize in canvas units
    Vec2 RequiredCanvasSize;

    static SafeAreaFactor For(const SafeAreaRecord& area, Vec2 screen, Vec2 reference);
    int CalculatePhysicalHeight(float pixels) const;  // converts pixels to canvas units
};

void UpdateSafeArea();                   // to the notch of the device and the size of the screen
void MeasureSafeArea(Loading& loading);  // the same, as a step of the start-up
