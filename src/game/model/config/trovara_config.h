// The section of content/config/Trovara.json that says what the game is made of: its worlds, modes and boosters. The
// other members of that file belong to features, each of which declares its own section in a *_config.h.
#pragma once

#include <string>
#include <vector>

#include "base/math/math.h"
#include "base/records/asset_ref.h"

struct ConsumableListData;
struct DefaultInventoryData;
struct GameModeData;
struct ItemData;
struct MapListData;
struct MaskListData;
struct WorldData;

struct TrovaraConfig {
    std::string VersionTextAsset;  // the name of a file

    AssetRef<DefaultInventoryData> DefaultInventory;

    Vec2 AreaSize;
    AssetRef<MaskListData> AllMasksData;

    AssetRef<ConsumableListData> AllBoosters;

    std::vector<AssetRef<GameModeData>> GameModes;

    std::vector<AssetRef<WorldData>> Worlds;
    AssetRef<MapListData> SpecialLevelsBalloons;
    AssetRef<MapListData> SpecialLevelsCleanup;
    AssetRef<MapListData> SpecialLevelsThief;
    AssetRef<MapListData> HardLevels;

    AssetRef<ItemData> GenericItemData;

    // Read and shown, but without an effect.
    AssetRef<WorldData> SpecialWorld, HardWorld;
};

template <class F>
void Fields(F& f, TrovaraConfig& c) {
    f("VersionTextAsset", c.VersionTextAsset).Under("Version");
    f("DefaultInventory", c.DefaultInventory).Under("Default Inventory");
    f("AreaSize", c.AreaSize).Under("Map Setup");
    f("AllMasksData", c.AllMasksData);
    f("AllBoosters", c.AllBoosters).Under("Boosters");
    f("GameModes", c.GameModes).Under("Game Modes");
    f("Worlds", c.Worlds).Under("Levels");
    f("SpecialWorld", c.SpecialWorld);
    f("SpecialLevelsBalloons", c.SpecialLevelsBalloons);
    f("SpecialLevelsCleanup", c.SpecialLevelsCleanup);
    f("SpecialLevelsThief", c.SpecialLevelsThief);
    f("HardWorld", c.HardWorld);
    f("HardLevels", c.HardLevels);
    f("GenericItemData", c.GenericItemData).Under("Generic Items");
}
