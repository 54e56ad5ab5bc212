// What a feature tells the home screen about its tab or its section of the Home page.
#pragma once

#include <functional>
#include <optional>
#include <string>

#include "ecs/row.h"
#include "game/model/menus/main_menu_data.h"

// Why a page is still closed, and how far the player is from opening it.
struct PageLock {
    enum class Goal { Worlds, Finds };
    Goal Counts = Goal::Worlds;
    int Done = 0, Needed = 0;
};

// Each returns nothing once the player has got that far.
std::optional<PageLock> LockedUntilWorlds(int completedWorlds);
std::optional<PageLock> LockedUntilFinds(int finds);

// The questions are asked again on RefreshUiSlots. An empty function means shown, open and without news.
struct PageRules {
    std::function<bool()> IsShown = {};
    std::function<std::optional<PageLock>()> Lock = {};
    std::function<bool()> HasNews = {};

    bool Shows() const { return !IsShown || IsShown(); }
    std::optional<PageLock> CurrentLock() const { return Lock ? Lock() : std::nullopt; }
    bool ShowsNews() const { return HasNews && !CurrentLock() && HasNews(); }
};

struct MainMenuTabRules {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "MainMenuTabRules", .Lookup = ecs::Lookup::One};
    UiTab TabType = {};
    PageRules Value;
};

void SetTabRules(UiTab tab, PageRules rules);
const PageRules& RulesOfTab(UiTab tab);
