/*
 * Registers hit areas with the stage while they are on and measures how far a point lies from a
 * shape. Touches carries the point into local space, asks the shape's DistanceTo and scales the
 * answer back to the world.
 */
#include "engine/scene/collider.h"

#include <cmath>

#include "base/core/the.h"
#include "engine/scene/sprite_view.h"
#include "engine/scene/stage.h"

void Collider::OnEnabled() {
    Stage& stage = The<Stage>();
    place = static_cast<int>(stage.colliders.size());
    stage.colliders.push_back(this);
    stage.bounds.emplace_back();
    boundsStale = true;
}

void Collider::OnDisabled() {
    Stage& stage = The<Stage>();
    // The last entry fills the gap in both lists, which must stay in step. If this is itself the
    // last entry, the line that updates its place writes to this collider, so place is cleared
    // only at the end.
    stage.colliders[place] = stage.colliders.back();
    stage.bounds[place] = stage.bounds.back();
    stage.colliders[place]->place = place;
    stage.colliders.pop_back();
    stage.bounds.pop_back();
    place = -1;
}

bool Collider::CanBeHit() const {
    if (!OnlyWhileSeen) return true;
    const SpriteView* sprite = Sprite();
    return sprite && sprite->IsVisible();
}

bool Collider::Contains(Vec2 world) const { return Touches(world, 0); }

bool Collider::Touches(Vec2 centre, float radius) const {
    const Affine& at = Owner().World();
    const float area = std::abs(at.Area());
    // An area of zero has no inverse. Otherwise its root is the scale: at scale 2 the area is 4,
    // so a local distance of 1 is 2 in the world.
    if (area == 0) return false;
    return DistanceTo(at.Inverse() * centre) * std::sqrt(area) <= radius;
}

Rect Collider::Bounds() const { return Owner().World().Around(OwnBounds()); }

SpriteView* Collider::Sprite() const { return Owner().Down<SpriteView>(); }

Rect PolygonCollider::OwnBounds() const {
    if (points.empty()) return {};
    Rect bounds{points[0], points[0]};
    for (const Vec2 point : points) bounds = bounds.Joined(point);
    return bounds;
}

float PolygonCollider::DistanceTo(Vec2 own) const {
    if (points.empty()) return HUGE_VALF;
    bool inside = false;
    float nearest = HUGE_VALF;
    Vec2 a = points.back();
    for (const Vec2 b : points) {
        // Each edge that passes to the right of the point at its height flips inside. A level edge
        // fails the first test, so the division is never by zero.
        if ((a.Y > own.Y) != (b.Y > own.Y) && own.X < (b.X - a.X) * (own.Y - a.Y) / (b.Y - a.Y) + a.X) {
            inside = !inside;
        }
        nearest = std::min(nearest, Distance(own, Lerp(a, b, std::clamp(Along(a, b, own), 0.0f, 1.0f))));
        a = b;
    }
    return inside ? 0 : nearest;
}
