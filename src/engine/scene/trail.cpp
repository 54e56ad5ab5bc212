/*
 * Remembers the recent places of a moving point and draws a ribbon through them. Step ages and
 * extends the way, and AddTo turns what is left of it into quads.
 */
#include "engine/scene/trail.h"

#include "base/core/the.h"
#include "engine/draw/picture.h"

void Trail::Step(float seconds, Vec2 at) {
    for (Point& point : way) point.Age += seconds;
    std::erase_if(way, [this](const Point& point) { return point.Age >= look.Seconds; });
    // A point at rest adds nothing, so the trail runs out as the old points expire.
    if (Emits && (way.empty() || way.back().Position != at)) way.push_back({at});
}

// The ribbon fades out towards its edges.
void Trail::AddTo(std::vector<Quad>& quads) const {
    struct Cut {
        Vec2 Left, Middle, Right;
        ::Tint Tint;
    };
    // With width 0.3, lifetime 0.4 and age 0.1, rest is 0.75: the edges lie 0.1125 from the middle
    // and the colour is taken at 0.25. If the neighbours coincide there is no direction, and the
    // cut shrinks to its middle instead of dividing by zero.
    const auto cutAt = [this](std::size_t i) {
        const Vec2 before = way[i > 0 ? i - 1 : 0].Position, after = way[std::min(i + 1, way.size() - 1)].Position;
        const Vec2 along = after - before;
        const float length = Length(along), rest = 1 - way[i].Age / look.Seconds;
        const Vec2 side = length == 0 ? Vec2{} : Vec2{-along.Y, along.X} * (look.Width * rest / 2 / length);
        return Cut{way[i].Position + side, way[i].Position, way[i].Position - side, look.Colors(1 - rest)};
    };
    const Picture& white = *The<Pictures>().White();
    const auto addHalf = [&](Vec2 Cut::* side, const Cut& from, const Cut& to) {
        AddPicture(quads, white, {{0, 0}, {1, 1}});
        Vertex* corners = quads.back().Corners;
        corners[0].Place = from.*side;
        corners[1].Place = to.*side;
        corners[2].Place = to.Middle;
        corners[3].Place = from.Middle;
        corners[0].Tint = corners[1].Tint = Color{1, 1, 1, 0};
        corners[2].Tint = to.Tint;
        corners[3].Tint = from.Tint;
    };
    // Fewer than two points draw nothing; five points give eight quads.
    for (std::size_t i = 1; i < way.size(); ++i) {
        const Cut from = cutAt(i - 1), to = cutAt(i);
        addHalf(&Cut::Left, from, to);
        addHalf(&Cut::Right, from, to);
    }
}
