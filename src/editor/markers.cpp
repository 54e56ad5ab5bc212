/*
 * Implements the markers, which draw placements and pass the designer's changes on to the area.
 * Moves and changes of parent go through OnSetPlace to Apply, which stores the new placement,
 * hangs the marker where it belongs and calls the virtual Show. Show builds a new view only if the
 * picture differs, and otherwise updates the one it has. Setup must therefore come first, because
 * it asks for that first view. Positions in a placement are local to the carrying prop or area,
 * while SetPosition takes world coordinates.
 */
#include "editor/markers.h"

#include "app/config/config.h"
#include "editor/editor_config.h"
#include "editor/level_editor.h"
#include "editor/props.h"
#include "engine/scene/collider.h"
#include "engine/scene/sprite_view.h"
#include "engine/scene/templates.h"
#include "game/map/areas/mask_view.h"
#include "game/map/areas/scenery_objects.h"
#include "game/map/items/collectable_view.h"
#include "game/map/map_service.h"
#include "game/map/placement/map_objects.h"
#include "game/map/placement_records.h"
#include "game/model/items/item_data.h"
#include "game/model/items/mask_data.h"

namespace {

// Both colours are translucent, so what lies under a mask stays visible.
constexpr Color MaskDefaultColor{0, 1, 1, 0.3f}, MaskSelectedColor{1, 0.8f, 0.1f, 0.45f};

// Items and masks store their positions in different types; this pair lets the shared template
// code treat them alike.
Vec2 PlaceOf(const CollectableItemInfo& placement) { return placement.Position.XY(); }
Vec2 PlaceOf(const LevelMaskInfo& placement) { return placement.Position; }

// Decides whether Apply may keep the view. A field that calls for another view belongs in this
// comparison, or a change to it would leave the old view in place.
bool LookAlike(const CollectableItemInfo& a, const CollectableItemInfo& b) {
    return a.Id == b.Id && a.Picture == b.Picture;
}
bool LookAlike(const LevelMaskInfo& a, const LevelMaskInfo& b) { return a.Id == b.Id; }

}  // namespace

PlacementKind KindOf(const CollectableItemInfo& placement) {
    return placement.Id == GenericItemId ? PlacementKind::Generic : PlacementKind::Item;
}

// The generic item comes from the editor's config; only other ids are looked up.
const ItemData* ItemOf(const CollectableItemInfo& placement) {
    if (KindOf(placement) == PlacementKind::Generic) return Config<LevelEditorConfig>().GenericItemData.Get();
    return FindItemDataById(placement.Id);
}

// --- all markers

std::string BaseLevelEditorLDElement::VerboseId() const {
    return (Kind() == PlacementKind::Mask ? "Mask " : "Item ") + PlacementId();
}

// Clamps in world space first and then converts to the parent's space, where placements are kept.
// A move of less than 0.00001 units (1e-10 squared) is ignored, so holding a marker still stores
// nothing.
void BaseLevelEditorLDElement::SetPosition(Vec2 world) {
    const Vec2 local = Owner().Parent()->World().Inverse() * Area.Bounds().Clamp(world);
    if (LengthSquared(local - Owner().LocalPosition().XY()) >= 1e-10f) OnSetPlace(local, nullptr);
}

void BaseLevelEditorLDElement::SetParent(Object* prop) {
    const Object& carrier = prop ? CarrierOf(*prop) : Area.Root();
    const std::string path = prop ? PathOfProp(*prop) : "";
    // The world position is recalculated for the new carrier, which keeps the marker in place on
    // screen. An empty path means the area itself, while a null pointer, as in SetPosition, leaves
    // the parent alone.
    OnSetPlace(carrier.World().Inverse() * WorldPosition(), &path);
}

// If the prop is missing, the marker hangs below the area, but the stored path stays as it was. A
// disabled prop is logged and still used.
void BaseLevelEditorLDElement::Attach(const std::string& path) {
    Object* prop = path.empty() ? nullptr : FindProp(Editor(), path);
    if (!prop && !path.empty()) {
        EditorLog.Error(
            "{} -> Cannot find parent: /LevelEditor{}. Are you sure the corresponding area is already loaded?",
            VerboseId(), path);
    }
    if (prop && !prop->IsOn()) EditorLog.Error("{} is attached to a DISABLED parent! {}", VerboseId(), path);
    parent = prop;
    // Keeps the local position, because the callers set the placement's own local position right
    // after this.
    Owner().SetParent(prop ? &CarrierOf(*prop) : &Area.Root(), Keep::Local);
}

void BaseLevelEditorLDElement::Select() {
    LevelEditor& editor = Editor();
    editor.Display.MoveCamera(WorldPosition(), 0.5);
    editor.SetSelectedLDElement(*this);
}

template <class Info>
void Marker<Info>::Setup(const Info& first) {
    placement = first;
    Attach(placement.Parent);
    Owner().SetLocalPosition(PlaceOf(placement));
    // There is no view yet, so the first call has to build one.
    Show(true);
}

template <class Info>
void Marker<Info>::Apply(const Info& next) {
    // The old placement is kept aside, since the steps below compare against it to skip work that
    // is not needed.
    const Info before = std::exchange(placement, next);
    Area.Store(*this, placement);
    if (before.Parent != placement.Parent) Attach(placement.Parent);
    Owner().SetLocalPosition(PlaceOf(placement));
    Show(!LookAlike(before, placement));
    // Turning or scaling an item raises nothing; only a different stored position counts as a
    // move.
    if (before.Position != placement.Position) OnMoved.Raise();
}

template <class Info>
void Marker<Info>::OnSetPlace(Vec2 local, const std::string* newParent) {
    Info next = placement;
    next.Position = decltype(next.Position)(local);
    if (newParent) next.Parent = *newParent;
    Apply(next);
}

template <class Info>
void Marker<Info>::RecordUndo() {
    // The cast holds as long as MarkerFor names the one class that derives from Marker<Info>.
    Editor().History.Record<Info>({static_cast<MarkerFor<Info>*>(this)});
}

// Adds the copy at the same place under a new id and then moves it one unit to the right, or to
// the left if the right is outside the area. With a right edge at 4.5, a marker at x = 4 gets its
// copy at 3. If CanDuplicate refuses, nothing changes.
template <class Info>
void Marker<Info>::Duplicate() {
    constexpr Vec2 ToCopy{1, 0};  // not up or down, where another order among the props would fit
    LevelEditor& editor = Editor();
    if (!editor.CanDuplicate(*this)) return;
    MarkerFor<Info>& copy = *Area.Add(editor.NextMarkerId(), placement);
    const bool isRoomOnTheRight = Area.Bounds().Contains(WorldPosition() + ToCopy);
    copy.SetPosition(WorldPosition() + (isRoomOnTheRight ? 1.0f : -1.0f) * ToCopy);
    editor.History.RegisterCreated<Info>(copy);
    editor.OnBatchChanged.Raise();
    editor.SetSelectedLDElement(copy);
}

// The template's methods are defined in this file, so other files can link to them only for the
// types named here. A new type of placement needs its own line.
template class Marker<CollectableItemInfo>;
template class Marker<LevelMaskInfo>;

// --- items

void LevelEditorItemSpawner::Show(bool isOtherPicture) {
    const CollectableItemInfo& shown = Placement();
    if (isOtherPicture) {
        CreateCollectableItem();
    } else {
        entity.Replace(SortingLayerRecord{shown.SortingLayer});
        entity.Replace(SortingOrder{shown.SortingOrder});
        entity.Replace(Flipped{shown.Flipped});
        entity.Replace(Angle{shown.Angle});
        entity.Replace(ScaleMultiplier{shown.Scale});
        entity.Replace(Alpha{shown.Alpha});
        entity.Replace(SpriteMaskInteraction{shown.Mask});
    }
    // The circle fits an ordinary item, and grows with a large one.
    constexpr float Radius = 0.45f;
    // Scale 2 gives a radius of 0.9, while scale 0.5 keeps 0.45, so a small item stays easy to
    // hit.
    const float radius = Radius * std::max(shown.Scale, 1.0f);
    Owner().Get<CircleCollider>()->SetRadius(radius);
    circle->Owner().SetLocalScale(2 * radius);
}

// Puts the pointer above the drawn item with a gap of a third of its half height, at most 0.25. A
// half height of 0.6 gives a gap of about 0.2, and one of 1 gives 0.25. The result is converted to
// local space because the marker may hang below a turned or scaled prop.
void LevelEditorItemSpawner::PlaceSelectionPointer() {
    const float half = collectable->GetRenderersBounds().Height() / 2;
    const Vec2 above = WorldPosition() + Vec2{0, half + std::min(0.33f * half, 0.25f)};
    const Vec2 local = Owner().World().Inverse() * above;
    Object& pointer = *Owner().Find("SelectionPointer");
    if (Distance(pointer.LocalPosition().XY(), local) > 0.001f) pointer.SetLocalPosition(local);
}

void LevelEditorItemSpawner::CreateCollectableItem() {
    // DestroyCollectable only marks the entity, so the old view is hidden here to keep it from
    // showing together with the new one.
    if (collectable) collectable->SetVisible(false);
    DestroyCollectable();
    item = ItemOf(Placement());
    circle = Owner().Find("Circle")->Get<SpriteView>();
    circle->SetPicture(item->IsSpecialItem ? "editor-circle-special" : "editor-circle");

    // The marker has the position and the parent, so the view lies at its origin.
    CollectableItemInfo atOrigin = Placement();
    atOrigin.Position = {};
    atOrigin.Parent.clear();
    entity = CreateItem(*item, atOrigin, {}, -1);
    // Linked outside the marker, because a view finds its sprites only while it is switched on.
    Object& object = The<Templates>().Make(Config<LevelEditorConfig>().CollectableViewTemplate.Key);
    collectable = &object.GetOrAdd<CollectableView>();
    collectable->Link(entity);
    collectable->SetInteractable(false);
    const std::vector<SpriteView*> sprites = collectable->Sprites();
    // A generic placement shows its item's icon, which replaces the picture of the first sprite.
    if (IsGenericSpawner() && !sprites.empty()) sprites.front()->SetPicture(item->Icon.Key);
    object.SetParent(&Owner(), Keep::Local);
}

void LevelEditorItemSpawner::DestroyCollectable() {
    // The handle is emptied as the entity is marked, so a second call finds nothing to do.
    if (entity) std::exchange(entity, {}).Set<Destroyed>(true);
}

void LevelEditorItemSpawner::Pulse(float scale) {
    if (circle->IsVisible()) circle->Bend({.A = scale, .D = scale});
}

// The circle and the pointer take turns, so a marker shows one of them at a time.
void LevelEditorItemSpawner::ShowSelected(bool isSelected) {
    circle->Owner().SetActive(!isSelected);
    Owner().Find("SelectionPointer")->SetActive(isSelected);
    if (isSelected) PlaceSelectionPointer();
}

// --- masks

bool LevelEditorMask::IsInteractable() const { return Editor().Display.AreMasksVisible(); }

// A new view knows neither the mask switch nor the selection, so both are applied to it at once; a
// selected mask that changes its shape keeps its highlight. The placement is passed on in either
// case.
void LevelEditorMask::Show(bool isOtherPicture) {
    if (isOtherPicture) {
        if (view) view->Owner().DestroyNow();
        view =
            &The<Templates>().Make(FindMaskDataById(Placement().Id)->ViewTemplate.Key, &Owner()).GetOrAdd<MaskView>();
        view->SetShown(IsInteractable());
        ShowSelected(Editor().SelectedLDElement() == this);
    }
    view->Setup(Placement());
}

void LevelEditorMask::ShowSelected(bool isSelected) {
    view->SetColor(isSelected ? MaskSelectedColor : MaskDefaultColor);
}
