/*
 * Answers questions about the map in play by reading the records of the game context. Nothing is
 * kept here between calls, so an answer follows the records that exist at that moment. The mode,
 * the next area to unlock and the checks on progression all start from CurrentMap, and without a
 * map they give null or false. Loading a map and removing its objects are only asked for here, by
 * a new entity or by a mark on existing ones.
 */
#include "game/map/map_service.h"

#include <optional>

#include "app/config/config.h"
#include "ecs/value_of.h"
#include "game/map/map_queries.h"
#include "game/map/map_records.h"
#include "game/model/config/trovara_config.h"
#include "game/model/items/item_data.h"
#include "game/model/items/mask_data.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/progression/game_mode_rules.h"
#include "game/model/progression/progression_service.h"
#include "game/model/progression/world_progress.h"
#include "game/model/worlds/world_data.h"
#include "ui/texts/localization.h"

namespace {

// Starts from no rectangle at all instead of an empty one, because joining with an empty one at
// the origin would stretch the box to the origin. The empty one is returned only if there are no
// areas.
Rect BoundsOf(const auto& areas) {
    std::optional<Rect> all;
    for (const GameEntity area : areas) {
        const Rect bounds = AreaBounds(area);
        all = all ? all->Joined(bounds) : bounds;
    }
    return all.value_or(Rect{});
}

}  // namespace

const MapData* CurrentMap() { return ValueOf<MapDataRecord>(); }

const MapLoadingOptions* CurrentMapOptions() {
    const MapOptions* options = Game().Find<MapOptions>();
    return options ? &options->Value : nullptr;
}

const GameModeData* GetCurrentMode() {
    const MapData* map = CurrentMap();
    return map ? &ModeOf(*map) : nullptr;
}

bool IsPlayerOnMapOfMode(GameMode type) {
    const GameModeData* mode = GetCurrentMode();
    return mode && mode->Type == type;
}

// The custom name of the loading options wins over the map's own override, and the world's name
// comes last. The options are those stored in the game, whichever map is passed.
std::string NameInPlay(const MapData& map) {
    const MapLoadingOptions* options = CurrentMapOptions();
    if (options && !options->CustomMapName.empty()) return Localized(options->CustomMapName);
    return map.MapNameOverride.empty() ? Localized(TextKey(*map.WorldData)) : LocalizedNameOverride(map);
}

// The request keeps a pointer to the map, so the map data must outlive it.
void RequestMap(const MapData& map, std::string contextLocation, std::string unlockType) {
    Game().Create(LoadMapRequest{.MapData = &map, .TrackingInfo = {std::move(contextLocation), std::move(unlockType)}});
}

const ItemData* FindItemDataById(std::string_view id) {
    const MapItemsData* items = Game().Find<MapItemsData>();
    if (!items) return nullptr;
    const auto found = items->Value.find(id);
    return found == items->Value.end() ? nullptr : found->second;
}

const MaskData* FindMask(std::string_view id) {
    const MaskListData* all = Config<TrovaraConfig>().AllMasksData.Get();
    if (!all) return nullptr;
    for (const AssetRef<MaskData>& mask : all->Masks) {
        if (mask->Id == id) return mask.Get();
    }
    return nullptr;
}

// Groups are keyed by item id, so a second item with the same id leaves the first group as it is.
// The group points to the item, which must outlive it.
void RegisterGroup(const ItemData& item) {
    GameContext& game = Game();
    if (!game.FindBy<ObjectGroupMetaData>(item.Id)) game.Create(ObjectGroupMetaData{item.Id, &item});
}

void DestroyMapObjects(std::string_view areaId) {
    for (const GameEntity thing : Game().Group(ObjectsMatcher)) {
        const AreaId* id = thing.Find<AreaId>();
        // With an area id, objects that carry no AreaId are spared. Only the empty id reaches them
        // too.
        if (areaId.empty() || (id && id->Value == areaId)) thing.Set<Destroyed>(true);
    }
}

Rect AreaBounds(GameEntity area) {
    const AreaViewBounds* ofView = area.Find<AreaViewBounds>();
    return ofView ? ofView->Value : AuthoredAreaBounds(area);
}

Rect AuthoredAreaBounds(GameEntity area) {
    const AreaData& data = *area.Get<AreaDataRecord>().Value;
    const Rect whole = Rect::Around(area.Get<Position3>().Value.XY(), Config<TrovaraConfig>().AreaSize);
    if (!data.IsAreaSegmented) return whole;
    // The segment is given in fractions of the whole area. If the whole spans (-10, -5) to (10, 5)
    // and the segment starts at (0.5, 0) with size (0.5, 1), the result spans (0, -5) to (10, 5).
    const Rect part = data.AreaSegment->AreaSegment, all{{0, 0}, {1, 1}};
    const Vec2 from = all.Clamp(part.Min), size = all.Clamp(part.Size());
    return {whole.Min + whole.Size() * from, whole.Min + whole.Size() * (from + size)};
}

Rect PlayableAreasBounds() { return BoundsOf(Game().Group(PlayableAreaMatcher)); }
Rect UnlockedAreasBounds() { return BoundsOf(Game().Group(UnlockedAreaMatcher)); }

GameEntity NextAreaToUnlock() {
    const MapData* map = CurrentMap();
    if (!map || !ModeOf(*map).HasAreaUnlockRequirements) return {};
    // A map that was completed once is open from the start.
    if (Game().Get<MapCompletedCount>().Value > 0) return {};
    return NextUnlockableArea(FoundCount());
}

FindsGoal CurrentGoal() {
    const GameEntity next = NextAreaToUnlock();
    FindsGoal goal{FoundCount(), next ? next.Get<AreaUnlockCollectCountRequirement>().Value : ItemsCount()};
    // Both numbers count single items up to here. Halving rounds down, so a pair of which one half
    // is found does not count yet: 5 of 8 items become 2 of 4 pairs.
    if (const GameModeData* mode = GetCurrentMode(); mode && mode->HasPairGameplay) {
        goal.Found /= 2;
        goal.Needed /= 2;
    }
    return goal;
}

bool IsMainFlow() {
    const MapData* map = CurrentMap();
    return map && !IsPremium(*map->WorldData) && BelongsToMainFlow(ModeOf(*map));
}

bool HasNextWorld() {
    const MapData* map = CurrentMap();
    return map && NextUnlockableWorld(*map->WorldData, ProgressionTypeOrDefault(ModeOf(*map).Type));
}

bool IsPlayingALockedMap() {
    const MapData* map = CurrentMap();
    if (!map || !map->WorldData.Get() || Game().Has<PlayableTimeLimitedEvent>()) return false;
    const GameMode mode = ModeOf(*map).Type;
    // The place on a progression is checked first, because ProgressionTypeOrDefault gives a type
    // for a mode without one too, and its maps would then be judged by a progression they are not
    // part of.
    return PlaceOnProgressions(mode).Progression && !IsUnlocked(*map->WorldData, ProgressionTypeOrDefault(mode));
}
