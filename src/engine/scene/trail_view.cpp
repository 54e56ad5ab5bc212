/*
 * Feeds a trail with the world position of its object each frame and shows it as one sprite, which
 * exists while the component is enabled.
 */
#include "engine/scene/trail_view.h"

#include "base/core/clock.h"
#include "base/core/the.h"
#include "engine/scene/stage.h"

Sprite TrailView::Where() const {
    const TrailLook& look = Trail.Look();
    return {.Layer = look.Layer, .Order = look.Order, .ObjectLayer = static_cast<std::uint8_t>(Owner().Layer())};
}

void TrailView::OnEnabled() { id = The<Stage>().Sprites().Add(Where()); }

void TrailView::OnDisabled() {
    The<Stage>().Sprites().Remove(id);
    id = SpriteId::None;
    // Otherwise the ribbon would stretch from the old place when enabled again.
    Trail.Clear();
}

void TrailView::OnLate() {
    // Quads left from the last frame need one more pass, which empties the sprite.
    if (Trail.IsOver() && quads.empty()) return;
    Trail.Step(The<Clock>().Delta(), Owner().WorldPosition().XY());
    quads.clear();
    Trail.AddTo(quads);
    The<Stage>().Sprites().SetQuads(id, Where(), quads);
}
