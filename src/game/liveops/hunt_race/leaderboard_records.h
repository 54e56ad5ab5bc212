// The state of the weekly hunt race.
#pragma once

#include <limits>
#include <string>
#include <vector>

#include "base/core/clock.h"
#include "ecs/row.h"

// The numbers are saved.
enum class LeaderboardLeagueType { Officer, Detective, Inspector, Sergeant, Chief, Sheriff };

// --- before the race

struct HuntRaceLeaderboardLeftToCollectToUnlock {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "HuntRaceLeaderboardLeftToCollectToUnlock", .Unique = true};
    int Value = 0;
};
// The race is unlocked.
struct LeaderboardInitialized {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "LeaderboardInitialized", .Unique = true, .Events = {{On::Added, 117}}};
    static constexpr std::string_view SavedAs = "Game.Trovara.HuntRaceLeaderboard.IsInitialized";
};
struct LeaderboardIntroPopupSeen {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "LeaderboardIntroPopupSeen", .Unique = true};
    static constexpr std::string_view SavedAs = "Game.Trovara.HuntRaceLeaderboard.IntroPopupSeen";
};
// What was typed into LeaderboardIntroPopupView.
struct LeaderboardPlayerName {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "LeaderboardPlayerName", .Unique = true};
    static constexpr std::string_view SavedAs = "Game.Trovara.HuntRaceLeaderboard.Name";
    std::string Value;
};

// --- the week

// In the device's local time.
struct LeaderboardStartTime {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "LeaderboardStartTime", .Unique = true};
    DateTime Value;
};
struct LeaderboardStartNewWeekRequest {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "LeaderboardStartNewWeekRequest"};
};
// The number of weeks that the player has joined.
struct LeaderboardLifetimeJoins {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "LeaderboardLifetimeJoins", .Unique = true};
    static constexpr std::string_view SavedAs = "Game.Trovara.HuntRaceLeaderboard.LifetimeJoins";
    int Value = 0;
};
// This week's finds, and what they were when the rank was last computed.
struct LeaderboardTotalCollectedAmount {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "LeaderboardTotalCollectedAmount", .Unique = true, .Events = {{On::Added, 118}}};
    static constexpr std::string_view SavedAs = "Game.Trovara.HuntRaceLeaderboard.MoveAmount";
    int Value = 0;
};
struct LeaderboardPreviousCollectedAmount {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "LeaderboardPreviousCollectedAmount", .Unique = true};
    int Value = 0;
};
// The finds until the next progress popup.
struct HuntRaceLeftToCollectToShowLeaderboard {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "HuntRaceLeftToCollectToShowLeaderboard", .Unique = true};
    static constexpr std::string_view SavedAs = "Game.Trovara.Leaderboard.ProgressPopupCollectedIndex";
    int Value = 0;
};

// --- the board of the current league

struct LeaderboardCurrentLeague {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "LeaderboardCurrentLeague", .Unique = true, .Events = {{On::Added, 116}}};
    static constexpr std::string_view SavedAs = "Game.Trovara.HuntRaceLeaderboard.League";
    LeaderboardLeagueType Value = LeaderboardLeagueType::Officer;
};
// 1 is the best.
struct LeaderboardCurrentRank {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "LeaderboardCurrentRank", .Unique = true};
    static constexpr std::string_view SavedAs = "Game.Trovara.Leaderboard.Rank";
    int Value = 998;
};
struct HuntRacePlayerOnLeaderboardAmount {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "HuntRacePlayerOnLeaderboardAmount", .Unique = true};
    static constexpr std::string_view SavedAs = "Game.Trovara.HuntRaceLeaderboard.PlayerOnLeaderboard";
    int Value = 2000;
};
// The places gained since the rank view last played its climb, and a simulated loss that no view shows.
struct LeaderboardRankIncreaseAmount {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "LeaderboardRankIncreaseAmount", .Unique = true};
    int Value = 0;
};
struct LeaderboardRankDecreaseAmount {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "LeaderboardRankDecreaseAmount", .Unique = true};
    int Value = 0;
};
// The share of all players that the leagues overview claims for this league.
struct LeaderboardPlayerPercentage {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "LeaderboardPlayerPercentage", .Unique = true};
    static constexpr std::string_view SavedAs = "Game.Trovara.HuntRaceLeaderboard.PlayerPercentage";
    int Value = std::numeric_limits<int>::max();
};
// ItemsToMoveLeagueUpCommaSeparated as it was when the game started.
struct ItemsNeededToLeagueUpList {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "ItemsNeededToLeagueUpList", .Unique = true};
    std::vector<int> Values;
};
// The player has reached the league-up zone, and the popups that celebrate it are running.
struct LeaderboardReadyToLeagueUp {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "LeaderboardReadyToLeagueUp", .Unique = true};
};
// On each of those popups. The first two close by themselves.
struct LeagueUpStep {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "LeagueUpStep"};
    LeaderboardLeagueType From = {};
};

// Closes the rank view and the leagues overview.
struct LeaderboardCloseActivePanels {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "LeaderboardCloseActivePanels",
                                  .Unique = true,
                                  .Events = {{On::Added, 115}},
                                  .Cleanup = {Ends::Entity, 38}};
};

// --- LeaderboardRewardPopup, which no rule of the hunt race requests

enum class LeaderboardRewardType { None, Currency, Puzzle };  // none of the others: a skin, whose picture is its id

struct LeaderboardReward {
    LeaderboardRewardType RewardType = LeaderboardRewardType::None;
    std::string Id;
    int Amount = 0;
};
struct LeaderboardClaimedRewards {
    int CoinAmount = 0, PuzzlePieces = 0;
};

struct LeaderboardWeeklyClaimStatus {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "LeaderboardWeeklyClaimStatus", .Unique = true};
    LeaderboardClaimedRewards ClaimedRewards;
    int LastClaimedLeagueReward = 0;
};
struct LeaderboardRewardResult {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "LeaderboardRewardResult", .Unique = true};
    std::vector<LeaderboardReward> Value;
};
struct LeaderboardRewardTracking {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "LeaderboardRewardTracking", .Unique = true};
    std::string Trigger, Details, UnlockType, Method;
};
