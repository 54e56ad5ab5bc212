// A ribbon behind a moving point that narrows and fades. It works in whatever space the caller steps and draws it in.
#pragma once

#include <vector>

#include "base/math/curve.h"
#include "base/math/math.h"
#include "engine/draw/quad.h"
#include "engine/draw/sorting.h"

struct TrailLook {
    float Seconds = 0.4f;  // the lifetime of each point
    float Width = 0.3f;    // at the head
    Gradient Colors;       // from the head to its end
    SortingLayer Layer = SortingLayer::Flying;
    int Order = 0;
};

class Trail {
public:
    explicit Trail(TrailLook look) : look(std::move(look)) {}

    bool Emits = true;  // if false, the trail shrinks until it is gone
    void Clear() { way.clear(); }
    bool IsOver() const { return !Emits && way.empty(); }
    const TrailLook& Look() const { return look; }

    void Step(float seconds, Vec2 at);
    void AddTo(std::vector<Quad>& quads) const;

private:
    struct Point {
        Vec2 Position;
        float Age = 0;
    };

    TrailLook look;
    std::vector<Point> way;  // the newest last
};
