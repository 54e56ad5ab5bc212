// A filter for systems that clean up after a mode, whichever way the player leaves it:
//
//   Reactive(Added<HomeRequest>() | Added<MapLoadStarted>(),
//            [](GameEntity request) { return LeavesMode(GameMode::Pvp, request); }, Clean)
#pragma once

#include "game/level/navigation/home_records.h"
#include "game/map/map_records.h"

// Whether the request leads home, or to a map of another mode. A request whose entity has ended led home.
inline bool LeavesMode(GameMode mode, GameEntity request) {
    const MapLoadStarted* load = request ? request.Find<MapLoadStarted>() : nullptr;
    return !load || load->Mode != mode;
}
