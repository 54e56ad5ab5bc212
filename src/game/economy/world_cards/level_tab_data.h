// What a page of maps shows: one entry for each world.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "base/records/asset_ref.h"
#include "game/model/modes/game_mode.h"

struct GameModeData;
struct Picture;
struct WorldData;

// Overrides for an entry that does not simply start a world's map.
struct CustomHomeLevelData {
    std::function<void()> StartLevelAction;
    AssetRef<Picture> LevelIconRef;
    std::string WorldNameOverride;
};

struct HomeLevelTabElementData {
    const WorldData* World = nullptr;
    const GameModeData* GameMode = nullptr;
    ::ProgressionType ProgressionType = {};
    CustomHomeLevelData CustomData;

    // These refer to the world's classic map.
    bool IsStarted() const;
    bool IsCompleted() const;
    bool IsUnlocked() const;
};

struct HomeLevelTabSectionData {
    std::string TabTitle;
    AssetRef<Picture> TabSprite;
    std::string LevelsPanelTemplate;
    bool IsPremium = false;
    std::vector<HomeLevelTabElementData> LevelsData;

    void AddLevels(const std::vector<const WorldData*>& worlds, const GameModeData* mode, ProgressionType type);
    HomeLevelTabElementData& AddLevel(const WorldData& world, const GameModeData* mode, ProgressionType type,
                                      CustomHomeLevelData custom = {});

    // The entry to play next: the first unlocked one that is not completed, or else the last.
    const HomeLevelTabElementData* Current() const;
};
