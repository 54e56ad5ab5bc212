// The state of the level loop. Levels are counted from 0 in two ways: the level number is the player's position in the
// sequence and grows without bound, and the content level is an index into the game's levels.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "base/core/clock.h"
#include "base/math/math.h"
#include "ecs/row.h"

class ILevelProvider;

// The LevelType of every level that the loop starts.
inline constexpr std::string_view NormalLevelType = "Normal";

// What happened in all attempts at one level number.
struct LevelMetaData {
    int Fails = 0;
    float Duration = 0;  // seconds played since the last failure
    int Retries = 0;
    bool Skipped = false, Hint = false;
};

// The provider of the active game.
struct LevelProvider {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "LevelProvider", .Unique = true};
    ILevelProvider* Value = nullptr;
};
struct InitializeLevelProvider {
    static constexpr ecs::Row Row{
        .Context = In::Input, .Name = "InitializeLevelProvider", .Cleanup = {Ends::Entity, 2}};
};

// The number of content levels. The provider sets it.
struct LevelCount {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "LevelCount", .Unique = true};
    int Value = 0;
};

// A request to start this level number. Of several requests in one frame, the last one counts.
struct StartLevel {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "StartLevel", .Events = {{On::Added, 239}}};
    int Value = 0;
};

// The content level in play.
struct CurrentLevel {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "CurrentLevel", .Unique = true, .Events = {{On::Added, 46}, {On::Removed, 47}}};
    int Value = 0;
};

// Also the level number in play: it advances when the next level starts, not on completion.
struct CompletedLevels {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "CompletedLevels", .Unique = true, .Events = {{On::Added, 39}}};
    int Value = 0;
};

// The highest content level reached.
struct HighestLevel {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "HighestLevel", .Unique = true};
    int Value = 0;
};

// The kind of the level in play.
struct LevelType {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "LevelType", .Unique = true, .Events = {{On::Added, 131}}};
    std::string Value;
};
struct CurrentLevelMetaData {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "CurrentLevelMetaData", .Unique = true, .Record = "CurrentLevelMetaData"};
    int Level = 0;  // the level number
    std::string Type;
    LevelMetaData Data;
};
struct LevelStartTimestamp {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "LevelStartTimestamp", .Unique = true};
    DateTime Value;
};

// The player has passed the last content level, so this one is a repeat.
struct LevelReused {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "LevelReused", .Unique = true};
};

// The game sets one of these two flags to end the level. The next start clears them.
struct LevelComplete {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "LevelComplete", .Unique = true, .Events = {{On::Added, 120}, {On::Removed, 121}}};
};
struct LevelFailed {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "LevelFailed", .Unique = true, .Events = {{On::Added, 122}, {On::Removed, 123}}};
};

// How the last attempt ended: "complete", "skip", "fail", "retry" or "hint".
struct LevelEndResult {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "LevelEndResult", .Unique = true};
    std::string Value;
};
struct LevelCompletePopupDelay {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "LevelCompletePopupDelay", .Unique = true};
    float Value = 0;  // seconds
};

// The level number for which the player has bought a hint.
struct LevelHint {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "LevelHint", .Unique = true, .Events = {{On::Added, 124}, {On::Removed, 125}}};
    int Value = 0;
};

// The entity is destroyed before the next level starts.
struct CleanUpWithLevel {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "CleanUpWithLevel"};
};

// The start of the level is reported as soon as nothing blocks the game UI.
struct TrackLevelStart {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "TrackLevelStart", .Unique = true};
};

// Numbers that a game may add to its "level_end" events.
struct LevelTrackingMetaData1 {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "LevelTrackingMetaData1", .Unique = true, .Record = "LevelTrackingMetaData1"};
    int Value = 0;
};
struct LevelTrackingMetaData2 {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "LevelTrackingMetaData2", .Unique = true, .Record = "LevelTrackingMetaData2"};
    int Value = 0;
};
struct LevelTrackingMetaData3 {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "LevelTrackingMetaData3", .Unique = true, .Record = "LevelTrackingMetaData3"};
    int Value = 0;
};

// Counters over the player's lifetime. TotalLevels counts the starts.
struct TotalLevels {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "TotalLevels", .Unique = true};
    int Value = 0;
};
struct TotalLevelStarts {
    static constexpr ecs::Row Row{.Context = In::GameState, .Name = "TotalLevelStarts", .Unique = true};
    int Value = 0;
};
struct TotalLevelStartsFirstSession {
    static constexpr ecs::Row Row{.Context = In::GameState, .Name = "TotalLevelStartsFirstSession", .Unique = true};
    int Value = 0;
};
struct TotalLevelCompletes {
    static constexpr ecs::Row Row{.Context = In::GameState, .Name = "TotalLevelCompletes", .Unique = true};
    int Value = 0;
};
struct TotalLevelCompletesFirstSession {
    static constexpr ecs::Row Row{.Context = In::GameState, .Name = "TotalLevelCompletesFirstSession", .Unique = true};
    int Value = 0;
};
struct TotalLevelRetries {
    static constexpr ecs::Row Row{.Context = In::GameState, .Name = "TotalLevelRetries", .Unique = true};
    int Value = 0;
};

// The remaining records are for games that need them. The loop neither sets nor reads them.
struct LevelBounds {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "LevelBounds", .Unique = true, .Events = {{On::Added, 119}}};
    Vec3 Centre, Extents;
};
struct LevelCheatsInputDisabled {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "LevelCheatsInputDisabled", .Unique = true};
};

enum class InputType { Move, Click, DragAndDrop };
struct SingleInputData {
    ::InputType InputType = ::InputType::Move;
    float Interval = 0;
    std::vector<Vec2> Positions;
};
struct InputDataContainer {
    std::vector<SingleInputData> InputData;
};
struct InputData {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "InputData", .Unique = true};
    InputDataContainer Value;
};
struct RecordInput {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "RecordInput", .Unique = true};
    bool IsRecording = false;
};
struct RecordStartTime {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "RecordStartTime", .Unique = true};
    float Value = 0;
};
