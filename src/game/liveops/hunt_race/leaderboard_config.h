// What is authored for the leagues and for the weekly hunt race that is run in them.
#pragma once

#include <string>
#include <vector>

#include "base/math/curve.h"
#include "base/records/asset_ref.h"
#include "base/text/comma_list.h"
#include "game/liveops/hunt_race/leaderboard_records.h"
#include "game/model/modes/game_mode.h"
#include "game/model/products/consumable_data.h"

template <class T>
struct MinMax {
    T Min = 0, Max = 0;  // whole numbers are drawn without the maximum
};

struct LeaderboardLeagueAttributes {
    LeaderboardLeagueType LeagueType = {};
    MinMax<int> MinMaxPlayerPercentage;
    bool IsEndlessLeague = false;
    std::vector<ProductReward> ChestRewardData, CurrencyRewardData;  // for reaching this league
    int CoinRewardAmount = 0;                                        // shown by LeaderboardRewardPopup

    const std::vector<ProductReward>& GetRewards() const;  // the second list while coins are enabled
};

struct LeaderboardLeagueSpesification {
    LeaderboardLeagueType LeagueType = {};
    AssetRef<Picture> CupSprite;
    Color TextColor, LeaguePreviewTextColor, RibbonColor, LighterGradient, DarkerGradient;
};

struct LeaderboardConfig {
    std::vector<LeaderboardLeagueSpesification> LeagueSpecifications;
    std::vector<::LeaderboardLeagueAttributes> LeaderboardLeagueAttributes;
    AssetRef<::ChestDisplayData> ChestDisplayData;

    // Read and shown, but without an effect.
    bool ShowOnLeagueUp = false;
    int LeaderboardDurationDays = 0, LeaderboardPlayerAmountPerLeague = 0;
};

// In the order of LeaderboardLeagueAttributes. A list that begins with 0 is refused, for nobody could leave that
// league.
struct FindsToLeagueUp : CommaList {};
bool FromText(std::string_view text, FindsToLeagueUp& finds);

struct TrovaraHuntRaceLeaderboardConfig {
    bool IsHuntRaceLeaderboardEnabled = false;
    int UnlockAtCollectedAmount = 0, UnlockAtCollectedAmountForExistingUsers = 0;
    // The finds between two progress popups. "0,0" in the first turns the popups off in all leagues.
    CommaList ShowProgressPopupAtCollectedIntervalMinMaxRange, ShowProgressPopupAtCollectedIntervalEndlessMinMaxRange;
    FindsToLeagueUp ItemsToMoveLeagueUpCommaSeparated;
    MinMax<float> FakeRankDownNormalizedRange;
    std::vector<GameMode> UnsupportedModes;
    MinMax<int> LeaderboardPlayerAmountRange, EndlessLeaderboardPlayerAmountRange;
    Curve EndlessLeaderboardProgressCurve;  // places for one find, from the bottom of the board (0) to its top (1)

    // Read and shown, but without an effect.
    bool ShowProgressPopupOnlyOnAdBreak = false;
};

template <class F, class T>
void Fields(F& f, MinMax<T>& r) {
    f("Min", r.Min);
    f("Max", r.Max);
}
template <class F>
void Fields(F& f, LeaderboardLeagueAttributes& a) {
    f("LeagueType", a.LeagueType);
    f("MinMaxPlayerPercentage", a.MinMaxPlayerPercentage);
    f("IsEndlessLeague", a.IsEndlessLeague);
    f("ChestRewardData", a.ChestRewardData);
    f("CurrencyRewardData", a.CurrencyRewardData);
    f("CoinRewardAmount", a.CoinRewardAmount);
}
template <class F>
void Fields(F& f, LeaderboardLeagueSpesification& s) {
    f("LeagueType", s.LeagueType);
    f("CupSprite", s.CupSprite);
    f("TextColor", s.TextColor);
    f("LeaguePreviewTextColor", s.LeaguePreviewTextColor);
    f("RibbonColor", s.RibbonColor);
    f("LighterGradient", s.LighterGradient);
    f("DarkerGradient", s.DarkerGradient);
}
template <class F>
void Fields(F& f, LeaderboardConfig& c) {
    f("ShowOnLeagueUp", c.ShowOnLeagueUp);
    f("LeaderboardDurationDays", c.LeaderboardDurationDays);
    f("LeagueSpecifications", c.LeagueSpecifications);
    f("LeaderboardPlayerAmountPerLeague", c.LeaderboardPlayerAmountPerLeague);
    f("LeaderboardLeagueAttributes", c.LeaderboardLeagueAttributes);
    f("ChestDisplayData", c.ChestDisplayData);
}
template <class F>
void Fields(F& f, TrovaraHuntRaceLeaderboardConfig& c) {
    f("IsHuntRaceLeaderboardEnabled", c.IsHuntRaceLeaderboardEnabled)
        .Remote("HuntRaceLeaderboard_IsHuntRaceLeaderboardEnabled");
    f("UnlockAtCollectedAmount", c.UnlockAtCollectedAmount).Remote();
    f("UnlockAtCollectedAmountForExistingUsers", c.UnlockAtCollectedAmountForExistingUsers);
    f("ShowProgressPopupAtCollectedIntervalMinMaxRange", c.ShowProgressPopupAtCollectedIntervalMinMaxRange).Remote();
    f("ShowProgressPopupAtCollectedIntervalEndlessMinMaxRange",
      c.ShowProgressPopupAtCollectedIntervalEndlessMinMaxRange)
        .Remote();
    f("ShowProgressPopupOnlyOnAdBreak", c.ShowProgressPopupOnlyOnAdBreak).Remote().WithoutEffect();
    f("ItemsToMoveLeagueUpCommaSeparated", c.ItemsToMoveLeagueUpCommaSeparated).Remote();
    f("FakeRankDownNormalizedRange", c.FakeRankDownNormalizedRange);
    f("UnsupportedModes", c.UnsupportedModes);
    f("LeaderboardPlayerAmountRange", c.LeaderboardPlayerAmountRange);
    f("EndlessLeaderboardPlayerAmountRange", c.EndlessLeaderboardPlayerAmountRange);
    f("EndlessLeaderboardProgressCurve", c.EndlessLeaderboardProgressCurve);
}
