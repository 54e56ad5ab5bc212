/*
 * At start, InitializeChallengesSystem turns the special and hard maps into SpecialLevelData
 * entities and hands the tab its rules. Whenever the page comes to the foreground it collects
 * these entities again, narrows them to one mode if the experiment is on, and fills the cards and
 * the completion figures. The flags ChallengesSeen and ChallengesTabNotificationEnabled link the
 * two halves: the page sets them, and the tab's news is worked out from them.
 */
#include "game/menu/challenges/challenges_tab.h"

#include <algorithm>

#include "app/config/config.h"
#include "app/startup/registry.h"
#include "base/containers/lists.h"
#include "base/tasks/task.h"
#include "game/economy/world_cards/level_grid_element.h"
#include "game/level/flow/flow_config.h"
#include "game/level/navigation/home_records.h"
#include "game/map/map_records.h"
#include "game/map/map_service.h"
#include "game/menu/home/home_config.h"
#include "game/menu/home/level_tab.h"
#include "game/model/config/trovara_config.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/progression/game_mode_rules.h"
#include "game/model/progression/progression_records.h"
#include "game/model/progression/world_progress.h"
#include "game/model/worlds/special_levels.h"
#include "game/model/worlds/world_data.h"

namespace {

// The page opens with the world in which it is announced.
std::optional<PageLock> ChallengesLock() {
    // If the popup belongs to map 5, `needed` is 4 and the world at index 3, the fourth, has to be
    // completed. A list with no world at that index leaves the page unlocked.
    const int needed = Config<FlowConfig>().SpecialHardPopupOnMapNumber - 1;
    const AssetRef<WorldData>* before = At(Config<TrovaraConfig>().Worlds, needed - 1);
    if (!before || IsModeCompleted(**before, GameMode::Classic, ProgressionType::Default)) return std::nullopt;
    if (The<AppContext>().Has<AllMapsUnlockedCheat>()) return std::nullopt;
    // The lock depends on one particular world, but the progress is a count of all completed ones.
    // If other worlds were completed first, the count could reach `needed` while the page is still
    // locked, so it stops one short: at most 3 of 4.
    return PageLock{.Done = std::min(CompletedWorldsCount(ProgressionType::Default), needed - 1), .Needed = needed};
}

// There is news until the first visit, and after that whenever the notification flag is set again.
bool HasChallengesNews() {
    const GameContext& game = Game();
    return game.Has<ChallengesTabNotificationEnabled>() || !game.Has<ChallengesSeen>();
}

CustomHomeLevelData CardDataOf(const MapData& map) {
    // The action keeps a reference to the map, so the map data has to outlive the card. Without an
    // icon of its own, the map shows the preview of its first area and therefore needs at least
    // one area.
    return {.StartLevelAction = [&map] { RequestMap(map, "challenges_menu", "progression"); },
            .LevelIconRef = map.MapIconOverrideRef ? map.MapIconOverrideRef : map.Areas.front()->AreaPreviewAtlasRef,
            .WorldNameOverride = "@" + TextKey(*map.GameMode)};
}

class TabSwipeChallenges : public TabScreen {
public:
    void Describe(Names& names) override {
        names("Cards", Cards)("Completed", Completed)("Total", Total)("Share", Share)("Scroller", Scroller);
        names("Sections", Sections)("ModeName", ModeName)("ModeColor", ModeColor)("NameTagTextColor", NameTagTextColor);
        names("ChangeSection", &TabSwipeChallenges::ChangeSection);
    }

    // Rebuilds the whole page, on arrival as well as after a change of section. The flags are
    // written first, which ends the tab's news.
    void OnForeground(const HomeTarget& target) override {
        GameContext& game = Game();
        game.Set<ChallengesSeen>(true);
        game.Set<ChallengesTabNotificationEnabled>(false);

        std::vector<SpecialLevelData> challenges;
        for (const GameEntity entity : game.Group(All<SpecialLevelData>())) {
            challenges.push_back(entity.Get<SpecialLevelData>());
        }
        // ShowPage removes the challenges of other modes from this same vector, so the cards and
        // totals that follow cover the open mode only.
        if (Config<HomeConfig>().ChallengesTabExperimentVersion > 0) ShowPage(challenges, target.Map);
        ShowCards(challenges, target.Map);
    }

private:
    void ChangeSection(const Act& act) {
        // The id is copied before the rebuild replaces the rows. The empty target below leaves
        // this choice in place and scrolls to no card.
        openMode = Sections[act.Row].Id;
        OnForeground({});
    }

    // The challenges of each mode have a page of their own. Leaves only those of the open one.
    void ShowPage(std::vector<SpecialLevelData>& challenges, const MapData* target) {
        // A target map decides the mode, then the mode opened last, and on a first visit the mode
        // of the first challenge.
        if (target) openMode = ModeOf(*target).Id;
        if (openMode.empty()) openMode = ModeOf(*challenges.front().MapData).Id;
        std::vector<SectionRow> pages;
        for (const SpecialLevelData& challenge : challenges) {
            const GameModeData& mode = ModeOf(*challenge.MapData);
            // One page per mode, in the order in which the modes first appear among the
            // challenges.
            if (std::ranges::count(pages, mode.Id, &SectionRow::Id) > 0) continue;
            pages.push_back({.Id = mode.Id, .Icon = mode.ExperimentIcon.Key, .IsChosen = mode.Id == openMode});
        }
        Sections.Show(std::move(pages));
        std::erase_if(challenges, [&](const SpecialLevelData& c) { return ModeOf(*c.MapData).Id != openMode; });

        const GameModeData& mode = ModeOf(*challenges.front().MapData);
        ModeName = "@" + TextKey(mode);
        ModeColor = ToText(mode.UiColor);
        NameTagTextColor = ToText(mode.NameTagTextColor);
    }

    void ShowCards(const std::vector<SpecialLevelData>& challenges, const MapData* target) {
        // The empty slots only create the rows. The loop then sets up the element that owns each
        // row, which must be a HomeLevelGridElement, or the cast throws.
        Cards.Show(std::vector<LevelSlot>(challenges.size()));
        Completed = 0;
        for (int row = 0; const auto& [world, map] : challenges) {
            auto& card = dynamic_cast<HomeLevelGridElement&>(*Cards.Row(row++).Owner());
            card.Setup(world, map, false, CardDataOf(*map));
            if (IsCompleted(*map)) Completed += 1;
            // Maps are compared by address, so a null target matches no card.
            if (map == target) ScrollTo(WhileLinked, card.Root()).Forget();
        }
        Total = static_cast<int>(challenges.size());
        Share = Ratio(*Completed, *Total);
    }

    Task<> ScrollTo(Scope&, Widget card) {
        co_await NextFrame();  // where it lies is known once the page has been laid out
        Scroller.SetScroll(Scroller.ScrollFor(card));
    }

    List<LevelSlot> Cards;
    Value<int> Completed, Total;
    Value<float> Share;
    Widget Scroller;

    // With separate pages.
    List<SectionRow> Sections;
    Value<std::string> ModeName, ModeColor, NameTagTextColor;
    // Id of the mode whose page is shown. It is empty until the first page is chosen and then kept
    // between visits, so the player returns to the same page.
    std::string openMode;
};

}  // namespace

void InitializeChallengesSystem::Initialise(GameContext& game) {
    // Special levels come before hard ones, and the cards are meant to keep this order. Without a
    // list of hard levels only the special ones are added.
    std::vector<const MapData*> maps = AllSpecialLevelsMixed();
    if (const MapListData* hard = Config<TrovaraConfig>().HardLevels.Get()) {
        for (const AssetRef<MapData>& map : hard->Maps) maps.push_back(map.Get());
    }
    for (const MapData* map : maps) game.Create(SpecialLevelData{map->WorldData.Get(), map});
    // `any` is worked out once, here, because `maps` is gone when the rule is asked later.
    SetTabRules(
        UiTab::Challenges,
        {.IsShown = [any = !maps.empty()] { return any; }, .Lock = ChallengesLock, .HasNews = HasChallengesNews});
}

void RegisterChallengesTab(Registry& registry) { registry.AddView<TabSwipeChallenges>(); }
