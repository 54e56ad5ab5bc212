// The map that is loaded or played, the requests that begin and end it, and what is counted while it is played.
#pragma once

#include <functional>
#include <map>
#include <string>

#include "ecs/row.h"
#include "game/model/modes/game_mode.h"
#include "game/model/worlds/map_loading_options.h"

struct ItemData;
struct MapData;
struct TimeLimitedEventData;
struct WorldData;

// Where a load was requested, in the terms of analytics.
struct LoadMapTrackingInfo {
    std::string ContextLocation, UnlockType;
};
struct LoadMapRequest {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "TrovaraLoadMapRequest", .Events = {{On::Added, 211}}};
    const ::MapData* MapData = nullptr;
    MapLoadingOptions Options = {};
    LoadMapTrackingInfo TrackingInfo = {};
};

// Set while a map is loading. Other load requests are refused meanwhile.
struct LevelLoading {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "LevelLoading", .Unique = true, .Events = {{On::Added, 126}, {On::Removed, 127}}};
};
struct MapLoadStarted {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "MapLoadStarted", .Cleanup = {Ends::Entity, 25}};
    const MapData* Value = nullptr;
    GameMode Mode = GameMode::None;  // in which it will be played; ModeOf(map) knows that only once the old map is gone
};
struct MapLoadFinished {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "MapLoadFinished", .Cleanup = {Ends::Entity, 48}};
    const MapData* Value = nullptr;
};
// The player has given up a load on the loading screen. The menu answers by going home.
struct MapLoadAbandoned {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "MapLoadAbandoned", .Cleanup = {Ends::Entity, 72}};
};
struct MapUnloadStarted {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "MapUnloadStarted", .Cleanup = {Ends::Entity, 42}};
    const MapData* Value = nullptr;
};

struct MapDataRecord {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "TrovaraMapData",
                                  .Unique = true,
                                  .Events = {{On::Added, 212}, {On::Removed, 213}},
                                  .Record = "Trovara.MapDataComponent"};
    const MapData* Value = nullptr;
};
struct CurrentWorldData {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "CurrentWorldData",
                                  .Unique = true,
                                  .EndsWithMap = true,
                                  .Events = {{On::Added, 50}}};
    const WorldData* Value = nullptr;
};
struct MapOptions {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "MapOptions", .Unique = true};
    MapLoadingOptions Value = {};
};
// Where the player asked for the map in play. It is replaced together with MapDataRecord.
struct MapOpenedFrom {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "MapOpenedFrom", .Unique = true, .EndsWithMap = true};
    LoadMapTrackingInfo Value = {};
};

// The event that the current map belongs to. Absent outside events.
struct PlayableTimeLimitedEvent {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "PlayableTimeLimitedEvent",
                                  .Unique = true,
                                  .Events = {{On::Added, 152}, {On::Removed, 153}}};
    const TimeLimitedEventData* Value = nullptr;
};

// The index of the level design that is played.
struct MapVariationIndex {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "TrovaraMapVariationIndex",
                                  .Unique = true,
                                  .EndsWithMap = true,
                                  .Events = {{On::Added, 220}},
                                  .Record = "Trovara.MapVariationIndexComponent"};
    int Value = 0;
};

// All items of the map, by their ids.
struct MapItemsData {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "MapItemsData", .Unique = true, .EndsWithMap = true};
    std::map<std::string, const ItemData*, std::less<>> Value;
};

// MapPopulateRequest asks for the items to be placed, and MapPopulated is set once they are.
struct MapPopulateRequest {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "TrovaraMapPopulateRequest", .Cleanup = {Ends::Entity, 9}};
};
struct MapPopulated {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "TrovaraMapPopulated",
                                  .Unique = true,
                                  .Events = {{On::Added, 214}, {On::Removed, 215}}};
};

// Starts the map again.
struct MapRespawnRequest {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "TrovaraMapRespawnRequest",
                                  .Events = {{On::Added, 216}},
                                  .Cleanup = {Ends::Entity, 6}};
};

struct MapComplete {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "MapComplete",
                                  .Unique = true,
                                  .EndsWithMap = true,
                                  .Events = {{On::Added, 139}, {On::Removed, 140}}};
};
// The completion was counted and saved in this frame. Maps of a time-limited event do not report it.
struct MapWon {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "MapWon", .Cleanup = {Ends::Entity, 71}};
    bool UnlockedNewContent = false;
};
// How often the map in play was completed.
struct MapCompletedCount {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "MapCompletedCount", .Unique = true, .EndsWithMap = true};
    int Value = 0;
};

// Totals of the current round, across sessions.
struct MapTotalClicks {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "TrovaraMapTotalClicks",
                                  .Unique = true,
                                  .EndsWithMap = true,
                                  .Events = {{On::Added, 217}},
                                  .Record = "Trovara.MapTotalClicksComponent"};
    static constexpr std::string_view SavedAs = "Game.Trovara.Map.{0}.TotalClicks";
    int Value = 0;
};
struct MapTotalDuration {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "TrovaraMapTotalDuration",
                                  .Unique = true,
                                  .EndsWithMap = true,
                                  .Events = {{On::Added, 218}},
                                  .Record = "Trovara.MapTotalDurationComponent"};
    static constexpr std::string_view SavedAs = "Game.Trovara.Map.{0}.TotalDuration";
    float Value = 0;
};
struct HintRequest {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "TrovaraHintRequest",
                                  .Cleanup = {Ends::Entity, 2},
                                  .Record = "Trovara.HintRequestComponent"};
};
struct MapTotalHints {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "TrovaraMapTotalHints",
                                  .Unique = true,
                                  .EndsWithMap = true,
                                  .Events = {{On::Added, 219}},
                                  .Record = "Trovara.MapTotalHintsComponent"};
    static constexpr std::string_view SavedAs = "Game.Trovara.Map.{0}.TotalHints";
    int Value = 0;
};

// Counts only while the player can really play: no popup, no pause, no tutorial.
struct SecondsOnGamePlay {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "SecondsOnGamePlay", .Unique = true};
    int Seconds = 0;
};
// In seconds.
struct CurrentSessionDuration {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "TrovaraCurrentSessionDuration",
                                  .Unique = true,
                                  .EndsWithMap = true,
                                  .Record = "Trovara.CurrentSessionDurationComponent"};
    float Value = 0;
};
struct TimeSinceLastCollectedItem {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "TrovaraTimeSinceLastCollectedItem",
                                  .Unique = true,
                                  .Events = {{On::Added, 504}},
                                  .Record = "Trovara.TimeSinceLastCollectedItemComponent"};
    static constexpr std::string_view SavedAs = "Game.Trovara.TimeSinceLastCollectedItem";
    float Value = 0;
};

// Since the game was installed.
struct TotalCollectedItemsInAllMaps {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "TotalCollectedItemsInAllMaps", .Unique = true};
    int Value = 0;
};

// The world that a menu or popup is about, and its progression.
struct WorldDataRecord {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "WorldData"};
    const WorldData* Value = nullptr;
};
struct ProgressionTypeRecord {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "ProgressionType"};
    ProgressionType Value = ProgressionType::Default;
};

// A one-time action was performed; see progress/one_time_actions.h.
struct PersistentActionPerformed {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "PersistentActionPerformed"};
    std::string Id;
};

// The player seems to be stuck.
struct OpenUserStuckHintView {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "TrovaraOpenUserStuckHintView", .Events = {{On::Added, 221}}};
};

// The player has opened the challenges tab.
struct ChallengesSeen {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "ChallengesSeen", .Unique = true};
    static constexpr std::string_view SavedAs = "Game.Trovara.ModesSeen";
};
