// What is hidden on maps, and the lists that maps and modes draw on.
#pragma once

#include "base/math/curve.h"
#include "base/records/asset_ref.h"

#include <string>
#include <vector>

class Object;
struct Picture;

struct ItemData {
    std::string Id;  // placements, groups and saved finds name it
    AssetRef<Picture> Icon;
    AssetRef<Object> Template;       // its sprites and where it can be touched, about its middle
    std::string LocName;             // in the keys of its texts
    std::string TrackingOverrideId;  // reported in place of the id
    bool IsSpecialItem = false;      // never shuffled; all special items of a map are one group
    bool HideFromExclusiveItemsLevels = false;

    AssetRef<Object> CollectEffect;
    bool ApplyItemColorsOnCollectEffect = false;
    bool IsFullWhite = false;  // needs an outline on white
    Color MainItemColor;
    Gradient ItemColors;
    float DarkColorsIntolerance = 0.3f;

    std::vector<std::string> JumbleCategories;
    std::string JumbleSingleItemName;
};

// Stands where a map may hide pickups and the like; no item to find.
inline constexpr std::string_view GenericItemId = "Item_Generic";

struct ItemListData {
    std::vector<AssetRef<ItemData>> Items;
    std::vector<AssetRef<ItemListData>> ItemLists;  // each also filters, by its key
};

template <class F>
void Fields(F& f, ItemData& i) {
    f("Id", i.Id), f("Icon", i.Icon), f("Template", i.Template), f("LocName", i.LocName);
    f("TrackingOverrideId", i.TrackingOverrideId), f("IsSpecialItem", i.IsSpecialItem);
    f("HideFromExclusiveItemsLevels", i.HideFromExclusiveItemsLevels), f("CollectEffect", i.CollectEffect);
    f("ApplyItemColorsOnCollectEffect", i.ApplyItemColorsOnCollectEffect), f("IsFullWhite", i.IsFullWhite);
    f("MainItemColor", i.MainItemColor), f("ItemColors", i.ItemColors);
    f("DarkColorsIntolerance", i.DarkColorsIntolerance), f("JumbleCategories", i.JumbleCategories);
    f("JumbleSingleItemName", i.JumbleSingleItemName);
}
template <class F>
void Fields(F& f, ItemListData& l) {
    f("Items", l.Items), f("ItemLists", l.ItemLists);
}
