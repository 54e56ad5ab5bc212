// What analytics hears of the maps that are played: where each was opened, what was found and how it ended.
#pragma once

#include <string>

#include "ecs/reactive.h"
#include "ecs/row.h"

struct LoadMapTrackingInfo;
struct MapData;

// The last map keeps it until the next one is opened.
struct LevelTrackingInfo {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "LevelTrackingInfo", .Unique = true};

    int LevelNumber = -1, LevelId = 0;  // on its progression, from 1; of the world
    std::string ProgressionId;          // "12_3": level 12, played for the third time
    std::string Progression, LevelType, MapName;
    std::string LevelStartLocation, UnlockType;  // from where it was opened, and what had unlocked it
    int GivenSeconds = 0;

    // Since it was opened.
    int UnlockedAreas = 0, CollectedItems = 0, CollectedGroups = 0;
    bool HasStarted = false;  // and not ended
};

std::string LevelLocation(const LevelTrackingInfo& level);  // "{oldtown}_{classic}_{12_3}"

void SetupLevelTrackingInfo(const MapData& map, const LoadMapTrackingInfo& opened);

// Calls SetupLevelTrackingInfo for each map that is opened.
class SetupLevelTrackingSystem : public Reactive {
public:
    SetupLevelTrackingSystem();
};

class TrackLevelStartSystem : public Reactive {
public:
    TrackLevelStartSystem();
};

// An area that opens is a new start on the same map.
class TrackUnlockedAreaSystem : public Reactive {
public:
    TrackUnlockedAreaSystem();
};

class TrackCollectSystem : public Reactive {
public:
    TrackCollectSystem();
};

// Before the counters of the round begin anew.
class TrackLevelEndSystem : public Reactive {
public:
    TrackLevelEndSystem();
};
