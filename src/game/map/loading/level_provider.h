// Turns the wish for a map into a map on the screen, and takes it away again.
#pragma once

#include <filesystem>
#include <optional>
#include <string>

#include "base/tasks/task.h"
#include "engine/draw/loaded_pictures.h"
#include "engine/scene/object.h"
#include "game/map/map_records.h"

struct AreaData;
struct WorldData;

class LevelProvider {
public:
    // Seconds for which the old map stays visible, until the next screen covers it.
    static constexpr double ScreenCovers = 0.35;

    // A player who has never been home begins with a map.
    void Initialise();

    // One at a time: while a map is being loaded, others are refused.
    void LoadMap(const LoadMapRequest& request);

    // From 0 to 1. A load that failed stays until the player tries again or leaves.
    float Progress() const;
    bool HasFailed() const { return hasFailed; }
    void TryAgain();

    // Also gives up a load that is under way.
    void UnloadCurrentMap();

    // The game ends: all that belongs to the map goes while its entities are still there.
    void TearDown();

    // Of the map in play: what happens on it later starts here, and never wakes up on another one.
    Scope& MapLife() { return mapLife; }

private:
    Task<> Run(Scope& load);
    Task<> Load(Scope& load);
    std::optional<PrefetchedPictures> Prefetch(const WorldData& world) const;
    Task<> FetchContent(Scope& load, const WorldData& world);
    Task<> BuildArea(Scope& load, const AreaData& area, int unlockedBy);
    Task<> Unload(Scope& until, bool isCovered);
    Task<> ClearMap(Scope& until);
    void ShowMap(const MapData& map);
    void Finish(const MapData& map);

    Scope life{"levels"};
    Scope load{"load of a map", life}, mapLife{"map in play", life};
    LoadMapRequest request;                  // of the last load
    std::filesystem::path content;           // of its world
    std::optional<LoadedPictures> pictures;  // of one world: two at once would be too much for a phone
    ObjectRef borderClouds;
    int areasToBuild = 0, areasBuilt = 0;
    bool hasFailed = false;
};
