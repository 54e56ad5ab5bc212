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
struct Picture;

// The maps of one mode.
struct MapSelectionCategory {
    std::string Name;  // in the file, the key of a text
    AssetRef<Picture> Icon;
    std::string Info = "Editor.MapsCount";  // the key of a text, which is given the number of maps as ${count}
    std::string Mode;                       // the key of its record

    std::vector<const MapData*> GetAllMaps() const;
};

struct LevelEditorConfig {
    AssetRef<MapData> DefaultMap;
    AssetRef<Object> ItemSpawnerTemplate;      // the marker of an item
    AssetRef<Object> CollectableViewTemplate;  // holds an item's own template
    std::vector<MapSelectionCategory> MapSelectionCategories;
    AssetRef<MaskListData> MaskList;  // a new mask has the first shape
    AssetRef<ItemData> GenericItemData;
};

// The configured categories with their names in the current language, followed by one for each other mode that has
// maps with stored designs.
std::vector<MapSelectionCategory> MapSelectionCategories();
const MapData* FindMapById(std::string_view id);        // null where there is none
const MaskData* FindMaskDataById(std::string_view id);  // in MaskList; null where there is none

template <class F>
void Fields(F& f, MapSelectionCategory& c) {
    f("Name", c.Name);
    f("Icon", c.Icon);
    f("Info", c.Info);
    f("Mode", c.Mode);
}

template <class F>
void Fields(F& f, LevelEditorConfig& c) {
    f("DefaultMap", c.DefaultMap);
    f("ItemSpawnerTemplate", c.ItemSpawnerTemplate);
    f("CollectableViewTemplate", c.CollectableViewTemplate);
    f("MapSelectionCategories", c.MapSelectionCategories);
    f("MaskList", c.MaskList);
    f("GenericItemData", c.GenericItemData);
}
