// A trail behind its object.
#pragma once

#include <vector>

#include "engine/draw/sprites.h"
#include "engine/scene/object.h"
#include "engine/scene/trail.h"

class TrailView : public Component {
public:
    static constexpr int FrameOrder = 100;  // runs after everything that may move its object

    explicit TrailView(TrailLook look) : Trail(std::move(look)) {}

    ::Trail Trail;

    void OnEnabled() override;
    void OnLate() override;
    void OnDisabled() override;

private:
    Sprite Where() const;

    SpriteId id = SpriteId::None;
    std::vector<Quad> quads;
};
