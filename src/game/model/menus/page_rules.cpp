/*
 * Computes how far the player is from opening a page, and keeps one set of rules per tab as an
 * entity in the game context. Features set the rules, and the home screen reads them back by tab.
 */
#include "game/model/menus/page_rules.h"

#include "ecs/contexts.h"
#include "game/model/menus/ui_slots.h"
#include "game/model/progression/world_progress.h"
#include "game/model/worlds/map_user_data.h"

static std::optional<PageLock> LockUnlessReached(PageLock lock) {
    // Reaching the goal exactly opens the page: 3 of 3 gives no lock.
    return lock.Done < lock.Needed ? std::optional(lock) : std::nullopt;
}

std::optional<PageLock> LockedUntilWorlds(int completedWorlds) {
    return LockUnlessReached({PageLock::Goal::Worlds, CompletedWorldsCount(ProgressionType::Default), completedWorlds});
}

std::optional<PageLock> LockedUntilFinds(int finds) {
    return LockUnlessReached({PageLock::Goal::Finds, saved::TotalCollectedItemsInAllMaps.Get(), finds});
}

void SetTabRules(UiTab tab, PageRules rules) {
    GameContext& game = Game();
    // Rows are looked up by tab and expected to be unique, so existing rules are replaced instead
    // of added a second time.
    if (const GameEntity entity = game.FindBy<MainMenuTabRules>(tab)) {
        entity.Get<MainMenuTabRules>().Value = std::move(rules);
    } else {
        game.Create(MainMenuTabRules{tab, std::move(rules)});
    }
    RefreshUiSlots();
}

const PageRules& RulesOfTab(UiTab tab) {
    // Static, because the function returns a reference that must outlive the call.
    static const PageRules none;
    const GameEntity entity = Game().FindBy<MainMenuTabRules>(tab);
    return entity ? entity.Get<MainMenuTabRules>().Value : none;
}
