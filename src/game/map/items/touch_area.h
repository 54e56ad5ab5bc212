// Grows and shrinks where an item can be tapped with the zoom, so that fingers hit it from afar and miss its neighbours
// from nearby.
#pragma once

#include <vector>

#include "base/math/math.h"

class Collider;
struct CollectablesConfig;

class TouchArea {
public:
    explicit TouchArea(Collider& collider);

    void FitTo(float zoom);
    Collider& Shape() const { return collider; }

private:
    Collider& collider;
    // As authored; of its class.
    float radius = 0;
    Vec2 size;
    std::vector<Vec2> points;
};

float TouchAreaFactor(float zoom, const CollectablesConfig& config);
