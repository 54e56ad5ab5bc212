// Hit areas of world objects. Shapes are in the object's local space and may change at any time.
#pragma once

#include <vector>

#include "engine/scene/object.h"

class SpriteView;

class Collider : public Component {
public:
    // If true, it cannot be hit while no camera sees its sprite. This is only evaluated in a hit test.
    bool OnlyWhileSeen = false;

    bool Contains(Vec2 world) const;
    bool Touches(Vec2 centre, float radius) const;
    Rect Bounds() const;  // in the world

    // The sprite that decides its depth in hit tests: that of its own object, or else of the first descendant with one.
    SpriteView* Sprite() const;

    void OnEnabled() override;
    void OnDisabled() override;
    void OnMoved() override { boundsStale = true; }

protected:
    void ShapeChanged() { boundsStale = true; }

private:
    friend class Stage;
    bool CanBeHit() const;
    virtual Rect OwnBounds() const = 0;
    virtual float DistanceTo(Vec2 own) const = 0;  // 0 inside

    int place = -1;  // in the stage's list
    bool boundsStale = true;
};

class CircleCollider final : public Collider {
public:
    explicit CircleCollider(float radius = 0.5f, Vec2 centre = {}) : radius(radius), centre(centre) {}
    float Radius() const { return radius; }
    void SetRadius(float value) {
        radius = value;
        ShapeChanged();
    }

private:
    Rect OwnBounds() const override { return Rect::Around(centre, {2 * radius, 2 * radius}); }
    float DistanceTo(Vec2 own) const override { return std::max(Distance(own, centre) - radius, 0.0f); }

    float radius;
    Vec2 centre;
};

class BoxCollider final : public Collider {
public:
    explicit BoxCollider(Vec2 size = {1, 1}, Vec2 centre = {}) : size(size), centre(centre) {}
    Vec2 Size() const { return size; }
    void SetSize(Vec2 value) {
        size = value;
        ShapeChanged();
    }

private:
    Rect OwnBounds() const override { return Rect::Around(centre, size); }
    float DistanceTo(Vec2 own) const override { return Distance(own, OwnBounds().Clamp(own)); }

    Vec2 size, centre;
};

class PolygonCollider final : public Collider {
public:
    explicit PolygonCollider(std::vector<Vec2> points = {}) : points(std::move(points)) {}
    const std::vector<Vec2>& Points() const { return points; }
    void SetPoints(std::vector<Vec2> value) {
        points = std::move(value);
        ShapeChanged();
    }

private:
    Rect OwnBounds() const override;
    float DistanceTo(Vec2 own) const override;

    std::vector<Vec2> points;
};
