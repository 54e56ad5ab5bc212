// What completing a map has unlocked, and what can be played next.
#pragma once

#include <vector>

struct GameModeData;
struct MapData;
struct WorldData;

struct AfterMap {
    const WorldData* World = nullptr;        // the unlocked world; null after the last one
    const MapData* Next = nullptr;           // the map to play next; null to go home
    const MapData* Hunt = nullptr;           // a harder map of the same world; null if not offered
    std::vector<const GameModeData*> Modes;  // the unlocked modes, if no world was unlocked
};
AfterMap OpenedBy(const MapData& completed);

// One map for each other mode of the same world that should be suggested.
std::vector<const MapData*> OtherModesToPlay(const MapData& completed);
