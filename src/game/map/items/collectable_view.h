// The view of a hidden item or a pickup, which also handles taps on it. It shows the sprites of its own object and, if
// the entity has item data, the item's template. It follows those placement records that the entity has.
#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "engine/input/pointers.h"
#include "game/map/items/collectable_collider.h"
#include "ui/views/world_view.h"

class SpriteView;
struct ItemData;

// A derived view that overrides OnLinked must call this class's. OnUnlinked tells it of its end.
class CollectableView : public WorldView, public PointerListener {
public:
    void OnLinked() override;

    bool OnPointerDown(const PointerEvent& event) override;
    bool OnPointerUp(const PointerEvent& event) override;

    bool CanBeTapped() const;
    virtual void SetClicked();  // called for a tap, if CanBeTapped

    void SetVisible(bool isVisible) { Owner().SetActive(isVisible); }
    void SetInteractable(bool isInteractable);
    bool IsVisible() const;                         // whether a camera saw one of its sprites in the last frame
    bool Touches(Vec2 centre, float radius) const;  // whether its collider is on and overlaps this circle
    Rect GetRenderersBounds() const;                // of all its sprites, in the world

    void SetShine(Color color, float amount);  // blends its sprites towards the colour, by 0 to 1

    std::vector<SpriteView*> Sprites() const;
    Object& Shape() const { return made ? *made : Owner(); }  // the object that marks scale

protected:
    virtual void ShowFound();
    virtual void Place();  // applies parent, position, angle and scale

private:
    struct Part {
        SpriteView* Shown;
        int Order;   // as authored; the item's sorting order is added
        Color Tint;  // as authored
    };

    void Make();
    void Become(const ItemData& data, int index);
    void AddParts(const Object& top);
    void Paint();
    Color TintOf(const Part& part) const;
    void TapNearest();

    std::vector<Part> parts;
    Object* made = nullptr;  // from the item's template
    std::unique_ptr<CollectableCollider> touch;
    std::optional<Placement> authored;  // set at the first link
    Vec2 pressed;                       // in the world
};

// The tappable item at this position, or null. If several overlap, the nearest centre wins, so that large items do not
// steal taps.
CollectableView* CollectableAt(Vec2 world);
