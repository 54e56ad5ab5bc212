/*
 * Picks the mode of a map: the override first, then its own, else a default one.
 */
#include "game/content/world_data.h"

#include "game/content/game_mode_data.h"

const GameModeData& ModeOf(const MapData& map) {
    // Static, so that the returned reference outlives the call.
    static const GameModeData plain;
    if (map.GameModeOverride) return *map.GameModeOverride;
    return map.GameMode ? *map.GameMode : plain;
}
