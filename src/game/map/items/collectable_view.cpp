#include "game/map/items/collectable_view.h"

#include "app/device/taptic_feedback.h"
#include "engine/scene/collider.h"
#include "engine/scene/sprite_view.h"
#include "engine/scene/stage.h"
#include "engine/scene/templates.h"
#include "game/map/camera/camera_records.h"
#include "game/map/camera/camera_service.h"
#include "game/map/collect_rule.h"
#include "game/map/items/collect_effect.h"
#include "game/map/map_queries.h"
#include "game/map/map_service.h"
#include "game/model/items/item_data.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/worlds/world_data.h"

void CollectableView::OnLinked() {
    const GameEntity item = LinkedEntity();
    size = Owner().LocalScale();
    Make();
    Place();
    Paint();
    // A place for pickups is never seen.
    Owner().SetActive(!item.Has<GenericCollectable>());

    const auto place = [this] { Place(); };
    Heard.On<SelfAdded<LocalPosition3>>(item, place);
    Heard.On<SelfAdded<MapParent>>(item, place);
    Heard.On<SelfAdded<Angle>>(item, place);
    Heard.On<SelfAdded<Flipped>>(item, place);
    Heard.On<SelfAdded<ScaleMultiplier>>(item, place);
    const auto paint = [this] { Paint(); };
    Heard.On<SelfAdded<SortingLayerRecord>>(item, paint);
    Heard.On<SelfAdded<SortingOrder>>(item, paint);
    Heard.On<SelfAdded<Alpha>>(item, paint);
    Heard.On<SelfAdded<SpriteMaskInteraction>>(item, paint);
    Heard.On<SelfAdded<CollectableInitialColor>>(item, paint);
    Heard.On<SelfRemoved<CollectableInitialColor>>(item, paint);

    Heard.On<SelfAdded<Collected>>(item, [this] { ShowFound(); });
    Heard.On<SelfRemoved<Collected>>(item, [this] { Owner().SetActive(true); });
    Heard.On<Added<CameraZoom>>(The<GameContext>(), [this](const CameraZoom& zoom) {
        if (touch) touch->FitTo(zoom.Value);
    });
}

void CollectableView::Make() {
    const GameEntity item = LinkedEntity();
    if (shape) shape->Destroy();
    shape = &The<Templates>().Make(item.Get<ItemDataRecord>().Value->Template.Key, &Owner());
    parts.clear();
    for (SpriteView* sprite : shape->AllDown<SpriteView>()) {
        parts.push_back({sprite, sprite->Shown().Order, sprite->Shown().Tint.A});
    }
    const ItemPicture* own = item.Find<ItemPicture>();
    if (own && !parts.empty()) parts.front().Shown->SetPicture(own->Value);

    if (Collider* collider = shape->Down<Collider>()) {
        collider->OnlyWhileSeen = true;
        touch = std::make_unique<CollectableCollider>(*collider);
        touch->FitTo(CurrentZoom());
    }
}

void CollectableView::Place() {
    const GameEntity item = LinkedEntity();
    const ObjectRef parent = item.Get<MapParent>().Value;
    if (parent && Owner().Parent() != parent.Get()) Owner().SetParent(parent.Get(), Keep::Local);
    const float scale = item.Get<ScaleMultiplier>().Value, across = item.Get<Flipped>().Value ? -scale : scale;
    Owner().SetLocal({.Position = item.Get<LocalPosition3>().Value,
                      .Angles = {0, 0, item.Get<Angle>().Value},
                      .Scale = {size.X * across, size.Y * scale, 1}});
}

void CollectableView::Paint() {
    const GameEntity item = LinkedEntity();
    const CollectableInitialColor* color = item.Find<CollectableInitialColor>();
    for (const Part& part : parts) {
        Sprite& sprite = part.Shown->Change();
        sprite.Layer = item.Get<SortingLayerRecord>().Value;
        sprite.Order = item.Get<SortingOrder>().Value + part.Order;
        sprite.Tint = (color ? color->Value : Color{}).WithAlpha(part.Alpha * item.Get<Alpha>().Value);
        sprite.Masking = item.Get<SpriteMaskInteraction>().Value;
    }
}

std::vector<SpriteView*> CollectableView::Sprites() const {
    std::vector<SpriteView*> sprites;
    for (const Part& part : parts) sprites.push_back(part.Shown);
    return sprites;
}

void CollectableView::ShowFound() {
    const GameEntity item = LinkedEntity();
    item.Set<CollectableHintCircle>(false);
    if (!item.Has<Initializing>()) PlayCollectEffect(*this);

    const GameModeData& mode = ModeOf(*CurrentMap());
    if (!mode.KeepItemsVisibleAfterCollected) return Owner().SetActive(false);
    Owner().SetLayerOfAll(mode.CollectedItemsLayer);
    for (const Part& part : parts) {
        if (part.Shown->Shown().Masking == Masking::Inside) part.Shown->Change().Masking = Masking::None;
    }
}

bool CollectableView::OnPointerDown(const PointerEvent& event) {
    pressed = event.World;
    if (ModeOf(*CurrentMap()).CollectInputType == CollectInputType::OnPointerDown) TapNearest();
    return true;
}

bool CollectableView::OnPointerUp(const PointerEvent&) {
    if (!isDragged && ModeOf(*CurrentMap()).CollectInputType == CollectInputType::OnPointerUp) TapNearest();
    return true;
}

void CollectableView::TapNearest() {
    if (CollectableView* nearest = CollectableAt(pressed)) nearest->Tap();
}

bool CollectableView::CanBeTapped() const {
    const GameEntity item = LinkedEntity();
    if (!item.Has<Collectable>() || item.Has<GenericCollectable>() || item.Has<Collected>()) return false;
    const AreaId* id = item.Find<AreaId>();
    const GameEntity area = id ? AreaById(id->Value) : GameEntity();
    if (area.Has<AreaLocked>()) return false;
    return CurrentCollectRule().CanBeTapped(item);
}

void CollectableView::Tap() {
    TapticFeedback(ImpactFeedback::Heavy);
    LinkedEntity().Set<CollectableClicked>(true);
}

CollectableView* CollectableAt(Vec2 world) {
    CollectableView* nearest = nullptr;
    float shortest = 0;
    for (const Collider* collider : The<Stage>().CollidersAt(world)) {
        CollectableView* view = collider->Owner().Up<CollectableView>();
        if (!view || !view->CanBeTapped()) continue;
        const float way = Distance(collider->Bounds().Centre(), world);
        if (nearest && way >= shortest) continue;
        nearest = view;
        shortest = way;
    }
    return nearest;
}
