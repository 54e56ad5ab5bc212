// A marker shows one placement with the game's own view, and is what the designer clicks and drags. It holds a copy of
// the placement and writes each change through to its area.
#pragma once

#include <string>

#include "base/tasks/signal.h"
#include "ecs/entity.h"
#include "engine/scene/object.h"
#include "game/model/levels/level_design.h"

class CollectableView;
class LevelEditorArea;
class MaskView;
class SpriteView;
struct ItemData;

// The three lists of a batch.
enum class PlacementKind { Item, Generic, Mask };

PlacementKind KindOf(const CollectableItemInfo& placement);
inline PlacementKind KindOf(const LevelMaskInfo&) { return PlacementKind::Mask; }

class BaseLevelEditorLDElement : public Component {
public:
    BaseLevelEditorLDElement(int id, LevelEditorArea& area) : Id(id), Area(area) {}

    const int Id;  // the undo history gives it back to a marker that it makes anew
    LevelEditorArea& Area;
    Signal<> OnMoved;

    virtual PlacementKind Kind() const = 0;
    virtual const std::string& PlacementId() const = 0;
    virtual const std::string& ParentPath() const = 0;  // as stored, also if no prop has it
    std::string VerboseId() const;

    Vec2 WorldPosition() const { return Owner().WorldPosition().XY(); }
    void SetPosition(Vec2 world);  // or the nearest place in its area, since players reach an area's items only there
    Object* Parent() const { return parent.Get(); }  // the prop that carries it, or null
    void SetParent(Object* prop);                    // the marker stays where it is

    virtual void RecordUndo() = 0;
    virtual void Duplicate() = 0;  // adds a copy beside it, as an undo step, and selects that
    virtual bool IsInteractable() const { return true; }
    void Select();  // also moves the camera to it
    virtual void ShowSelected(bool isSelected) = 0;

protected:
    // Hangs the marker below the prop with this path, or below its area if there is no such prop.
    void Attach(const std::string& path);
    virtual void OnSetPlace(Vec2 local, const std::string* newParent) = 0;

private:
    ObjectRef parent;
};

template <class PlacementInfo>
class Marker : public BaseLevelEditorLDElement {
public:
    using Info = PlacementInfo;
    using BaseLevelEditorLDElement::BaseLevelEditorLDElement;

    const Info& Placement() const { return placement; }
    void Setup(const Info& first);  // called once, by the area
    void Apply(const Info& next);   // stores and shows it; it records no undo point

    PlacementKind Kind() const override { return KindOf(placement); }
    const std::string& PlacementId() const override { return placement.Id; }
    const std::string& ParentPath() const override { return placement.Parent; }
    void RecordUndo() override;
    void Duplicate() override;

private:
    virtual void Show(bool isOtherPicture) = 0;
    void OnSetPlace(Vec2 local, const std::string* newParent) override;

    Info placement;
};

class LevelEditorItemSpawner final : public Marker<CollectableItemInfo> {
public:
    using Marker::Marker;

    const ItemData& Item() const { return *item; }
    CollectableView& Collectable() const { return *collectable; }
    bool IsGenericSpawner() const { return Kind() == PlacementKind::Generic; }
    void Pulse(float scale);       // of its circle, if that is on screen
    void PlaceSelectionPointer();  // above the item as it is drawn now

    void ShowSelected(bool isSelected) override;
    void OnDestroyed() override { DestroyCollectable(); }

private:
    void Show(bool isOtherPicture) override;
    void CreateCollectableItem();
    void DestroyCollectable();

    const ItemData* item = nullptr;
    GameEntity entity;
    CollectableView* collectable = nullptr;
    SpriteView* circle = nullptr;
};

class LevelEditorMask final : public Marker<LevelMaskInfo> {
public:
    using Marker::Marker;

    MaskView& View() const { return *view; }
    bool IsInteractable() const override;
    void ShowSelected(bool isSelected) override;

private:
    void Show(bool isOtherPicture) override;

    MaskView* view = nullptr;
};

// The class of marker that shows a placement of this type.
template <class Info>
using MarkerFor = std::conditional_t<std::is_same_v<Info, LevelMaskInfo>, LevelEditorMask, LevelEditorItemSpawner>;

// The item that a placement shows; null if the map has no such item.
const ItemData* ItemOf(const CollectableItemInfo& placement);
