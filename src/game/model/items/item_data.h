// An item that is hidden on maps.
#pragma once

#include "base/math/curve.h"
#include "base/records/asset_ref.h"

#include <string>
#include <vector>

class Object;
struct Picture;

struct ItemData {
    std::string Id;  // used by placements, groups and saved finds
    AssetRef<Picture> Icon;
    AssetRef<Object> Template;       // its sprites and collider, centred on the origin
    std::string LocName;             // part of its localization keys
    std::string TrackingOverrideId;  // reported to analytics instead of Id
    bool IsSpecialItem = false;      // never shuffled; all special items of a map are one group
    bool HideFromExclusiveItemsLevels = false;

    AssetRef<Object> CollectEffect;
    bool ApplyItemColorsOnCollectEffect = false;
    bool IsFullWhite = false;  // needs an outline on white
    Color MainItemColor;
    Gradient ItemColors;

    std::vector<std::string> JumbleCategories;
    std::string JumbleSingleItemName;

    // Read, but without an effect.
    float DarkColorsIntolerance = 0.3f;
};

// The id of a spawn point for pickups. It is not an item to find.
inline constexpr std::string_view GenericItemId = "Item_Generic";

struct ItemListData {
    std::vector<AssetRef<ItemData>> Items;
    std::vector<AssetRef<ItemListData>> ItemLists;  // each list's key can also be used as a filter
};

template <class F>
void Fields(F& f, ItemData& i) {
    f("Id", i.Id);
    f("Icon", i.Icon);
    f("Template", i.Template);
    f("LocName", i.LocName);
    f("TrackingOverrideId", i.TrackingOverrideId);
    f("IsSpecialItem", i.IsSpecialItem);
    f("HideFromExclusiveItemsLevels", i.HideFromExclusiveItemsLevels);
    f("CollectEffect", i.CollectEffect);
    f("ApplyItemColorsOnCollectEffect", i.ApplyItemColorsOnCollectEffect);
    f("IsFullWhite", i.IsFullWhite);
    f("MainItemColor", i.MainItemColor);
    f("ItemColors", i.ItemColors);
    f("DarkColorsIntolerance", i.DarkColorsIntolerance);
    f("JumbleCategories", i.JumbleCategories);
    f("JumbleSingleItemName", i.JumbleSingleItemName);
}
template <class F>
void Fields(F& f, ItemListData& l) {
    f("Items", l.Items);
    f("ItemLists", l.ItemLists);
}
