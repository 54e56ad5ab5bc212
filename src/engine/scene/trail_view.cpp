#include "engine/scene/trail_view.h"

#include "base/core/clock.h"
#include "base/core/the.h"
#include "engine/scene/stage.h"

void TrailView::OnEnabled() {
    const auto objectLayer = static_cast<std::uint8_t>(Owner().Layer());
    const TrailLook& look = Trail.Look();
    id = The<Stage>().Sprites().Add({.Layer = look.Layer, .Order = look.Order, .ObjectLayer = objectLayer});
}

void TrailView::OnDisabled() {
    The<Stage>().Sprites().Remove(id);
    id = SpriteId::None;
    Trail.Clear();
}

void TrailView::OnLate() {
    if (Trail.IsOver() && quads.empty()) return;
    Trail.Step(The<Clock>().Delta(), Owner().WorldPosition().XY());
    quads.clear();
    Trail.AddTo(quads);
    The<Stage>().Sprites().SetQuads(id, quads);
}
