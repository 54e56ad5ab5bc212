// Worlds, their maps and the maps' areas. The player's progress is in world_progress.h.
#pragma once

#include "base/containers/grid.h"
#include "base/records/asset_ref.h"
#include "base/records/raw_json.h"

#include <memory>
#include <string>
#include <vector>

struct AreaScenery;
struct PreWarmDownloadGroup;
struct GameModeData;
struct ItemData;
struct ItemListData;
struct LevelContentData;
struct MapData;
class Object;
struct Picture;
struct ProductData;

// One illustrated place: a card on the home screen.
struct WorldData {
    AssetRef<PreWarmDownloadGroup> DownloadConfig;  // null if it is bundled with the app
    std::string Id;                                 // used in saved keys
    int TrackingId = 0;
    AssetRef<Picture> IconRef;
    std::string Name;
    AssetRef<ProductData> UnlockProduct;
    std::vector<AssetRef<MapData>> Maps;  // one for each mode, and for each variant; see also ActiveMapsOf
};

// The playable part of an area, if not all of it is played, as a rectangle in coordinates from 0 to 1.
struct AreaSegmentData {
    Rect AreaSegment;
};

struct AreaData {
    std::string Id;  // unique in its map; used in saved keys
    AssetRef<Picture> AreaPreviewAtlasRef;
    AssetRef<AreaScenery> AreaTemplateRef;
    AssetRef<Object> ExtraScenery;  // optional: a thing placed at its centre, such as the signs of a sponsor
    GridPoint GridPosition;         // rows grow downwards
    bool IsPlayable = true;         // otherwise it is only scenery
    std::vector<AssetRef<AreaData>> AreaDependencies;  // shown whenever this one is
    bool IsAreaSegmented = false;
    AssetRef<AreaSegmentData> AreaSegment;
};

std::string TextKey(const WorldData& world);  // of its name
std::string TextKey(const AreaData& area);
// The map's own name in the player's language, or empty: the text "Trovara.Maps.<Id>.Name", else MapNameOverride.
std::string LocalizedNameOverride(const MapData& map);

// The area's centre in the world. The master configuration defines the size of an area.
Vec2 PositionOf(const AreaData& area);

// Whether its GridPosition is within the limits of a map. Clouds are laid along the whole width of a map.
bool IsOnGrid(const AreaData& area);

// One of the alternative designs of a map; level_design.h tells what its JSON holds.
struct LevelDesignInfo {
    RawJson LevelContentJson;
    mutable std::shared_ptr<const LevelContentData> Content;  // parsed on first use by level_variants.h
};
// The level designs for a mode in which a level hides only one kind of item.
struct ItemExclusiveLevelDesignInfo {
    std::string ItemId;
    std::vector<LevelDesignInfo> LevelDesignVariants;
};

// A world as it is played in one mode.
struct MapData {
    std::string Id;  // used in saved keys
    std::string MapNameOverride;
    AssetRef<Picture> MapIconOverrideRef;
    AssetRef<GameModeData> GameMode;  // as authored; ModeOf(map) includes a load's override
    AssetRef<::WorldData> WorldData;
    std::vector<AssetRef<AreaData>> Areas;  // the first is where play starts
    AssetRef<ItemListData> ItemsRef;

    AssetRef<MapData> LevelVariantsReference;  // uses that map's designs instead of the two lists below
    std::vector<ItemExclusiveLevelDesignInfo> ItemExclusiveLevelDesigns;
    std::vector<LevelDesignInfo> LevelDesignVariants;

    mutable const GameModeData* GameModeOverride = nullptr;  // set by the current load; never authored
};

// The mode in which the map is currently played, or default rules if it has none.
const GameModeData& ModeOf(const MapData& map);
// The same for a load that may override the mode.
const GameModeData& ModeOf(const MapData& map, const GameModeData* gameModeOverride);
// The items that the map is made for: the mode's own list, or else the map's. Null if there is neither.
const ItemListData* ItemListOf(const MapData& map);
// The item that a design of the map names: from its list, or else from those that any map may hide. Null if there is
// none.
const ItemData* FindItem(const MapData& map, std::string_view id);
std::vector<const ItemData*> ItemsForAnyMap();

struct MapListData {
    std::vector<AssetRef<MapData>> Maps;
};

template <class F>
void Fields(F& f, WorldData& w) {
    f("DownloadConfig", w.DownloadConfig);
    f("Id", w.Id);
    f("TrackingId", w.TrackingId);
    f("IconRef", w.IconRef);
    f("Name", w.Name);
    f("UnlockProduct", w.UnlockProduct);
    f("Maps", w.Maps);
}
template <class F>
void Fields(F& f, AreaSegmentData& s) {
    f("AreaSegment", s.AreaSegment);
}
template <class F>
void Fields(F& f, AreaData& a) {
    f("Id", a.Id);
    f("AreaPreviewAtlasRef", a.AreaPreviewAtlasRef);
    f("AreaTemplateRef", a.AreaTemplateRef);
    f("ExtraScenery", a.ExtraScenery);
    f("GridPosition", a.GridPosition);
    f("IsPlayable", a.IsPlayable);
    f("AreaDependencies", a.AreaDependencies);
    f("IsAreaSegmented", a.IsAreaSegmented);
    f("AreaSegment", a.AreaSegment);
}
template <class F>
void Fields(F& f, LevelDesignInfo& d) {
    f("LevelContentJson", d.LevelContentJson);
}
template <class F>
void Fields(F& f, ItemExclusiveLevelDesignInfo& d) {
    f("ItemId", d.ItemId);
    f("LevelDesignVariants", d.LevelDesignVariants);
}
template <class F>
void Fields(F& f, MapData& m) {
    f("Id", m.Id);
    f("MapNameOverride", m.MapNameOverride);
    f("MapIconOverrideRef", m.MapIconOverrideRef);
    f("GameMode", m.GameMode);
    f("WorldData", m.WorldData);
    f("Areas", m.Areas);
    f("ItemsRef", m.ItemsRef);
    f("LevelVariantsReference", m.LevelVariantsReference);
    f("ItemExclusiveLevelDesigns", m.ItemExclusiveLevelDesigns);
    f("LevelDesignVariants", m.LevelDesignVariants);
}
template <class F>
void Fields(F& f, MapListData& l) {
    f("Maps", l.Maps);
}
