/*
 * Plays the effect of a find where the item's view stands. PlayCollectEffect chooses a template,
 * makes and scales it, and then has its CollectEffect, if there is one, tint the particles and
 * sort them below the item. The object destroys itself after a fixed time, so the caller has
 * nothing to clean up.
 */
#include "game/map/items/collect_effect.h"

#include "app/startup/registry.h"
#include "base/records/fields.h"
#include "base/tasks/task.h"
#include "ecs/value_of.h"
#include "engine/draw/picture.h"
#include "engine/scene/particle_view.h"
#include "engine/scene/sprite_view.h"
#include "engine/scene/templates.h"
#include "game/map/camera/camera_service.h"
#include "game/map/item_records.h"
#include "game/map/items/collectable_view.h"
#include "game/map/map_service.h"
#include "game/model/items/item_data.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/worlds/world_data.h"

namespace {

constexpr double SecondsShown = 2;

// The zoom at which an effect has its own size. From farther away it is larger in the world, yet smaller on the screen.
constexpr float NaturalZoom = 3.2f;

// Each path in CollectEffectParts must lead to a part of the template that has a ParticleView.
ParticleView& ParticlesOf(const CollectEffect& effect, const std::string& part) {
    return *effect.Owner().Find(part)->Get<ParticleView>();
}

// An item without a rimmed picture shows its icon, which has its pivot in the middle.
void ShowAsFound(Object& picture, const ItemData& item) {
    const std::string rimmed = "found-" + item.Id;
    const bool hasRim = The<Pictures>().Has(rimmed);
    picture.Get<SpriteView>()->SetPicture(hasRim ? rimmed : item.Icon.Key);
    if (!hasRim) picture.SetLocalPosition(Vec2{});
}

}  // namespace

template <class F>
void Fields(F& f, CollectEffectParts& p) {
    f("InOneColor", p.InOneColor);
    f("InManyColors", p.InManyColors);
    f("BelowItem", p.BelowItem);
}

void AddCollectEffect(Registry& registry) { registry.AddThing<CollectEffect, CollectEffectParts>("CollectEffect"); }

void CollectEffect::SetColors(const Gradient& many, Color one) {
    // A gradient with a single key at 0 gives the same colour throughout.
    for (const std::string& part : parts.InOneColor) ParticlesOf(*this, part).Particles.Colors = {{{0, one}}};
    for (const std::string& part : parts.InManyColors) ParticlesOf(*this, part).Particles.Colors = many;
}

void CollectEffect::SetSortingLayer(const SpriteView& item) {
    for (const std::string& part : parts.BelowItem) {
        // One below the item in its own layer: for an item of order 10, these particles get order
        // 9.
        ParticlesOf(*this, part).SetLayer(item.Shown().Layer, item.Shown().Order - 1);
    }
}

void PlayCollectEffect(const CollectableView& view) {
    const MapData* map = CurrentMap();
    if (!map) return;
    // Without item data the mode's effect plays, untinted and with no picture of the find.
    const ItemData* item = ValueOf<ItemDataRecord>(view.LinkedEntity());  // a pickup has none
    const GameModeData& mode = ModeOf(*map);
    const AssetRef<Object>& wanted =
        item && item->CollectEffect ? item->CollectEffect : mode.ItemsCollectEffectTemplateRef;
    // Neither the item nor the mode names an effect, so none plays.
    if (!wanted) return;

    Object& object = The<Templates>().Make(wanted.Key);
    object.SetWorldPosition(view.Owner().WorldPosition());
    // The square root softens the growth. At zoom 12.8 the ratio is 4 and the scale 2: twice as
    // large in the world, but half as large on the screen.
    object.SetLocalScale(std::sqrt(CurrentZoom() / NaturalZoom));
    CollectEffect* effect = object.Get<CollectEffect>();
    if (effect && item && (item->ApplyItemColorsOnCollectEffect || mode.UseItemColorsOnCollectEffect)) {
        effect->SetColors(item->ItemColors, item->MainItemColor);
    }
    const std::vector<SpriteView*> sprites = view.Sprites();
    // The first sprite stands for the whole item when the particles are sorted.
    if (effect && !sprites.empty()) effect->SetSortingLayer(*sprites.front());
    // Only a world's own items have such a picture.
    Object* const found = item && view.LinkedEntity().Has<ItemId>() ? object.Find("Found/Picture") : nullptr;
    if (found) ShowAsFound(*found, *item);
    // The wait is tied to the object's life because the callback holds a reference to the object.
    Later(object.Life, SecondsShown, [&object] { object.Destroy(); });
}
