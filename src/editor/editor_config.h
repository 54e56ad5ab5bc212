// content/config/LevelEditor.json, and the lists of maps that the editor offers.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "base/records/asset_ref.h"

class Object;
struct GameModeData;
struct ItemData;
struct MapData;
struct MaskData;
struct MaskListData;

struct LevelEditorConfig {
    AssetRef<MapData> DefaultMap;
    AssetRef<Object> ItemSpawnerTemplate;      // the marker of an item
    AssetRef<Object> CollectableViewTemplate;  // holds an item's own template
    AssetRef<MaskListData> MaskList;           // a new mask has the first shape
    AssetRef<ItemData> GenericItemData;
};

// The maps of one mode.
struct MapSelectionCategory {
    std::string Name, Icon, Info;
    const GameModeData* Mode = nullptr;

    std::vector<const MapData*> GetAllMaps() const;
};

// One for each mode that has maps with stored designs.
std::vector<MapSelectionCategory> MapSelectionCategories();
const MapData* FindMapById(std::string_view id);        // null where there is none
const MaskData* FindMaskDataById(std::string_view id);  // in MaskList; null where there is none

template <class F>
void Fields(F& f, LevelEditorConfig& c) {
    f("DefaultMap", c.DefaultMap);
    f("ItemSpawnerTemplate", c.ItemSpawnerTemplate);
    f("CollectableViewTemplate", c.CollectableViewTemplate);
    f("MaskList", c.MaskList);
    f("GenericItemData", c.GenericItemData);
}
