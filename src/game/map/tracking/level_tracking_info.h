// Describes the level that is being played, for analytics, ad requests and performance reports.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "ecs/row.h"
#include "game/model/modes/game_mode.h"

enum class ConsumableType;
struct AdCallParameters;
struct LoadMapTrackingInfo;
struct MapData;

// It is replaced when a map is opened and never removed, so at home it still describes the last map.
struct LevelTrackingInfo {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "LevelTrackingInfo", .Unique = true};

    static constexpr const char* UnlockTypeProgression = "progression";
    static constexpr const char* UnlockTypeCoins = "coins";
    static constexpr const char* UnlockTypeRewarded = "rewarded";

    GameMode Mode = GameMode::None;
    int LevelNumber = -1, LevelId = 0;           // the position in the progression, from 1; usually the world's id
    std::string ProgressionId;                   // "12_3": level 12, played for the third time
    std::string LevelStartLocation, UnlockType;  // where it was opened, and what unlocked it
    std::string Progression, LevelType, MapName;
    std::optional<std::string> ChallengeDate;  // of a daily challenge

    // Copied from the map by the Update functions, just before an event is sent.
    int TotalUnlockedAreas = 0, TotalCollectedItems = 0, TotalCollectedGroups = 0;
    int GivenSeconds = 0, RemainingSeconds = 0;

    // Counted since the map was opened.
    std::map<ConsumableType, int> BoostersUsed, CurrenciesUsed;
    int UnlockedAreas = 0, CollectedItems = 0, CollectedGroups = 0;
    int TotalScore = 0, LevelScore = 0, SlotUnlocked = 0;  // written by the jumble mode
    bool HasStarted = false;                               // started and not yet ended
};

void SetupLevelTrackingInfo(const MapData& map, const LoadMapTrackingInfo& opened);

void UpdateRemainingSeconds(LevelTrackingInfo& level);  // keeps the last value if there is no timer
void UpdateTotalCollected(LevelTrackingInfo& level);
void UpdateTotalUnlockedAreas(LevelTrackingInfo& level);

// These two do nothing before the first map.
void AddUsedBooster(ConsumableType type);
void AddUsedCurrency(ConsumableType type);
int GetUsedConsumables(const LevelTrackingInfo& level, ConsumableType type);
int GetUsedCurrencies(const LevelTrackingInfo& level, ConsumableType type);

std::string ToUnderscoreCase(std::string_view name);  // "Old Town" gives "old_town"
int WholeSeconds(float seconds);                      // the lowest int for a timer without limit

std::string LevelLocation(const LevelTrackingInfo& level);  // "{oldtown}_{classic}_{12_3}"
std::string GetTrovaraMapDetails();                         // the level location; empty if no map is loaded

// On a map, the details begin with the level location, and night maps put "Night_Mode_" before the ad location.
AdCallParameters GetAdCallParameters(std::string feature, std::string adLocation, std::string_view details = {});
