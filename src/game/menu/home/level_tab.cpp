#include "game/menu/home/level_tab.h"

#include "base/records/fields.h"
#include "game/economy/map_purchases/map_purchases.h"
#include "game/economy/world_cards/level_grid_element.h"
#include "game/model/progression/game_mode_rules.h"
#include "game/model/progression/progression_service.h"
#include "game/model/progression/world_progress.h"
#include "game/model/worlds/map_user_data.h"
#include "game/model/worlds/world_data.h"
#include "ui/modals/modal_stage_view.h"

template <class F>
void Fields(F& f, LevelSlot& s) {
    f("IsWide", s.IsWide);
}

std::vector<bool> WideCards(int cards, int large) {
    std::vector<bool> wide(static_cast<std::size_t>(cards));
    for (int first = 0; first < cards;) {
        const bool isPair = first != large && first + 1 != large && first + 1 < cards;
        if (!isPair) wide[static_cast<std::size_t>(first)] = true;
        first += isPair ? 2 : 1;
    }
    return wide;
}

void HomeLevelsPanel::Setup(const HomeLevelTabSectionData& section) {
    const HomeLevelTabElementData* next = section.Current();
    const int worlds = static_cast<int>(section.LevelsData.size());
    current = next ? static_cast<int>(next - section.LevelsData.data()) : -1;

    std::vector<LevelSlot> slots;
    for (const bool isWide : WideCards(worlds + 1, current)) slots.push_back({isWide});
    Levels.Show(std::move(slots));
    for (int i = 0; i < worlds; ++i) Card(i).Setup(section.LevelsData[static_cast<std::size_t>(i)], i == current);
    Card(worlds).SetupComingSoon();
}

HomeLevelGridElement& HomeLevelsPanel::Card(int index) const {
    return dynamic_cast<HomeLevelGridElement&>(*Levels.Row(index).Owner());
}
HomeLevelGridElement* HomeLevelsPanel::CurrentCard() const { return current < 0 ? nullptr : &Card(current); }

void TabSwipeLevel::OnLinked() {
    Heard.On<Added<MapPurchased>>(LinkedEntity(), [this] { SetupPanel(); });
}

void TabSwipeLevel::OnForeground(const HomeTarget&) {
    SetupPanel();
    shown.Reopen(Life);
    if (HomeLevelGridElement* card = Part<HomeLevelsPanel>()->CurrentCard()) ShowCurrent(shown, *card).Forget();
}

void TabSwipeLevel::SetupPanel() {
    HomeLevelTabSectionData section;
    section.AddLevels(WorldsOnProgression(ProgressionType::Default), FindMode(GameMode::Classic),
                      ProgressionType::Default);
    Part<HomeLevelsPanel>()->Setup(section);
}

// Whether the world was unlocked since the last visit, so that its clouds part while the player watches.
static bool HasJustOpened(const WorldData& world) {
    const auto seen = saved::OpeningSeen[world.Id];
    if (seen.Get() || !IsUnlocked(world)) return false;
    seen.Set(true);
    const MapData* map = ClassicMap(world);
    return map && !saved::Played[map->Id].Get();
}

Task<> TabSwipeLevel::ShowCurrent(Scope&, HomeLevelGridElement& card) {
    const bool hasOpened = HasJustOpened(*card.World());
    if (hasOpened) card.CoverWithClouds();
    co_await NextFrame();  // where it lies is known once the page has been laid out
    Root().SetScroll(Root().ScrollFor(card.Root()));
    if (!hasOpened) co_return;
    co_await Until([this] {
        const ModalStageView* home = ViewOf<ModalStageView>(LinkedEntity());  // null when it was closed again at once
        return home && home->TakesInput();
    });
    card.PartClouds();
}
