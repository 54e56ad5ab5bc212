/*
 * Keeps the picture, placement and tap area of an item in step with its entity's records. Linking
 * builds the parts, and later each changed record makes a listener place, paint or rebuild them.
 * The list of parts is what most steps share: it holds each sprite with its authored order and
 * tint, so that painting again starts from those values instead of adding to the last result. A
 * tap that reaches one view is passed to the nearest tappable item, which may be another view.
 */
#include "game/map/items/collectable_view.h"

#include "app/device/taptic_feedback.h"
#include "ecs/value_of.h"
#include "engine/scene/collider.h"
#include "engine/scene/sprite_view.h"
#include "engine/scene/stage.h"
#include "engine/scene/templates.h"
#include "game/map/camera/camera_records.h"
#include "game/map/camera/camera_service.h"
#include "game/map/collect_rule.h"
#include "game/map/input_records.h"
#include "game/map/items/collect_effect.h"
#include "game/map/items/item_update_request.h"
#include "game/map/map_queries.h"
#include "game/map/map_service.h"
#include "game/model/items/item_data.h"
#include "game/model/modes/game_mode_data.h"

namespace {

// Without a current mode no input collects, so taps do nothing.
bool CollectsOn(CollectInputType input) {
    const GameModeData* mode = GetCurrentMode();
    return mode && mode->CollectInputType == input;
}

}  // namespace

// The order matters: Place reads the authored placement that Make stores, and Paint goes over the
// parts that Make gathers.
void CollectableView::OnLinked() {
    const GameEntity item = LinkedEntity();
    SetVisible(true);
    Make();
    Place();
    Paint();
    // A generic place gets its sprites and collider like an item, but stays hidden and cannot be
    // touched.
    const bool isPlace = item.Has<GenericCollectable>();
    SetVisible(!isPlace);
    SetInteractable(!isPlace);

    // Placement records may come one at a time, so each of them applies the whole placement again.
    // The call is virtual and reaches a derived Place.
    const auto place = [this] { Place(); };
    Listeners.On<SelfAdded<LocalPosition3>>(item, place);
    Listeners.On<SelfAdded<MapParent>>(item, place);
    Listeners.On<SelfAdded<Angle>>(item, place);
    Listeners.On<SelfAdded<Flipped>>(item, place);
    Listeners.On<SelfAdded<ScaleMultiplier>>(item, place);
    const auto paint = [this] { Paint(); };
    Listeners.On<SelfAdded<SortingLayerRecord>>(item, paint);
    Listeners.On<SelfAdded<SortingOrder>>(item, paint);
    Listeners.On<SelfAdded<Alpha>>(item, paint);
    Listeners.On<SelfAdded<SpriteMaskInteraction>>(item, paint);
    Listeners.On<SelfAdded<CollectableInitialColor>>(item, paint);
    Listeners.On<SelfRemoved<CollectableInitialColor>>(item, paint);

    // The request must carry item data, because its pointer is followed here without a check.
    Listeners.On<SelfAdded<JourneyItemUpdateRequest>>(
        item, [this](const JourneyItemUpdateRequest& request) { Become(*request.Value, request.Index); });
    Listeners.On<SelfAdded<Collected>>(item, [this] { ShowFound(); });
    Listeners.On<SelfRemoved<Collected>>(item, [this] {
        SetVisible(true);
        SetInteractable(true);
    });
    Listeners.On<Added<CameraZoom>>(Game(), [this](const CameraZoom& zoom) {
        if (touch) touch->FitTo(zoom.Value);
    });
}

// A pooled view is linked again. It keeps what it has read of its own object, and replaces only the item's template.
void CollectableView::Make() {
    // Read only once, since a later link would find the scale that Place has set. An authored 2
    // with a multiplier of 1.5 becomes 3, and reading that back would give 4.5 the next time.
    if (!authored) {
        authored = Owner().Local();
        AddParts(Owner());
    }
    // Parts and collider point into the old template's object, so they must be dropped before it
    // is destroyed. Those of the view's own object stay.
    if (made) {
        std::erase_if(parts, [this](const Part& part) { return part.Shown->Owner().IsBelow(*made); });
        if (touch && touch->Shape().Owner().IsBelow(*made)) touch.reset();
        std::exchange(made, nullptr)->Destroy();
    }
    if (const ItemDataRecord* item = LinkedEntity().Find<ItemDataRecord>()) {
        // Sprites of the own object come first in the list. The item's picture must go to the
        // first sprite of the template, which is at this index.
        const std::size_t first = parts.size();
        made = &The<Templates>().Make(item->Value->Template.Key, &Owner());
        AddParts(*made);
        const ItemPicture* picture = LinkedEntity().Find<ItemPicture>();
        if (picture && first < parts.size()) parts[first].Shown->SetPicture(picture->Value);
    }
    if (touch) touch->FitTo(CurrentZoom());
}

// The old picture record must go before Make, which would otherwise put it on the new template.
// The data is kept by address and must outlive its use by the entity.
void CollectableView::Become(const ItemData& data, int index) {
    const GameEntity item = LinkedEntity();
    item.Replace(ItemDataRecord{&data});
    item.Replace(ItemId{data.Id});
    item.Replace(CollectableIndex{index});
    item.RemoveIfPresent<ItemPicture>();
    Make();
    Paint();
}

void CollectableView::AddParts(const Object& top) {
    for (SpriteView* sprite : top.AllDown<SpriteView>()) {
        parts.push_back({sprite, sprite->Shown().Order, sprite->Shown().Tint});
    }
    // The first collider found is kept. The own object is searched before the template, so a
    // template's collider counts only if the object has none.
    if (Collider* collider = touch ? nullptr : top.Down<Collider>()) {
        collider->OnlyWhileSeen = true;
        touch = std::make_unique<CollectableCollider>(*collider);
    }
}

void CollectableView::Place() {
    const GameEntity item = LinkedEntity();
    const ObjectRef parent = ValueOf<MapParent>(item);
    if (parent && Owner().Parent() != parent.Get()) Owner().SetParent(parent.Get(), Keep::Local);
    // Flipping mirrors only the width: an authored scale of 2 by 2 with a multiplier of 1.5
    // becomes -3 by 3.
    const float scale = ValueOf<ScaleMultiplier>(item, 1), across = ValueOf<Flipped>(item) ? -scale : scale;
    Owner().SetLocal({.Position = ValueOf<LocalPosition3>(item, Owner().LocalPosition()),
                      .Angles = {authored->Angles.X, authored->Angles.Y, ValueOf<Angle>(item, authored->Angles.Z)},
                      .Scale = {authored->Scale.X * across, authored->Scale.Y * scale, 1}});
}

void CollectableView::Paint() {
    const GameEntity item = LinkedEntity();
    for (const Part& part : parts) {
        Sprite& sprite = part.Shown->Change();
        // Layer and masking fall back to what the sprite has now, whereas order and tint are
        // worked out from the authored values.
        sprite.Layer = ValueOf<SortingLayerRecord>(item, sprite.Layer);
        sprite.Order = ValueOf<SortingOrder>(item) + part.Order;
        sprite.Tint = TintOf(part);
        sprite.Masking = ValueOf<SpriteMaskInteraction>(item, sprite.Masking);
    }
}

Color CollectableView::TintOf(const Part& part) const {
    const GameEntity item = LinkedEntity();
    if (!item) return part.Tint;
    // The colour record replaces the authored colour but not its alpha. An authored alpha of 0.5
    // with an Alpha of 0.5 gives 0.25.
    return ValueOf<CollectableInitialColor>(item, part.Tint).WithAlpha(part.Tint.A * ValueOf<Alpha>(item, 1));
}

// A sprite can only be blended towards white, which its tint then colours.
void CollectableView::SetShine(Color color, float amount) {
    // The shine colour counts as opaque, so that its own alpha does not fade the item.
    for (const Part& part : parts) {
        part.Shown->Paint(TintOf(part) * Lerp(Color{}, color.WithAlpha(1), amount), amount);
    }
}

bool CollectableView::Touches(Vec2 centre, float radius) const {
    return touch && touch->Shape().IsOn() && touch->Shape().Touches(centre, radius);
}

void CollectableView::SetInteractable(bool isInteractable) {
    if (touch) touch->Shape().SetEnabled(isInteractable);
}

bool CollectableView::IsVisible() const {
    return std::ranges::any_of(parts, [](const Part& part) { return part.Shown->IsVisible(); });
}

Rect CollectableView::GetRenderersBounds() const {
    // Without sprites the result is an empty rectangle at the view's position, so callers still
    // get a usable centre.
    if (parts.empty()) return Rect::Around(Owner().WorldPosition().XY(), {});
    Rect all = parts.front().Shown->Bounds();
    for (const Part& part : parts) all = all.Joined(part.Shown->Bounds());
    return all;
}

std::vector<SpriteView*> CollectableView::Sprites() const {
    std::vector<SpriteView*> sprites;
    for (const Part& part : parts) sprites.push_back(part.Shown);
    return sprites;
}

void CollectableView::ShowFound() {
    const GameEntity item = LinkedEntity();
    item.Set<CollectableHintCircle>(false);
    // The effect starts while the sprites still show. An entity that is still being set up takes
    // on the found look without it.
    if (!item.Has<Initializing>()) PlayCollectEffect(*this);

    SetInteractable(false);
    const GameModeData* mode = GetCurrentMode();
    if (!mode || !mode->KeepItemsVisibleAfterCollected) return SetVisible(false);
    Owner().SetLayerOfAll(mode->CollectedItemsLayer);
    for (const Part& part : parts) {
        if (part.Shown->Shown().Masking == Masking::Inside) part.Shown->Change().Masking = Masking::None;
    }
}

bool CollectableView::OnPointerDown(const PointerEvent& event) {
    // Kept for the release too, so that a tap counts where the finger went down.
    pressed = event.World;
    if (CollectsOn(CollectInputType::OnPointerDown)) TapNearest();
    return true;
}

bool CollectableView::OnPointerUp(const PointerEvent& event) {
    if (event.IsTap && CollectsOn(CollectInputType::OnPointerUp)) TapNearest();
    return true;
}

void CollectableView::TapNearest() {
    if (CollectableView* nearest = CollectableAt(pressed)) nearest->SetClicked();
}

bool CollectableView::CanBeTapped() const {
    const GameEntity item = LinkedEntity();
    if (!item.Has<Collectable>() || item.Has<GenericCollectable>() || item.Has<Collected>()) return false;
    // An item without an area, such as a pickup, is not held back by a lock.
    const AreaId* id = item.Find<AreaId>();
    const GameEntity area = id ? AreaById(id->Value) : GameEntity();
    if (area.Has<AreaLocked>()) return false;
    return CurrentCollectRule().CanBeTapped(item);
}

void CollectableView::SetClicked() {
    TapticFeedback(ImpactFeedback::Heavy);
    const GameEntity item = LinkedEntity();
    const CollectRule& rule = CurrentCollectRule();
    // ValidTap is left out only if the rule is collecting and does not ask for this item. The item
    // is marked as clicked in either case.
    if (!rule.IsCollecting() || rule.IsAskedFor(item)) Game().Set<ValidTap>(true);
    item.Set<CollectableClicked>(true);
}

CollectableView* CollectableAt(Vec2 world) {
    CollectableView* nearest = nullptr;
    float shortest = 0;
    for (const Collider* collider : The<Stage>().CollidersAt(world)) {
        // The collider may sit on the template's object below the view, so the view is searched
        // for upwards.
        CollectableView* view = collider->Owner().Up<CollectableView>();
        if (!view || !view->CanBeTapped()) continue;
        const float way = Distance(collider->Bounds().Centre(), world);
        // With centres 0.4 and 0.3 away the second wins. At equal distance the earlier one stays.
        if (nearest && way >= shortest) continue;
        nearest = view;
        shortest = way;
    }
    return nearest;
}
