// What can be tuned of the duel: its maps, its simulated opponents, its prizes and its weekend.
#pragma once

#include <string>
#include <vector>

#include "game/model/modes/game_mode.h"
#include "game/model/products/consumable_data.h"
#include "game/model/worlds/event_level_data.h"

struct GameModeData;
struct WorldData;

// An opponent's finds in the stage, compared with the player's.
enum class PlayerAIPlayStyleState { CollectedMoreThanPlayer, CollectedSameWithPlayer, CollectedLessThanPlayer };

// The seconds an opponent may rest while it has one particular standing towards the player. As the
// maximum is excluded, 2 and 5 allow rests from 2 up to but not including 5, and MaxSecond has to
// be above MinSecond to leave a range at all.
struct PvpAIIdleSeconds {
    PlayerAIPlayStyleState State = {};
    int MinSecond = 0, MaxSecond = 0;  // the maximum is excluded
};

struct PvpAIPlayStyleData {
    std::vector<PvpAIIdleSeconds> SecondsWhenCollectedMoreThanPlayer;  // despite its name, one for each standing

    // The standing selects the entry whose range is used, so an opponent can be quicker when it is
    // behind than when it leads.
    float GetRandomIdleSeconds(PlayerAIPlayStyleState standing) const;
};

struct PvpLevelData {
    std::string MapName;  // the key of a text
    EventLevelData LevelData;

    MapLoadingOptions CreateMapLoadingOptions(bool useRandomVariation) const;  // draws the stage's target
};

// The list must not be empty: the card at home takes its picture from PvpMaps.at(0), which throws
// when there is no map.
struct PvpLevelsData {
    std::vector<PvpLevelData> PvpMaps;
};

// The switches start as false, so a duel that is absent from the data stays off.
struct TrovaraPvpConfig {
    bool IsPvpEnabled = false;
    int OpponentCount = 0;
    bool IsEliminationActive = false;  // otherwise a match is one stage
    // The number of finds the announcement waits for. PvpFeature passes it both when the wait
    // starts and when it asks whether the wait is over.
    int PvpAnnouncementCollectCount = 0;
    bool PvpIsCompassActive = false;
    int ItemCollectCountForExistingPlayer = 0;
    // With an empty list the announcement is never due, because the player has to be on a map of
    // one of these modes.
    std::vector<GameMode> GameModesToShowAnnouncementPopup;
    // Nothing can be found during this time, since the match is not yet in its Collecting state.
    float WaitForStageStartDelay = 0;  // seconds
    AssetRef<PvpLevelsData> Levels;
    AssetRef<WorldData> PvpWorldData;
    AssetRef<GameModeData> PvpMode;
    // The result popup shows 3, 2, 1 for a value of 3; with 0 it goes on to the next map without
    // counting.
    int CountdownTimeBetweenStages = 0;  // seconds
    std::vector<ProductReward> PossibleRewards;

    std::vector<AssetRef<PvpAIPlayStyleData>> PvpAIPlayTypes;
    // Unlike the idle seconds, 3 and 5 allow 3, 4 or 5, and equal values give a fixed number.
    int MinQuestCountInPvpStage = 0, MaxQuestCountInPvpStage = 0;  // both are included

    AssetRef<Picture> MenuLevelIconRef;
    Color MenuTileColor;

    float MatchmakingFindPlayerMinSeconds = 0, MatchmakingFindPlayerMaxSeconds = 0;

    // Each side of the colon is a day and an hour. Days count from Monday as 1, and hour 24 is the
    // end of the day that is named.
    std::string PvpWeekendStartEndDaysOfWeek;  // "5;18:7;24" is Friday 18:00 to the end of Sunday; empty is never
    int PvpWeekendRequiredItemsToEnable = 0;
    int PvpWeekendFreeEntryInMinutes = 0;
    int PvpWeekendCoinRewardAmount = 0;
    int PvpWeekendTotalTrophyCount = 0;
    std::vector<ProductReward> PvpWeekendChestRewards;  // instead of coins, while those are switched off
    ProductReward CoinProductReward;
};

// Hands each member to the visitor by reference together with its name, so the visitor can read it
// or fill it in. A new member stays out of a visitor's reach until it is listed here.
template <class F>
void Fields(F& f, PvpAIIdleSeconds& s) {
    f("State", s.State);
    f("MinSecond", s.MinSecond);
    f("MaxSecond", s.MaxSecond);
}
template <class F>
void Fields(F& f, PvpAIPlayStyleData& s) {
    f("SecondsWhenCollectedMoreThanPlayer", s.SecondsWhenCollectedMoreThanPlayer);
}
template <class F>
void Fields(F& f, PvpLevelData& l) {
    f("MapName", l.MapName);
    f("LevelData", l.LevelData);
}
template <class F>
void Fields(F& f, PvpLevelsData& l) {
    f("PvpMaps", l.PvpMaps);
}
// Under stands at the first field of a run, such as "Weekend Event" at
// PvpWeekendStartEndDaysOfWeek, and the fields after it have none. Keep a field within its run
// when the order changes.
template <class F>
void Fields(F& f, TrovaraPvpConfig& c) {
    f("IsPvpEnabled", c.IsPvpEnabled).Under("Pvp").Remote();
    f("OpponentCount", c.OpponentCount).Remote();
    f("IsEliminationActive", c.IsEliminationActive).Remote();
    f("PvpAnnouncementCollectCount", c.PvpAnnouncementCollectCount).Remote();
    f("PvpIsCompassActive", c.PvpIsCompassActive).Remote();
    f("ItemCollectCountForExistingPlayer", c.ItemCollectCountForExistingPlayer);
    f("GameModesToShowAnnouncementPopup", c.GameModesToShowAnnouncementPopup);
    f("WaitForStageStartDelay", c.WaitForStageStartDelay);
    f("Levels", c.Levels);
    f("PvpWorldData", c.PvpWorldData);
    f("PvpMode", c.PvpMode);
    f("CountdownTimeBetweenStages", c.CountdownTimeBetweenStages);
    f("PossibleRewards", c.PossibleRewards);
    f("PvpAIPlayTypes", c.PvpAIPlayTypes).Under("Difficulty");
    f("MinQuestCountInPvpStage", c.MinQuestCountInPvpStage);
    f("MaxQuestCountInPvpStage", c.MaxQuestCountInPvpStage);
    f("MenuLevelIconRef", c.MenuLevelIconRef).Under("Menu");
    f("MenuTileColor", c.MenuTileColor);
    f("MatchmakingFindPlayerMinSeconds", c.MatchmakingFindPlayerMinSeconds).Under("Matchmaking");
    f("MatchmakingFindPlayerMaxSeconds", c.MatchmakingFindPlayerMaxSeconds);
    f("PvpWeekendStartEndDaysOfWeek", c.PvpWeekendStartEndDaysOfWeek).Under("Weekend Event").Remote();
    f("PvpWeekendRequiredItemsToEnable", c.PvpWeekendRequiredItemsToEnable).Remote();
    f("PvpWeekendFreeEntryInMinutes", c.PvpWeekendFreeEntryInMinutes).Remote();
    // The one number here with a rule on its range, as it is an amount to be given to the player.
    f("PvpWeekendCoinRewardAmount", c.PvpWeekendCoinRewardAmount).Remote().NotNegative();
    f("PvpWeekendTotalTrophyCount", c.PvpWeekendTotalTrophyCount).Remote();
    f("PvpWeekendChestRewards", c.PvpWeekendChestRewards);
    f("CoinProductReward", c.CoinProductReward);
}
