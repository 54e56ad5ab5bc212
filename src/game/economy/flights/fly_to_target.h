// Flies a widget of the caller's own into another widget, along a curve and with a change of scale. Ending the scope
// stops the flight.
#pragma once

#include <functional>
#include <string_view>

#include "engine/canvas/widget.h"
#include "engine/tween/tween.h"

class Object;

struct FlightPath {
    float Delay = 0;  // in real time
    float MoveDuration = 0;
    ease::Function MoveEase = ease::InQuad;
    Vec2 FinalScale{1, 1};

    // The curve's control point lies at this fraction of the straight line, moved by the multiplier times the distance:
    // its x goes to the right of the direction of travel, and its y along it.
    float BezierPercOnLine = 0.5f;
    Vec2 BezierMultiplier;

    std::function<void()> OnStart, OnComplete;
};

Vec2 ControlPoint(Vec2 start, Vec2 end, const FlightPath& path);

void FlyTransformToTarget(Scope& scope, Widget flying, Widget target, FlightPath path);
// Without a widget of that id it logs an error, and neither action runs.
void FlyTransformToUiElementId(Scope& scope, Widget flying, std::string_view uiElementId, FlightPath path);
// The same for a thing on the map without a parent. It keeps its course and size on the screen while the camera moves,
// and FinalScale multiplies the size that it has at the start.
void FlyTransformToUiElementId(Scope& scope, Object& flying, std::string_view uiElementId, FlightPath path);
