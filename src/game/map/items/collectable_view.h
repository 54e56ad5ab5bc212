// The view of a hidden item, which also handles taps on it. Its look comes from the item's template, and its placement
// from the entity's records.
#pragma once

#include <memory>
#include <vector>

#include "engine/input/pointers.h"
#include "game/map/items/collectable_collider.h"
#include "ui/views/world_view.h"

class SpriteView;

class CollectableView : public WorldView, public PointerListener {
public:
    void OnLinked() override;

    bool OnPointerDown(const PointerEvent& event) override;
    bool OnPointerUp(const PointerEvent& event) override;
    bool OnBeginDrag(const PointerEvent&) override { return isDragged = true; }
    void OnEndDrag(const PointerEvent&) override { isDragged = false; }

    bool CanBeTapped() const;
    void Tap();

    std::vector<SpriteView*> Sprites() const;
    Object& Shape() const { return *shape; }  // made from the item's template

private:
    struct Part {
        SpriteView* Shown;
        int Order;  // as authored; the item's sorting order is added
        float Alpha;
    };

    void Make();
    void Place();
    void Paint();
    void ShowFound();
    void TapNearest();

    std::vector<Part> parts;
    Object* shape = nullptr;
    std::unique_ptr<CollectableCollider> touch;
    Vec3 size{1, 1, 1};  // as authored
    Vec2 pressed;        // in the world
    bool isDragged = false;
};

// The tappable item at this position, or null. If several overlap, the nearest centre wins, so that large items do not
// steal taps.
CollectableView* CollectableAt(Vec2 world);
