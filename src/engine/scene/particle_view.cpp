/*
 * Runs a particle simulation once per late frame and hands its quads to the stage's sprite list,
 * under an id that is held from OnEnabled to OnDisabled.
 */
#include "engine/scene/particle_view.h"

#include "base/core/clock.h"
#include "base/core/the.h"
#include "engine/scene/stage.h"

ParticleView::ParticleView(const ParticleEffect& effect, SortingLayer layer, int order)
    : Particles(effect), layer(layer), order(order) {}

void ParticleView::SetLayer(SortingLayer value, int newOrder) {
    layer = value;
    order = newOrder;
}

Sprite ParticleView::Where() const {
    return {.Layer = layer, .Order = order, .ObjectLayer = static_cast<std::uint8_t>(Owner().Layer())};
}

void ParticleView::OnEnabled() {
    id = The<Stage>().Sprites().Add(Where());
    if (Particles.Effect().PlaysAtOnce) Particles.Play();
}

void ParticleView::OnDisabled() {
    The<Stage>().Sprites().Remove(id);
    id = SpriteId::None;
}

void ParticleView::OnLate() {
    if (Particles.IsOver() && quads.empty()) return;
    const Affine& at = Owner().World();
    Particles.Step(The<Clock>().Delta(), at);
    const Rect seen = The<Stage>().Seen();
    const bool wasSeen = !quads.empty();
    quads.clear();
    Particles.AddTo(quads, at, &seen);
    // An empty list is still written once after the last quad vanishes, or the old quads would
    // stay on screen.
    if (wasSeen || !quads.empty()) The<Stage>().Sprites().SetQuads(id, Where(), quads);
}
