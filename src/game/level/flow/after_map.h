// What a completed map leads on to.
#pragma once

#include <vector>

struct GameModeData;
struct MapData;
struct WorldData;

struct AfterMap {
    const WorldData* World = nullptr;        // that has opened; null behind the last one
    const MapData* Next = nullptr;           // to be played now; null where the way leads home
    const MapData* Hunt = nullptr;           // the same world again, better hidden; null where it is not offered
    std::vector<const GameModeData*> Modes;  // that have opened, where no world has
};
AfterMap OpenedBy(const MapData& completed);

// The other modes of its world that are worth a try: one map for each.
std::vector<const MapData*> OtherModesToPlay(const MapData& completed);
