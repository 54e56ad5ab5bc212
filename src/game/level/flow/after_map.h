// What can be played after a map was completed.
#pragma once

#include <vector>

struct MapData;
struct WorldData;

struct AfterMap {
    const WorldData* World = nullptr;   // the next world of the road; null once all are completed
    const MapData* Next = nullptr;      // the map to play next; null to go home
    const MapData* Hunt = nullptr;      // a harder map of the same world; null if not offered
    std::vector<const MapData*> Modes;  // if there is no world: the maps of the modes that were unlocked here
};
AfterMap OpenedBy(const MapData& completed);

// One map for each other mode of the same world that should be suggested.
std::vector<const MapData*> OtherModesToPlay(const MapData& completed);
