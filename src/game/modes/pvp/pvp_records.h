// A match against simulated opponents, and its players. Races use the same players and the same lobby.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "base/core/clock.h"
#include "ecs/entity.h"
#include "game/modes/profile/player_profile.h"

struct MapData;
struct PvpAIPlayStyleData;
struct PvpLevelData;

// --- the match

enum class PvpGameState { Inactive, WaitForStageStart, Collecting, StageCompleted, Elimination, LevelEnd };

struct PvpActiveGameState {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "PvpActiveGameState", .Unique = true, .Events = {{On::Added, 164}}};
    PvpGameState Value = PvpGameState::Inactive;
};

struct PvpStageData {
    int StageIndex = 0;  // from 1
    int TargetItemCollectCountToCompleteStage = 0;
    int TotalRequestedItemCount = 0;  // the targets of this and the earlier stages
};
struct PvpActiveStageData {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "PvpActiveStageData", .Unique = true};
    PvpStageData Value;
};
// When the stage's collecting began.
struct PvpLevelStartTime {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "PvpLevelStartTime", .Unique = true};
    DateTime Value;
};
// The configured maps in the order of this match.
struct PvpShuffledLevels {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "PvpShuffledLevels", .Unique = true};
    std::vector<const PvpLevelData*> Value;
};

// On the entity of the lobby: what it searches for, and what follows.
struct PvpMatchmaking {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "PvpMatchmaking"};
    std::string Title, Hint;                             // text, or @key
    std::function<std::vector<GameEntity>()> Opponents;  // called for each search, so again after editing the profile
    std::function<float()> FindPlayerDuration;           // in seconds, for one opponent
    std::function<void()> LoadMap;
    std::function<void()> OnCancelled;  // the lobby was closed before LoadMap
    bool CanGoBack = false;             // by its button, the back key or a drag
};

// --- outside the match

struct PvpTotalEarnedCupsCount {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "PvpTotalEarnedCupsCount", .Unique = true};
    int Value = 0;
};
// The map from which the player entered a weekend match, and to which they return.
struct PvpLatestPlayedMapData {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "PvpLatestPlayedMapData", .Unique = true};
    const MapData* Value = nullptr;
};
struct PvpWeekendEventEnabled {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "PvpWeekendEventEnabled",
                                  .Unique = true,
                                  .Events = {{On::Added, 168}, {On::Removed, 169}}};
};

// --- a player, human or simulated

// "Player" for the human; "AI0", "AI1" ... for the opponents.
struct PvpPlayerId {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "PvpPlayerId", .Lookup = ecs::Lookup::Many};
    std::string Value;
};
// 0 for the human, then the opponents from 1.
struct PvpPlayerOrder {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "PvpPlayerOrder"};
    int Value = 0;
};
struct PvpPlayerProfileData {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "PvpPlayerProfileData"};
    PlayerProfile Value;
};
struct PvpTotalCollectedItemCount {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "PvpTotalCollectedItemCount"};
    int Value = 0;
};
struct PvpCollectedItemCountInStage {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "PvpCollectedItemCountInStage", .Events = {{On::SelfAdded, 166}}};
    int Value = 0;
};
struct PvpPlayerEliminatedAtStage {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "PvpPlayerEliminatedAtStage", .Events = {{On::SelfAdded, 167}}};
    int Value = 0;
};

// --- an opponent

struct PvpPlayerAI {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "PvpPlayerAI"};
};
struct PvpPlayerAIPlayStyle {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "PvpPlayerAIPlayStyle"};
    const PvpAIPlayStyleData* Value = nullptr;
};
// Until its next find.
struct PvpAIPlayerIdleSeconds {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "PvpAIPlayerIdleSeconds"};
    float Value = 0;
};
// It has found an item that is not counted yet.
struct PvpScoreIncreaseRequest {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "PvpScoreIncreaseRequest"};
};
