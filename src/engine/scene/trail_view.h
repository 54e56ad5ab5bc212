// The way an object has just come, as a ribbon that gets thinner and fades.
#pragma once

#include <vector>

#include "base/curve.h"
#include "engine/draw/sprites.h"
#include "engine/scene/object.h"

struct TrailLook {
    float Seconds = 0.4f;  // until it has caught up
    float Width = 0.3f;    // at the object
    Gradient Colors;       // from the object to its end
    SortingLayer Layer = SortingLayer::Flying;
    int Order = 0;
};

class TrailView : public Component {
public:
    static constexpr int FrameOrder = 100;  // after all that may still move its object

    explicit TrailView(TrailLook look) : look(std::move(look)) {}

    bool Emits = true;  // off: it shortens until it is gone
    void Clear() { way.clear(); }

    void OnEnabled() override;
    void OnLate() override;
    void OnDisabled() override;

private:
    struct Point {
        Vec2 At;
        float Age = 0;
    };
    void AddQuads();

    TrailLook look;
    SpriteId id = SpriteId::None;
    std::vector<Point> way;  // the newest last
    std::vector<Quad> quads;
};
