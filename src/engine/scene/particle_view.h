// Plays a particle effect at its object's position, in world units.
#pragma once

#include <vector>

#include "engine/draw/sprites.h"
#include "engine/scene/object.h"
#include "engine/scene/particles.h"

// The component's settings in a template.
struct ParticleSettings : ParticleEffect {
    SortingLayer Layer = SortingLayer::AboveAll;
    int Order = 0;
};
template <class F>
void Fields(F& f, ParticleSettings& s) {
    Fields(f, static_cast<ParticleEffect&>(s));
    f("Layer", s.Layer);
    f("Order", s.Order);
}

class ParticleView : public Component {
public:
    static constexpr int FrameOrder = 100;  // runs after everything that may move its object

    explicit ParticleView(const ParticleEffect& effect, SortingLayer layer = SortingLayer::AboveAll, int order = 0);

    ::Particles Particles;
    void SetLayer(SortingLayer value, int newOrder);  // for the quads of the next frame

    void OnEnabled() override;
    void OnLate() override;
    void OnDisabled() override;

private:
    Sprite Where() const;

    SortingLayer layer;
    int order;
    SpriteId id = SpriteId::None;
    std::vector<Quad> quads;
};
