// Level analytics: where each map was opened, what was found and how it ended.
#pragma once

#include <string>

#include "ecs/reactive.h"
#include "ecs/row.h"

struct LoadMapTrackingInfo;
struct MapData;

// Describes the current map, and is kept until the next one is opened.
struct LevelTrackingInfo {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "LevelTrackingInfo", .Unique = true};

    int LevelNumber = -1, LevelId = 0;  // position in the progression, from 1; the world's id
    std::string ProgressionId;          // "12_3": level 12, played for the third time
    std::string Progression, LevelType, MapName;
    std::string LevelStartLocation, UnlockType;  // where it was opened, and what unlocked it
    int GivenSeconds = 0;

    // Counted since the map was opened.
    int UnlockedAreas = 0, CollectedItems = 0, CollectedGroups = 0;
    bool HasStarted = false;  // started and not yet ended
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

// Reports an unlocked area as a new level start on the same map.
class TrackUnlockedAreaSystem : public Reactive {
public:
    TrackUnlockedAreaSystem();
};

class TrackCollectSystem : public Reactive {
public:
    TrackCollectSystem();
};

// Must run before the counters of the round are reset.
class TrackLevelEndSystem : public Reactive {
public:
    TrackLevelEndSystem();
};
