// Scales an item's collider with the zoom, so that it is easy to hit when zoomed out and precise when zoomed in.
#pragma once

#include <vector>

#include "base/math/math.h"

class Collider;
struct CollectablesConfig;

class CollectableCollider {
public:
    explicit CollectableCollider(Collider& collider);

    void FitTo(float zoom);
    Collider& Shape() const { return collider; }

private:
    Collider& collider;
    // The authored shape. Only the fields for the collider's kind are used.
    float radius = 0;
    Vec2 size;
    std::vector<Vec2> points;
};

float TouchAreaFactor(float zoom, const CollectablesConfig& config);
