/*
 * Fills the playable areas of a map in steps that can be spread over frames. ChooseDesign() gives
 * an area its content, RandomizeGroups() may then change the item ids in copies of it, and a
 * Population reads the result. Its constructor clears the areas and decides which placements are
 * used; HideNext() creates the entities of one area per call, and the last call limits and
 * shuffles what was placed. Generators are seeded from the map and its options and areas are
 * walked in index order, so another order of draws gives other layouts for the same seed.
 */
#include "game/map/loading/population.h"

#include <algorithm>

#include "app/config/config.h"
#include "base/core/log.h"
#include "base/math/random.h"
#include "game/map/cheat_records.h"
#include "game/map/map_queries.h"
#include "game/map/map_records.h"
#include "game/map/map_service.h"
#include "game/map/placement/map_objects.h"
#include "game/model/config/trovara_config.h"
#include "game/model/items/item_data.h"
#include "game/model/items/mask_data.h"
#include "game/model/levels/level_design.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/progression/world_progress.h"
#include "game/model/worlds/level_variants.h"
#include "game/model/worlds/map_user_data.h"
#include "game/model/worlds/placement_rules.h"
#include "game/model/worlds/world_data.h"

static const Logger logger{"MapPopulation"};

namespace {

// Sorted by index. Areas are created in loading order, but the random numbers must be drawn in a fixed order.
std::vector<GameEntity> PlayableAreasInOrder() {
    std::vector<GameEntity> areas = Game().Group(PlayableAreaMatcher).Entities();
    std::ranges::sort(areas, {}, [](GameEntity area) { return area.Get<AreaIndex>().Value; });
    return areas;
}

// at() throws if the batch index is out of range. The reference points into the content held by
// the area's record, so it must not be kept across a Replace() of that record.
const BatchContentData& BatchOf(GameEntity area) {
    return area.Get<AreaContentDataRecord>().Value->Batches.at(area.Get<AreaBatchIndex>().Value);
}

// Near the edge of an area things are cut off, or covered by the clouds of its neighbours.
Rect MiddleOf(const Rect& bounds) { return Rect::Around(bounds.Centre(), bounds.Size() * 0.75f); }

// The indices of the batch's placements that can be used.
std::vector<int> PlacesIn(GameEntity area) {
    const std::vector<CollectableItemInfo>& placements = BatchOf(area).Collectables;
    // Three quarters of each side: of an area 12 wide the middle 9 count, with 1.5 cut off at the
    // left and at the right.
    const Rect middle = MiddleOf(AreaBounds(area));
    const Vec2 origin = area.Get<Position3>().Value.XY();
    const bool isSegmented = area.Get<AreaDataRecord>().Value->IsAreaSegmented;
    // A placement without a world position counts as outside. This matters in segmented areas
    // only, as others take each index unasked.
    const auto isInMiddle = [&](const CollectableItemInfo& placement) {
        const std::optional<Vec3> position = WorldPositionOf(placement, origin);
        return position && middle.Contains(position->XY());
    };
    std::vector<int> places;
    for (int i = 0; i < std::ssize(placements); ++i) {
        if (!isSegmented || isInMiddle(placements[i])) places.push_back(i);
    }
    return places;
}

// Adds the records that every thing in an area has.
void PutIn(GameEntity thing, GameEntity area) {
    // Both ids start equal. ShuffleMap() later replaces AreaId with that of the new place, while
    // CollectableOriginalAreaId keeps telling which area the item was created for.
    const std::string& id = area.Get<AreaId>().Value;
    thing.Add(AreaId{id});
    thing.Add(CollectableOriginalAreaId{id});
    // Multiplies what the entity already has, so this may run only once for each thing.
    thing.Get<ScaleMultiplier>().Value *= Game().Get<MapOptions>().Value.ItemsScaleFactor;
}

void HideItems(const MapData& map, GameEntity area, const std::vector<int>& chosen) {
    const Vec2 origin = area.Get<Position3>().Value.XY();
    const Rect middle = MiddleOf(AreaBounds(area));
    // Finds are matched by item id and placement index together: a bell found at 3 does not mark a
    // key that now lies at 3.
    const auto found = CollectedItemPlaces(map.Id, area.Get<AreaId>().Value);
    for (const int place : chosen) {
        const CollectableItemInfo& placement = BatchOf(area).Collectables[place];
        const ItemData* item = FindItemDataById(placement.Id);
        if (!item) {
            logger.Error("Cannot find ItemData: {}", placement.Id);
            continue;
        }
        RegisterGroup(*item);
        const GameEntity entity = CreateItem(*item, placement, origin, place);
        PutIn(entity, area);
        // The index in the design's batch, not the rank among the chosen: of chosen {2, 5} the
        // second item gets 5.
        entity.Add(CollectableIndex{place});
        entity.Set<CollectableSkipShuffle>(placement.SkipShuffle || item->IsSpecialItem);
        entity.Set<CollectableLockedCloud>(area.Has<AreaLocked>() &&
                                           !middle.Contains(entity.Get<Position3>().Value.XY()));
        entity.Set<Collected>(found.contains({placement.Id, place}));
    }
}

void AddOthers(GameEntity area) {
    const Vec2 origin = area.Get<Position3>().Value.XY();
    const TrovaraConfig& config = Config<TrovaraConfig>();
    for (const CollectableItemInfo& placement : BatchOf(area).GenericCollectables) {
        const GameEntity entity = CreateGenericCollectable(*config.GenericItemData, placement, origin);
        PutIn(entity, area);
        entity.Set<CollectableSkipShuffle>(true);
    }
    for (const LevelMaskInfo& placement : BatchOf(area).Masks) {
        if (const MaskData* mask = FindMask(placement.Id)) {
            CreateMask(*mask, placement, origin).Add(AreaId{area.Get<AreaId>().Value});
        } else {
            logger.Error("Cannot find MaskData: {}", placement.Id);
        }
    }
}

// Limits how many of the placed items can be found.
void LimitItems(int limit, RandomService& random) {
    // A copy of the group, since the flags set below can take entities out of it. ids and fates
    // run parallel to it by index.
    const std::vector<GameEntity> items = Game().Group(CollectableItemsMatcher).Entities();
    std::vector<std::string> ids;
    for (const GameEntity item : items) ids.push_back(item.Get<ItemId>().Value);
    const std::vector<ItemFate> fates = ChooseFates(ids, limit, random);
    for (std::size_t i = 0; i < items.size(); ++i) {
        // Neither scenery nor an item left out matches the group in ShuffleMap(), so their places
        // are not exchanged.
        if (fates[i] == ItemFate::Scenery) items[i].Set<Collectable>(false);
        if (fates[i] == ItemFate::LeftOut) items[i].Set<Destroyed>(true);
    }
}

// Where an item lies and how it is drawn there; it stays the same item.
struct UnshuffledCollectableData {
    Position3 Position;
    LocalPosition3 Local;
    MapParent Parent;
    AreaId Area;
    SortingLayerRecord Layer;
    SortingOrder Order;
    ScaleMultiplier Scale;
    ::Alpha Alpha;
    ::Angle Angle;
    ::Flipped Flipped;
    // Belongs to the place, so an item that moves out of the clouds loses the mark.
    bool HasLockedCloud;

    explicit UnshuffledCollectableData(GameEntity item)
        : Position(item.Get<Position3>()),
          Local(item.Get<LocalPosition3>()),
          Parent(item.Get<MapParent>()),
          Area(item.Get<AreaId>()),
          Layer(item.Get<SortingLayerRecord>()),
          Order(item.Get<SortingOrder>()),
          Scale(item.Get<ScaleMultiplier>()),
          Alpha(item.Get<::Alpha>()),
          Angle(item.Get<::Angle>()),
          Flipped(item.Get<::Flipped>()),
          HasLockedCloud(item.Has<CollectableLockedCloud>()) {}

    // Item id, placement index, original area and the mark of a find are not touched, so a found
    // item stays found when it moves.
    void ApplyTo(GameEntity item) const {
        const auto replace = [&](const auto&... records) { (item.Replace(records), ...); };
        replace(Local, Position, Area, Layer, Order, Scale, Alpha, Parent, Angle, Flipped);
        item.Set<CollectableLockedCloud>(HasLockedCloud);
    }
};

// Exchanges the places of items that may move.
void ShuffleMap(const MapData& map) {
    const GameContext& game = Game();
    const GameModeData& mode = ModeOf(map);
    constexpr auto PlacedByDesign = All<Collectable, ItemId>().None<Destroyed>();  // pickups have no item id
    const std::vector<GameEntity> items = game.Group(PlacedByDesign).Entities();
    std::vector<Shuffled> shuffled;
    // The places are recorded before the first item moves; otherwise an item could be given a
    // place that was already overwritten.
    std::vector<UnshuffledCollectableData> before;
    for (const GameEntity item : items) {
        shuffled.push_back({.ItemId = item.Get<ItemId>().Value,
                            .StaysInPlace = item.Has<CollectableSkipShuffle>(),
                            .IsMasked = item.Get<SpriteMaskInteraction>().Value != Masking::None});
        before.emplace_back(item);
    }
    // A fresh generator, so the shuffle does not depend on how many numbers were drawn while the
    // placements were chosen and limited.
    RandomService random(RandomSeed(map, &game.Get<MapOptions>().Value));
    const std::vector<int> placeOf = mode.HasPairGameplay ? ShufflePairs(shuffled, random)
                                                          : ShufflePlaces(shuffled, mode.ForceShuffleAllItems, random);
    // placeOf {1, 0, 2} gives item 0 the old place of item 1 and the reverse, and leaves item 2
    // alone.
    for (int i = 0; i < std::ssize(items); ++i) {
        if (placeOf[i] != i) before[placeOf[i]].ApplyTo(items[i]);
    }
}

}  // namespace

void ChooseDesign(GameEntity area) {
    const int variant = Game().Get<MapVariationIndex>().Value;
    const AreaContentData* content =
        area.Has<AreaInteractive>() ? AreaContentFor(*CurrentMap(), area.Get<AreaId>().Value, variant) : nullptr;
    // An area without a design gets empty content instead of a null pointer, because its readers
    // here dereference the record unchecked.
    area.Replace(AreaContentDataRecord{std::make_shared<AreaContentData>(content ? *content : AreaContentData{})});
    area.Replace(AreaBatchIndex{0});
}

void RandomizeGroups(const MapData& map) {
    const GameContext& game = Game();
    const GameModeData& mode = ModeOf(map);
    std::vector<CollectableItemInfo*> placements;
    for (const GameEntity area : PlayableAreasInOrder()) {
        // Works on a copy, because the design is shared.
        const auto content = std::make_shared<AreaContentData>(*area.Get<AreaContentDataRecord>().Value);
        // The pointers stay valid after the loop, as the area's record keeps this content alive
        // and its vectors are not resized. Ids written through them thus reach the areas directly.
        for (CollectableItemInfo& placement : content->Batches.at(0).Collectables) placements.push_back(&placement);
        area.Replace(AreaContentDataRecord{content});
    }
    std::vector<std::string> ids;
    for (const auto& [id, item] : game.Get<MapItemsData>().Value) ids.push_back(id);
    RandomService random(RandomSeed(map, &game.Get<MapOptions>().Value));
    RandomizeGroups(placements, std::move(ids), mode.MinRandomGroupSize, mode.MaxRandomGroupSize, random);
}

Population::Population(const MapData& map)
    : map(map), random(RandomSeed(map, CurrentMapOptions())), areas(PlayableAreasInOrder()) {
    std::vector<int> counts;
    int inDesign = 0;
    for (const GameEntity area : areas) {
        DestroyMapObjects(area.Get<AreaId>().Value);
        places.push_back(PlacesIn(area));
        counts.push_back(static_cast<int>(places.back().size()));
        inDesign += PlayedItemsCount(*area.Get<AreaContentDataRecord>().Value);
    }
    const bool seesAll = The<AppContext>().Has<SeeAllRandomMapItemsCheat>();
    const int limit = seesAll ? 0 : ItemsLimit(ModeOf(map), *CurrentMapOptions(), inDesign);
    // The result holds positions in places[i], not placement indices. With places {0, 3, 5} the
    // choice 2 means placement 5, which the loop below translates.
    const auto chosen = ChoosePlacements(counts, limit, random);
    for (std::size_t i = 0; i < areas.size(); ++i) {
        if (areas[i].Get<AreaDataRecord>().Value->IsAreaSegmented) {
            logger.Debug("Spawn Limiting:\nArea item count: {},\nAvailable after segment {},\nLimit {}",
                         BatchOf(areas[i]).Collectables.size(), places[i].size(), chosen[i].size());
        }
        std::vector<int> inArea;
        for (const int choice : chosen[i]) inArea.push_back(places[i][choice]);
        places[i] = std::move(inArea);
    }
}

// For two areas the calls return true, then false; the second one populates the last area and also
// finishes the map. With no area the first call goes straight to the finish. Stop at the first
// false, as a further call would limit and shuffle again.
bool Population::HideNext() {
    if (next < areas.size()) {
        HideItems(map, areas[next], places[next]);
        AddOthers(areas[next]);
        areas[next].Set<AreaComplete>(false);
        if (++next < areas.size()) return true;
    }
    const GameModeData& mode = ModeOf(map);
    // Limiting comes first, so that the shuffle exchanges only items that can still be found.
    if (mode.UseInteractableItemsLimit) LimitItems(mode.InteractableItemsLimit, random);
    ShuffleMap(map);
    return false;
}
