// What a page of maps shows: one entry for each world.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "base/records/asset_ref.h"
#include "ecs/row.h"
#include "game/model/menus/page_rules.h"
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
    std::string TabTitle;  // a text key
    AssetRef<Picture> TabSprite;
    std::string LevelsPanelTemplate = "HomeLevelsPanel";  // or another with Class=HomeLevelsPanel and other cards
    bool IsPremium = false;
    std::vector<HomeLevelTabElementData> LevelsData;

    // A card stands for the world's classic map of that progression, whatever the mode.
    void AddLevels(const std::vector<const WorldData*>& worlds, const GameModeData* mode, ProgressionType type);
    HomeLevelTabElementData& AddLevel(const WorldData& world, const GameModeData* mode, ProgressionType type,
                                      CustomHomeLevelData custom = {});

    // The entry to play next: the first unlocked one that is not completed, or else the last.
    const HomeLevelTabElementData* Current() const;
};

// A section of the Home page, with a round button at the left of the strip.
struct HomeSection {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "HomeSection"};
    std::string Id;
    int Order = 0;
    std::function<HomeLevelTabSectionData()> Data;
    PageRules Rules = {};
    std::function<void()> OnOpened = {};  // called whenever it is shown open, for example to end its news
};

void AddHomeSection(HomeSection section);
std::vector<HomeSection> ShownHomeSections();  // in display order
