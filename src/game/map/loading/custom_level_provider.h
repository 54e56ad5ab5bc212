// Loads, shows and unloads maps.
#pragma once

#include <filesystem>
#include <optional>
#include <string>

#include "base/tasks/task.h"
#include "engine/draw/loaded_pictures.h"
#include "engine/scene/object.h"
#include "game/map/map_records.h"
#include "level_loop/level_provider.h"

struct AreaData;
struct AreaScenery;
struct WorldData;

class CustomLevelProvider : public AbstractDefaultLevelProvider {
public:
    // Seconds for which the old map stays visible, until the next screen covers it.
    static constexpr double ScreenCovers = 0.35;

    // Starts the first map for a player who has never seen the home screen.
    void Initialize() override;
    void CreateLevel(int) override {}  // maps are started by LoadMap

    // Requests are refused while another map is loading.
    void LoadMap(const LoadMapRequest& request);

    // Progress is from 0 to 1. A failed load stays until the player retries or leaves.
    float Progress() const;
    bool HasFailed() const { return hasFailed; }
    void TryAgain();

    // Also cancels a load in progress. Posts MapUnloadStarted at once, with a null map if none is in play.
    void UnloadCurrentMap();

    // Unloads the map when the game ends, while its entities still exist.
    void TearDown();

    // A scope that ends with the current map. Start delayed work here, so that it never resumes on another map.
    Scope& MapLife() { return mapLife; }

    // Applies the mode's generator and random groups to the designs that the areas have just been given.
    void AdaptDesignsToMode(const MapData& map) const;

private:
    Task<> Run(Scope& load);
    Task<> Load(Scope& load);
    std::optional<PrefetchedPictures> Prefetch(const WorldData& world) const;
    Task<> FetchContent(Scope& load, const WorldData& world);
    Task<> BuildArea(Scope& load, const AreaData& area, const std::vector<int>& requirements);
    Task<AreaScenery> ReadAreaScenery(Scope& load, const AreaData& area);  // fails if it cannot be read
    Task<> Unload(Scope& until, bool isCovered);
    Task<> ClearMap(Scope& until);
    void ShowMap(const MapData& map);
    void Finish(const MapData& map);

    Scope life{"levels"};
    Scope load{"load of a map", life}, mapLife{"map in play", life};
    LoadMapRequest request;                  // the latest request
    std::filesystem::path content;           // the content folder of its world
    std::optional<LoadedPictures> pictures;  // only one world's at a time, to save memory
    ObjectRef borderClouds;
    int areasToBuild = 0, areasBuilt = 0;
    bool hasFailed = false;
};

// Ends with the map in play.
inline Scope& MapLife() { return The<CustomLevelProvider>().MapLife(); }
