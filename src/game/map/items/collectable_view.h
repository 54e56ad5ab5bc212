// A hidden thing as the player sees and taps it. What it looks like comes from its item's template; where it lies and
// how, from the records of its entity.
#pragma once

#include <memory>
#include <vector>

#include "engine/input/pointers.h"
#include "game/map/items/touch_area.h"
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
        int Order;  // as authored; the item's own is added
        float Alpha;
    };

    void Make();
    void Place();
    void Paint();
    void ShowFound();
    void TapNearest();

    std::vector<Part> parts;
    Object* shape = nullptr;
    std::unique_ptr<TouchArea> touch;
    Vec3 size{1, 1, 1};  // as authored
    Vec2 pressed;        // in the world
    bool isDragged = false;
};

// Where several can be tapped at once, the one whose middle is nearest: large ones steal no taps. Null where there is
// none.
CollectableView* CollectableAt(Vec2 world);
