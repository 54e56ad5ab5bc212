/*
 * Turns level design placements into game entities. SpotOf resolves a placement to a world
 * position, a local position and an optional parent, which the functions for items and masks turn
 * into records. Parents are looked up in the views of the areas, so those views must exist before
 * things that hang on a prop are placed. PutInPlaceOf is a later step that hands the place of one
 * entity to another and links the two.
 */
#include "game/map/placement/map_objects.h"

#include "app/config/config.h"
#include "base/core/log.h"
#include "base/text/text.h"
#include "game/map/areas/area_view.h"
#include "game/map/map_queries.h"
#include "game/map/map_records.h"
#include "game/map/pickup_records.h"
#include "game/model/items/collectables_config.h"
#include "game/model/items/item_data.h"
#include "game/model/items/mask_data.h"
#include "game/model/levels/level_design.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/worlds/world_data.h"
#include "ui/views/create_view.h"

static const Logger logger{"MapObjects"};

namespace {

// Puts an item slightly in front of scenery with the same sorting order.
constexpr float ItemDepth = -0.01f;

// Keeps Position3 of what a moving prop carries at the place where it is seen, for hints and boosters.
class CarriedPositions : public Component {
public:
    // Copies the x and y of each carried child into its entity and keeps the entity's own z.
    // Children without a WorldView or a linked Position3 are skipped.
    void OnLate() override {
        for (const Object* child : Owner().Children()) {
            const WorldView* view = child->Get<WorldView>();
            Position3* position = view ? view->LinkedEntity().Find<Position3>() : nullptr;
            if (position) position->Value = Vec3(child->WorldPosition().XY(), position->Value.Z);
        }
    }
};

// The object that carries things for the prop with this path; null where there is none.
ObjectRef FindOnMap(const std::string& path) {
    // Areas without a view are passed over, and the first area that has the path wins.
    for (const GameEntity area : Game().Group(AreaMatcher)) {
        const MapAreaView* view = ViewOf<MapAreaView>(area);
        Object* prop = view ? FindProp(view->Owner(), path) : nullptr;
        if (!prop) continue;
        Object& carrier = CarrierOf(*prop);
        // Several things may hang on one carrier; GetOrAdd keeps it at a single component, which
        // serves all its children.
        carrier.GetOrAdd<CarriedPositions>();
        return carrier.Ref();
    }
    return {};
}

// Without a parent, both positions are the same and Parent is null.
struct Spot {
    Vec3 InWorld, Local;
    ObjectRef Parent;
};

// Without a parent, the area's origin is added: x 2 in an area at x 10 gives 12 for both
// positions. With a parent, the area is ignored, the local position stays 2 and the carrier's
// transform gives the world position.
Spot SpotOf(Vec3 position, const std::string& parent, Vec2 area, std::string_view what) {
    const Vec3 free = position + Vec3(area);
    if (parent.empty()) return {free, free, {}};
    const ObjectRef carrier = FindOnMap(parent);
    // A missing parent is logged and the thing is treated as free. Callers can tell this from a
    // null Parent beside a parent path that is not empty.
    if (!carrier) {
        logger.Error("{} -> Cannot find parent: {}", what, parent);
        return {free, free, {}};
    }
    // Only x and y pass through the carrier's transform; z stays as the design gives it.
    return {Vec3(carrier->World() * position.XY(), position.Z), position, carrier};
}

std::string ContainerOf(const GameModeData& mode) {
    return (mode.UseCustomCollectableViewContainer ? mode.CustomCollectableViewContainer
                                                   : Config<CollectablesConfig>().DefaultCollectableViewTemplate)
        .Key;
}

}  // namespace

std::optional<Vec3> WorldPositionOf(const CollectableItemInfo& placement, Vec2 area) {
    const Spot spot = SpotOf(placement.Position, placement.Parent, area, "Item: " + placement.Id);
    // Here a missing parent yields no position, while CreateItem still creates the item at the
    // free spot.
    if (!placement.Parent.empty() && !spot.Parent) return std::nullopt;
    return spot.InWorld;
}

// The index serves only to name the item in the log. The game must already hold a MapDataRecord,
// since the mode, and with it the view template, is taken from there.
GameEntity CreateItem(const ItemData& item, const CollectableItemInfo& placement, Vec2 area, int index) {
    Spot spot = SpotOf(placement.Position, placement.Parent, area, fmt::format("Item: {}[{}]", item.Id, index));
    // Only the local z is replaced; Position3 keeps the design's z, so the two can differ in depth
    // even without a parent.
    spot.Local.Z = ItemDepth;
    const GameModeData& mode = ModeOf(*Game().Get<MapDataRecord>().Value);
    // The entity keeps a pointer to the item data, which must therefore outlive it.
    const GameEntity entity =
        CreateView(ContainerOf(mode), Initializing{}, MapObject{}, Collectable{}, BoosterTarget{},
                   Position3{spot.InWorld}, LocalPosition3{spot.Local}, MapParent{spot.Parent}, ItemDataRecord{&item},
                   ItemId{item.Id}, Angle{placement.Angle}, ScaleMultiplier{placement.Scale},
                   SortingLayerRecord{placement.SortingLayer}, SortingOrder{placement.SortingOrder},
                   Flipped{placement.Flipped}, Alpha{placement.Alpha}, SpriteMaskInteraction{placement.Mask});
    // An id of nothing but spaces counts as none; otherwise it is stored untrimmed.
    if (!Trimmed(item.TrackingOverrideId).empty()) entity.Add(ItemTrackingOverrideId{item.TrackingOverrideId});
    if (!placement.Picture.empty()) entity.Add(ItemPicture{placement.Picture});
    return entity;
}

GameEntity CreateGenericCollectable(const ItemData& item, const CollectableItemInfo& placement, Vec2 area) {
    // Generic collectables have no index in a list, so the log shows -1.
    const GameEntity entity = CreateItem(item, placement, area, -1);
    entity.Set<GenericCollectable>(true);
    return entity;
}

GameEntity CreateMask(const MaskData& mask, const LevelMaskInfo& placement, Vec2 area) {
    // Unlike items, a mask keeps its local depth as SpotOf returns it.
    const Spot spot = SpotOf(Vec3(placement.Position), placement.Parent, area, fmt::format("Mask: {}", placement.Id));
    return CreateView(mask.ViewTemplate.Key, Initializing{}, MapObject{}, Mask{}, MaskId{placement.Id},
                      Position3{spot.InWorld}, LocalPosition3{spot.Local}, MapParent{spot.Parent},
                      Angle{placement.Angle}, Scale{placement.Scale});
}

GameEntity CreateBaseCollectableEntity(Vec3 inWorld, Vec2 local) {
    return Game().Create(Initializing{}, MapObject{}, Collectable{}, BoosterTarget{}, Position3{inWorld},
                         LocalPosition3{{local.X, local.Y, ItemDepth}});
}

// The item keeps its own position, so the caller must have created it at the right spot. The
// entity before it must carry all eight records listed below; a MapParent is optional.
void PutInPlaceOf(GameEntity before, GameEntity item) {
    const auto copy = [&]<class... Records>() { (item.Replace(before.Get<Records>()), ...); };
    // The lambda has no parameter to deduce the record types from, so its call operator is named
    // and given them explicitly.
    copy.operator()<AreaId, Angle, ScaleMultiplier, SortingLayerRecord, SortingOrder, Flipped, Alpha,
                    SpriteMaskInteraction>();
    if (const MapParent* parent = before.Find<MapParent>()) item.Replace(*parent);
    // The first link takes the old place out of the respawn matchers. The second keeps the new
    // thing from being chosen as a place itself once it is collected.
    before.Replace(UnavailableForRespawn{item});
    item.Replace(SpawnedAboveExistingCollectItem{before});
}
