/*
 * Gathers the maps of the special challenges from the lists in the game's configuration. Both
 * combined results are built from the list of a single mode, so a mode whose list is missing
 * simply adds no maps to them.
 */
#include "game/model/worlds/special_levels.h"

#include "app/config/config.h"
#include "base/core/enums.h"
#include "base/core/log.h"
#include "game/model/config/trovara_config.h"
#include "game/model/worlds/world_data.h"

#include <algorithm>

static const Logger logger{"SpecialLevels"};

namespace {

// Both combined results follow this order. A mode added here also needs its case in ListOf, or it
// logs an error and adds nothing.
constexpr GameMode Challenges[] = {GameMode::SpecialBalloons, GameMode::SpecialThief, GameMode::SpecialCleanup};

const MapListData* ListOf(GameMode mode) {
    const TrovaraConfig& config = Config<TrovaraConfig>();
    switch (mode) {
        case GameMode::SpecialThief:
            return config.SpecialLevelsThief.Get();
        case GameMode::SpecialBalloons:
            return config.SpecialLevelsBalloons.Get();
        case GameMode::SpecialCleanup:
            return config.SpecialLevelsCleanup.Get();
        default:
            logger.Error("Unknown special mode {}", NameOf(mode));
            return nullptr;
    }
}

}  // namespace

std::vector<const MapData*> SpecialLevels(GameMode mode) {
    std::vector<const MapData*> maps;
    if (const MapListData* list = ListOf(mode)) {
        for (const AssetRef<MapData>& map : list->Maps) maps.push_back(map.Get());
    }
    return maps;
}

std::vector<const MapData*> AllSpecialLevels() {
    std::vector<const MapData*> all;
    for (const GameMode mode : Challenges) {
        for (const MapData* map : SpecialLevels(mode)) all.push_back(map);
    }
    return all;
}

std::vector<const MapData*> AllSpecialLevelsMixed() {
    std::vector<std::vector<const MapData*>> lists;
    std::size_t longest = 0;
    // emplace_back returns the list just stored, so one pass both keeps it and measures it.
    for (const GameMode mode : Challenges) longest = std::max(longest, lists.emplace_back(SpecialLevels(mode)).size());
    std::vector<const MapData*> mixed;
    // Lists of 2, 1 and 3 maps give three rounds: one map from each, then one from the first and
    // third, then the last of the third.
    for (std::size_t i = 0; i < longest; ++i) {
        for (const auto& list : lists) {
            if (i < list.size()) mixed.push_back(list[i]);
        }
    }
    return mixed;
}
