// The records for opening the home screen and its tabs.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "ecs/row.h"
#include "game/map/daily_records.h"
#include "game/model/menus/main_menu_data.h"
#include "game/model/modes/game_mode.h"

struct MapData;

// What the opened tab should show.
struct HomeTarget {
    ProgressionType Progression = ProgressionType::Default;
    GameMode Mode = GameMode::Classic;
    std::string EventId;
    const MapData* Map = nullptr;  // the page scrolls to its card
    std::string Section;           // if empty, the Home page opens the one with that map or that progression
};
inline constexpr std::string_view CoinsSection = "Coins";  // of the Store

// Opens the home screen in this frame, from any state. If there are several requests, the last wins. See going_home.h.
struct HomeRequest {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "HomeRequest", .Cleanup = {Ends::Entity, 31}};
    UiTab Value = UiTab::Home;
    HomeTarget Target;
};

// On the popup that asks before the map is left: what follows when the player confirms.
struct WayHome {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "WayHome"};
    std::function<void()> Leave;
};

// The home button shows a notification badge.
struct MainMenuNotificationEnabled {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "MainMenuNotificationEnabled",
                                  .Unique = true,
                                  .Events = {{On::Added, 134}, {On::Removed, 135}}};
};

// The challenges tab shows a notification badge.
struct ChallengesTabNotificationEnabled {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "ChallengesTabNotificationEnabled", .Unique = true};
};

// The player has opened the calendar of daily challenges.
struct DailyEventSeen {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "DailyEventSeen", .Unique = true};
    static constexpr std::string_view SavedAs = "Game.Trovara.Daily.Event.Seen";
};

// --- the pages of the home screen: one entity each

struct MainMenuTab {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "MainMenuTab", .Events = {{On::Added, 136}}, .Lookup = ecs::Lookup::One};
    UiTab TabType = {};
    const TabData* Data = nullptr;
};
struct MainMenuTabDisplayed {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "MainMenuTabDisplayed", .Events = {{On::Added, 137}}};
    bool Value = false;
};
struct MainMenuTabSortingOrder {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "MainMenuTabSortingOrder", .Events = {{On::Added, 138}}};
    int Value = 0;
};

// The tab on which the home screen opens.
struct ActiveMainUiTab {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "ActiveMainUiTab", .Unique = true, .Events = {{On::Added, 3}}};
    UiTab Value = {};
    HomeTarget Target;  // until the tab has opened
};
// Switches an already open home screen to ActiveMainUiTab.
struct ForceMoveToActiveMainMenuUiTab {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "ForceMoveToActiveMainMenuUiTab",
                                  .Events = {{On::Added, 73}},
                                  .Cleanup = {Ends::Entity, 56}};
};
// The tab that is currently shown. Absent while a map is played.
struct CurrentActiveMainMenuUiTab {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "CurrentActiveMainMenuUiTab", .Unique = true, .Events = {{On::Added, 45}}};
    UiTab Value = {};
};

// One level of navigation inside a tab, with the callback that undoes it. The steps form a stack.
struct MainMenuNavigationStep {
    std::string Id;
    std::function<void()> GoBack;
};
struct MainMenuNavigationSteps {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "MainMenuNavigationSteps", .Unique = true, .Events = {{On::Added, 133}}};
    std::vector<MainMenuNavigationStep> Value;
};
