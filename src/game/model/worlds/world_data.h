// Worlds, their maps and the maps' areas. What the player has done there: world_progress.h.
#pragma once

#include "base/containers/grid.h"
#include "base/records/asset_ref.h"
#include "base/records/raw_json.h"

#include <memory>
#include <string>
#include <vector>

struct AreaScenery;
struct ContentPackage;
struct GameModeData;
struct ItemListData;
struct LevelContentData;
struct MapData;
struct MapProductData;
struct Picture;

// One illustrated place: a card on the home screen.
struct WorldData {
    AssetRef<ContentPackage> DownloadConfig;  // none: it came with the app
    std::string Id;                           // saves name it
    int TrackingId = 0;
    AssetRef<Picture> IconRef;
    std::string Name;
    AssetRef<MapProductData> UnlockProduct;
    std::vector<AssetRef<MapData>> Maps;  // one for each mode, and for each variant of a mode
};

// The part of an area that takes part in play, where it is not all of it: a rectangle from 0 to 1.
struct AreaSegmentData {
    Rect AreaSegment;
};

struct AreaData {
    std::string Id;  // unique in its map; saves name it
    AssetRef<Picture> AreaPreviewAtlasRef;
    AssetRef<AreaScenery> AreaTemplateRef;
    GridPoint GridPosition;                            // rows grow downwards
    bool IsPlayable = true;                            // else it is only looked at
    std::vector<AssetRef<AreaData>> AreaDependencies;  // shown whenever this one is
    bool IsAreaSegmented = false;
    AssetRef<AreaSegmentData> AreaSegment;
};

std::string TextKey(const WorldData& world);  // of its name
std::string TextKey(const AreaData& area);

// Of its middle, in the world. The master configuration says how large an area is.
Vec2 PositionOf(const AreaData& area);

// Whether its GridPosition is within the limits of a map. Clouds are laid along the whole width of a map.
bool IsOnGrid(const AreaData& area);

// One of the alternative designs of a map; level_design.h tells what its JSON holds.
struct LevelDesignInfo {
    RawJson LevelContentJson;
    mutable std::shared_ptr<const LevelContentData> Content;  // read when first asked for: level_variants.h
};
// Those of a mode in which a level hides one kind of item only.
struct ItemExclusiveLevelDesignInfo {
    std::string ItemId;
    std::vector<LevelDesignInfo> LevelDesignVariants;
};

// A world as it is played in one mode.
struct MapData {
    std::string Id;  // saves name it
    std::string MapNameOverride;
    AssetRef<Picture> MapIconOverrideRef;
    AssetRef<GameModeData> GameMode;  // as authored; ModeOf(map) also knows what a load imposes
    AssetRef<::WorldData> WorldData;
    std::vector<AssetRef<AreaData>> Areas;  // the first is where play starts
    AssetRef<ItemListData> ItemsRef;

    AssetRef<MapData> LevelVariantsReference;  // plays that map's designs; the two lists below are then not read
    std::vector<ItemExclusiveLevelDesignInfo> ItemExclusiveLevelDesigns;
    std::vector<LevelDesignInfo> LevelDesignVariants;

    mutable const GameModeData* GameModeOverride = nullptr;  // what the load in play imposes; never authored
};

// The rules by which the map is played now. Plain ones where it names none.
const GameModeData& ModeOf(const MapData& map);

struct MapListData {
    std::vector<AssetRef<MapData>> Maps;
};

template <class F>
void Fields(F& f, WorldData& w) {
    f("DownloadConfig", w.DownloadConfig), f("Id", w.Id), f("TrackingId", w.TrackingId), f("IconRef", w.IconRef);
    f("Name", w.Name), f("UnlockProduct", w.UnlockProduct), f("Maps", w.Maps);
}
template <class F>
void Fields(F& f, AreaSegmentData& s) {
    f("AreaSegment", s.AreaSegment);
}
template <class F>
void Fields(F& f, AreaData& a) {
    f("Id", a.Id), f("AreaPreviewAtlasRef", a.AreaPreviewAtlasRef), f("AreaTemplateRef", a.AreaTemplateRef);
    f("GridPosition", a.GridPosition), f("IsPlayable", a.IsPlayable), f("AreaDependencies", a.AreaDependencies);
    f("IsAreaSegmented", a.IsAreaSegmented), f("AreaSegment", a.AreaSegment);
}
template <class F>
void Fields(F& f, LevelDesignInfo& d) {
    f("LevelContentJson", d.LevelContentJson);
}
template <class F>
void Fields(F& f, ItemExclusiveLevelDesignInfo& d) {
    f("ItemId", d.ItemId), f("LevelDesignVariants", d.LevelDesignVariants);
}
template <class F>
void Fields(F& f, MapData& m) {
    f("Id", m.Id), f("MapNameOverride", m.MapNameOverride), f("MapIconOverrideRef", m.MapIconOverrideRef);
    f("GameMode", m.GameMode), f("WorldData", m.WorldData), f("Areas", m.Areas), f("ItemsRef", m.ItemsRef);
    f("LevelVariantsReference", m.LevelVariantsReference);
    f("ItemExclusiveLevelDesigns", m.ItemExclusiveLevelDesigns), f("LevelDesignVariants", m.LevelDesignVariants);
}
template <class F>
void Fields(F& f, MapListData& l) {
    f("Maps", l.Maps);
}
