// The restaurants of the journey with their days, dishes and customers: content/config/JourneyMode.json.
#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "base/containers/ordered_map.h"
#include "base/records/asset_ref.h"
#include "base/text/comma_list.h"

class View;
struct ItemData;
struct MapData;
struct Picture;

// One day.
struct JourneyModeLevelConfig {
    int Duration = 0;            // in seconds
    int TotalItemCount = 0;      // how many of the map's items stay for the day
    int ItemCollectionGoal = 0;  // portions to serve
    bool NewItemUnlock = false;
    AssetRef<ItemData> Item;  // the dish that joins on this day
    int RandomSeed = 0;
    bool GenerateSeedRandomly = false;
    int MaxSeed = 1;              // a drawn seed is below this
    float CustomerPatience = 30;  // in seconds
    std::vector<int> StarsUpTo;   // the score that each star needs, ascending
};

// The days of one restaurant.
struct JourneyModeLevelDesignData {
    std::vector<JourneyModeLevelConfig> LevelConfig;

    // The id of each dish that joins later, with the index of its day.
    std::vector<std::pair<std::string, int>> GetItemUnlockData() const;
};

struct JourneyModeItemUpgradeCoinsData {
    int PricePerPortion = 0;
    int RequiredCoinsToUpgrade = 0;  // to reach this level
};
struct JourneyModeItemUpgradeData {
    static constexpr int Levels = 3;

    AssetRef<ItemData> Item;
    int MapIndex = 0;                                        // the restaurant whose list of upgrades shows it
    std::vector<JourneyModeItemUpgradeCoinsData> CoinsData;  // one for each level
};

struct JourneyCustomerData {
    std::string CustomerName;  // a text key
    AssetRef<Picture> CustomerSprite;
    float PatienceMultiplier = 1;

    // Read and shown, but without an effect.
    float Rarity = 1;
};
struct JourneyCustomerDataList {
    std::vector<JourneyCustomerData> DefaultCustomerDatas;
    OrderedMap<int, JourneyCustomerData> LevelJourneyCustomerDataDictionary;  // by the overall day on which they join

    std::vector<const JourneyCustomerData*> GetUnlockedJourneyCustomerDatas(int currentLevel) const;
};

struct MapJourneyData {
    AssetRef<MapData> Map;  // its MapNameOverride is the name that analytics reports
    bool IsComingSoon = false;
    std::string RestaurantNameForUser;  // a text key
};
struct JourneyModeSingleMapViewData {
    AssetRef<Picture> Sprite;
    MapJourneyData MapData;
};

// A cost for each restaurant. The last one repeats, and an empty list makes all of them free.
struct JourneyCosts : CommaList {
    int Of(int mapIndex) const;
};
bool FromText(std::string_view text, JourneyCosts& costs);

struct JourneyModeConfig {
    bool IsEnabled = false;
    std::vector<JourneyModeSingleMapViewData> AllJourneyMapViews;  // the last one is "coming soon"
    int AmountOfItemsToFeatureUnlock = 0;
    int AmountOfItemsToCollectForAnnouncementPopup = 0;  // after the unlock
    ::JourneyCustomerDataList JourneyCustomerDataList;
    std::vector<JourneyModeLevelDesignData> LevelDesignData;  // in the order of AllJourneyMapViews
    AssetRef<View> DoorTemplate;
    float GoalPopupDurationInSeconds = 0;
    int TimeoutFailSecondsToAdd = 0;
    int AdFreeSecondsForJourneyMode = 0;
    JourneyCosts LevelUnlockCoinCosts, LevelUnlockStarCosts;
    std::vector<JourneyModeItemUpgradeData> ItemUpgradeData;
    int JourneyModeVersion = 0;  // 1 has stars, coins and upgrades

    // The entry of that restaurant, or else the dish's first one; null if it has none.
    const JourneyModeItemUpgradeData* UpgradesOf(const ItemData& dish, int restaurant) const;
};

// A dish's picture in the interface. Unlike its icon, it is also there while another restaurant is loaded.
std::string DishPicture(const ItemData& dish);

template <class F>
void Fields(F& f, JourneyModeLevelConfig& d) {
    f("Duration", d.Duration);
    f("TotalItemCount", d.TotalItemCount);
    f("ItemCollectionGoal", d.ItemCollectionGoal);
    f("NewItemUnlock", d.NewItemUnlock);
    f("Item", d.Item);
    f("RandomSeed", d.RandomSeed);
    f("GenerateSeedRandomly", d.GenerateSeedRandomly);
    f("MaxSeed", d.MaxSeed);
    f("CustomerPatience", d.CustomerPatience);
    f("StarsUpTo", d.StarsUpTo);
}
template <class F>
void Fields(F& f, JourneyModeLevelDesignData& d) {
    f("LevelConfig", d.LevelConfig);
}
template <class F>
void Fields(F& f, JourneyModeItemUpgradeCoinsData& c) {
    f("PricePerPortion", c.PricePerPortion);
    f("RequiredCoinsToUpgrade", c.RequiredCoinsToUpgrade);
}
template <class F>
void Fields(F& f, JourneyModeItemUpgradeData& u) {
    f("Item", u.Item);
    f("MapIndex", u.MapIndex);
    f("CoinsData", u.CoinsData);
}
template <class F>
void Fields(F& f, JourneyCustomerData& c) {
    f("CustomerName", c.CustomerName);
    f("CustomerSprite", c.CustomerSprite);
    f("PatienceMultiplier", c.PatienceMultiplier);
    f("Rarity", c.Rarity);
}
template <class F>
void Fields(F& f, JourneyCustomerDataList& l) {
    f("DefaultCustomerDatas", l.DefaultCustomerDatas);
    f("LevelJourneyCustomerDataDictionary", l.LevelJourneyCustomerDataDictionary);
}
template <class F>
void Fields(F& f, MapJourneyData& m) {
    f("Map", m.Map);
    f("IsComingSoon", m.IsComingSoon);
    f("RestaurantNameForUser", m.RestaurantNameForUser);
}
template <class F>
void Fields(F& f, JourneyModeSingleMapViewData& v) {
    f("Sprite", v.Sprite);
    f("MapData", v.MapData);
}
template <class F>
void Fields(F& f, JourneyModeConfig& c) {
    f("IsEnabled", c.IsEnabled).Remote();
    f("AllJourneyMapViews", c.AllJourneyMapViews);
    f("AmountOfItemsToFeatureUnlock", c.AmountOfItemsToFeatureUnlock).Remote();
    f("AmountOfItemsToCollectForAnnouncementPopup", c.AmountOfItemsToCollectForAnnouncementPopup).Remote();
    f("JourneyCustomerDataList", c.JourneyCustomerDataList);
    f("LevelDesignData", c.LevelDesignData);
    f("DoorTemplate", c.DoorTemplate);
    f("GoalPopupDurationInSeconds", c.GoalPopupDurationInSeconds);
    f("TimeoutFailSecondsToAdd", c.TimeoutFailSecondsToAdd).Remote().Positive();
    f("AdFreeSecondsForJourneyMode", c.AdFreeSecondsForJourneyMode).Remote();
    f("LevelUnlockCoinCosts", c.LevelUnlockCoinCosts).Remote();
    f("LevelUnlockStarCosts", c.LevelUnlockStarCosts).Remote();
    f("ItemUpgradeData", c.ItemUpgradeData);
    f("JourneyModeVersion", c.JourneyModeVersion).Remote();
}
