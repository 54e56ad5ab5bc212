/*
 * Works out from the saved progress what to offer after a map. OpenedBy tries the world behind the
 * completed one, then the first world still to complete, and if none is left, the modes that the
 * classic map of this world unlocks. OtherModesToPlay stays in the same world and picks one map
 * for each advertised mode. Both dereference the map's WorldData, so it must be set.
 */
#include "game/level/flow/after_map.h"

#include <algorithm>

#include "game/model/modes/game_mode_data.h"
#include "game/model/progression/game_mode_rules.h"
#include "game/model/progression/progression_service.h"
#include "game/model/progression/world_progress.h"
#include "game/model/worlds/sponsorship.h"
#include "game/model/worlds/world_data.h"

static std::vector<const MapData*> ModesOpenedOn(const WorldData& world, ProgressionType type) {
    const MapData* classic = ClassicMap(world, type);
    if (!classic) return {};  // the jumble has none
    const std::vector<const GameModeData*> unlocked = ModesUnlockedBy(*classic->GameMode);
    std::vector<const MapData*> maps;
    for (const AssetRef<MapData>& map : ActiveMapsOf(world)) {
        const GameModeData& mode = ModeOf(*map);
        const bool isHunt = IsModeOrEquivalent(mode.Type, GameMode::EliteHunt);
        if (!isHunt && std::ranges::count(unlocked, mode.Id, &GameModeData::Id) > 0) maps.push_back(map.Get());
    }
    return maps;
}

AfterMap OpenedBy(const MapData& completed) {
    const WorldData& world = *completed.WorldData;
    const GameMode mode = ModeOf(completed).Type;
    const ProgressionType type = ProgressionTypeOrDefault(mode);
    // A hunt returns before the road is looked at, so Next stays null and the player goes home.
    if (IsModeOrEquivalent(mode, GameMode::EliteHunt)) return {.World = &world};

    const WorldData* next = WorldBehind(world, type);
    // Worlds that were bought are not played in the order of the road.
    if (!next || IsModeCompleted(*next, GameMode::Classic, type)) next = FirstWorldToComplete(type);
    if (!next) return {.Modes = ModesOpenedOn(world, type)};
    AfterMap after{.World = next, .Next = ClassicMap(*next, type)};
    // This is reached only while some world remains, so completing the last one offers no hunt.
    if (IsClassicMap(completed) && IsEliteHuntFeatureUnlocked() && !IsEliteHuntComplete(world, type)) {
        after.Hunt = MapByMode(world, GameMode::EliteHunt, type);
    }
    return after;
}

std::vector<const MapData*> OtherModesToPlay(const MapData& completed) {
    std::vector<const MapData*> maps;
    // Starting with the completed mode keeps it out of the result. Each pick is added too, so a
    // second map of the same mode is skipped.
    std::vector<const GameModeData*> modes{&ModeOf(completed)};
    for (const MapData* map : PlayableMaps(*completed.WorldData, ProgressionTypeOrDefault(modes[0]->Type))) {
        const GameModeData& mode = ModeOf(*map);
        if (!mode.IsAdvertisedInMapCompletePopup || std::ranges::find(modes, &mode) != modes.end()) continue;
        modes.push_back(&mode);
        maps.push_back(map);
    }
    return maps;
}
