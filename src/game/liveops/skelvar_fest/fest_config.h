// What can be tuned of SkelvarFest, the race against five simulated opponents for an entry fee.
#pragma once

#include <algorithm>
#include <string>
#include <vector>

#include "base/math/curve.h"
#include "base/records/asset_ref.h"

struct GameModeData;
struct ItemListData;
struct MapData;
struct Picture;
struct ProductData;

struct SkelvarFestMapConfig {
    AssetRef<::MapData> MapData;
    AssetRef<::ProductData> ProductData;  // sells the world that the map shows; optional

    bool operator==(const SkelvarFestMapConfig& other) const {
        return MapData.Key == other.MapData.Key && ProductData.Key == other.ProductData.Key;
    }
};

// A theme.
struct SkelvarFestItemConfig {
    std::string FriendlyName;  // in English, for analytics
    std::string NameKey;       // of the text that players see
    AssetRef<Picture> CharacterSprite;
    AssetRef<ItemListData> ItemListDataRef;
};

struct SkelvarFestConfig {
    bool IsEnabled = false;
    int UnlockAfterItemsCollectedCount = 0;
    // Numbers separated by commas. They are no CommaList, because an entry that does not parse counts as 0 here.
    std::string TierEntryCoinCosts, RankRewardsMultipliers;
    int EventIntervalSeconds = 0;  // events end on its multiples in Unix time
    int MaxItemCountPerMap = 0;    // the goal of a race

    int FakePlayerBaseCountMin = 0, FakePlayerBaseCountMax = 0, FakePlayerVariancePerRefresh = 0;
    float MatchmakingMinPlayerFindSeconds = 0, MatchmakingMaxPlayerFindSeconds = 0;

    int AICollectionMinSeconds = 0, AICollectionMaxSeconds = 0;
    float AIStrengthMinMultiplier = 1, AIStrengthMaxMultiplier = 1;
    Curve AICollectionSpeedChangeAccordingToPlayer;       // by the opponent's lead in items
    Curve AICollectionSpeedChangeAccordingToMapProgress;  // by the opponent's share of the goal

    AssetRef<GameModeData> SkelvarFestGameModeData;
    // Each of these needs more entries than there are tiers, so that a new event can differ from all stored ones.
    std::vector<SkelvarFestMapConfig> AvailableMapConfigs;
    std::vector<SkelvarFestItemConfig> AvailableItemConfigs;
    std::vector<Color> EventColors;
};

template <class F>
void Fields(F& f, SkelvarFestMapConfig& m) {
    f("MapData", m.MapData);
    f("ProductData", m.ProductData);
}
template <class F>
void Fields(F& f, SkelvarFestItemConfig& i) {
    f("FriendlyName", i.FriendlyName);
    f("NameKey", i.NameKey);
    f("CharacterSprite", i.CharacterSprite);
    f("ItemListDataRef", i.ItemListDataRef);
}
template <class F>
void Fields(F& f, SkelvarFestConfig& c) {
    f("IsEnabled", c.IsEnabled).Remote();
    f("UnlockAfterItemsCollectedCount", c.UnlockAfterItemsCollectedCount).Remote();
    f("TierEntryCoinCosts", c.TierEntryCoinCosts).Remote().NotNegative();
    f("RankRewardsMultipliers", c.RankRewardsMultipliers).Remote().NotNegative();
    f("EventIntervalSeconds", c.EventIntervalSeconds).Remote().Positive();
    f("MaxItemCountPerMap", c.MaxItemCountPerMap).Remote();
    f("FakePlayerBaseCountMin", c.FakePlayerBaseCountMin);
    f("FakePlayerBaseCountMax", c.FakePlayerBaseCountMax);
    f("FakePlayerVariancePerRefresh", c.FakePlayerVariancePerRefresh);
    f("MatchmakingMinPlayerFindSeconds", c.MatchmakingMinPlayerFindSeconds);
    f("MatchmakingMaxPlayerFindSeconds", c.MatchmakingMaxPlayerFindSeconds);
    f("AICollectionMinSeconds", c.AICollectionMinSeconds);
    f("AICollectionMaxSeconds", c.AICollectionMaxSeconds);
    f("AIStrengthMinMultiplier", c.AIStrengthMinMultiplier);
    f("AIStrengthMaxMultiplier", c.AIStrengthMaxMultiplier);
    f("AICollectionSpeedChangeAccordingToPlayer", c.AICollectionSpeedChangeAccordingToPlayer);
    f("AICollectionSpeedChangeAccordingToMapProgress", c.AICollectionSpeedChangeAccordingToMapProgress);
    f("SkelvarFestGameModeData", c.SkelvarFestGameModeData);
    f("AvailableMapConfigs", c.AvailableMapConfigs);
    f("AvailableItemConfigs", c.AvailableItemConfigs);
    f("EventColors", c.EventColors);
}

// An index that is too large gives the last entry, since the lists may have become shorter since it was saved.
template <class T>
const T& EntryAt(const std::vector<T>& list, int index) {
    return list.at(static_cast<std::size_t>(std::max(std::min(index, static_cast<int>(list.size()) - 1), 0)));
}
