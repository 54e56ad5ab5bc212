#include "engine/scene/trail_view.h"

#include "base/clock.h"
#include "base/the.h"
#include "engine/draw/picture.h"
#include "engine/scene/stage.h"

void TrailView::OnEnabled() {
    const auto objectLayer = static_cast<std::uint8_t>(Owner().Layer());
    id = The<Stage>().Sprites().Add({.Layer = look.Layer, .Order = look.Order, .ObjectLayer = objectLayer});
}

void TrailView::OnDisabled() {
    The<Stage>().Sprites().Remove(id);
    id = SpriteId::None;
    Clear();
}

void TrailView::OnLate() {
    if (!Emits && way.empty() && quads.empty()) return;
    for (Point& point : way) point.Age += The<Clock>().Delta();
    std::erase_if(way, [this](const Point& point) { return point.Age >= look.Seconds; });
    const Vec2 at = Owner().WorldPosition().XY();
    if (Emits && (way.empty() || way.back().At != at)) way.push_back({at});

    quads.clear();
    AddQuads();
    The<Stage>().Sprites().SetQuads(id, quads);
}

void TrailView::AddQuads() {
    struct Edge {
        Vec2 Left, Right;
        ::Tint Tint;
    };
    const auto edgeAt = [this](std::size_t i) {
        const Vec2 before = way[i > 0 ? i - 1 : 0].At, after = way[std::min(i + 1, way.size() - 1)].At;
        const Vec2 along = after - before;
        const float length = Length(along), rest = 1 - way[i].Age / look.Seconds;
        const Vec2 side = length == 0 ? Vec2{} : Vec2{-along.Y, along.X} * (look.Width * rest / 2 / length);
        return Edge{way[i].At + side, way[i].At - side, look.Colors(1 - rest)};
    };
    const Picture& white = *The<Pictures>().White();
    for (std::size_t i = 1; i < way.size(); ++i) {
        const Edge from = edgeAt(i - 1), to = edgeAt(i);
        AddPicture(quads, white, {{0, 0}, {1, 1}});
        Vertex* corners = quads.back().Corners;
        corners[0].Place = from.Right, corners[1].Place = to.Right, corners[2].Place = to.Left;
        corners[3].Place = from.Left;
        corners[0].Tint = corners[3].Tint = from.Tint;
        corners[1].Tint = corners[2].Tint = to.Tint;
    }
}
