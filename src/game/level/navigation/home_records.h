// The way home, and which page of the home screen is open.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "ecs/row.h"
#include "game/model/menus/main_menu_data.h"
#include "game/model/modes/game_mode.h"

struct DailyEventMonthData;

// Opens the home screen in this frame, whatever is going on. Of several, the last one counts. See going_home.h.
struct HomeRequest {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "HomeRequest", .Cleanup = {Ends::Entity, 31}};
    UiTab Value = UiTab::Home;
};

// Beside a request: what the page shall show. Then on the home screen's entity, until that page opens.
struct HomeTarget {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "HomeTarget"};
    ProgressionType Progression = ProgressionType::Default;
    GameMode Mode = GameMode::Classic;
    std::string EventId;
};

// There is news on the home screen.
struct MainMenuNotificationEnabled {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "MainMenuNotificationEnabled",
                                  .Unique = true,
                                  .Events = {{On::Added, 134}, {On::Removed, 135}}};
};

// There is news on the page of challenges.
struct ChallengesTabNotificationEnabled {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "ChallengesTabNotificationEnabled", .Unique = true};
};

// The month of the daily challenge in play, whose way home leads to the calendar. Absent on any other map.
struct DailyEventMonthDataRecord {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "DailyEventMonthData",
                                  .Unique = true,
                                  .Events = {{On::Added, 56}, {On::Removed, 57}}};
    const DailyEventMonthData* Value = nullptr;
};

// The player has opened the calendar of daily challenges.
struct DailyEventSeen {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "DailyEventSeen", .Unique = true};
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

// Where the home screen opens.
struct ActiveMainUiTab {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "ActiveMainUiTab", .Unique = true, .Events = {{On::Added, 3}}};
    UiTab Value = {};
};
// Moves it there when it is open already.
struct ForceMoveToActiveMainMenuUiTab {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "ForceMoveToActiveMainMenuUiTab",
                                  .Events = {{On::Added, 73}},
                                  .Cleanup = {Ends::Entity, 56}};
};
// What the player looks at there. None while a map is played.
struct CurrentActiveMainMenuUiTab {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "CurrentActiveMainMenuUiTab", .Unique = true, .Events = {{On::Added, 45}}};
    UiTab Value = {};
};

// Deeper into a page, and how to come back: the last one first.
struct MainMenuNavigationStep {
    std::string Id;
    std::function<void()> GoBack;
};
struct MainMenuNavigationSteps {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "MainMenuNavigationSteps", .Unique = true, .Events = {{On::Added, 133}}};
    std::vector<MainMenuNavigationStep> Value;
};
