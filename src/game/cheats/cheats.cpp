/*
 * Fills three debug pages with entries that collect items, finish maps, change booster amounts and
 * open screens. Most collecting goes through Collect, which takes the mode of the map into
 * account, while some cheats set the flags of the items themselves. Finishing a map means writing
 * its saved count through Complete, and the home screen is replaced afterwards, so that the new
 * one is built from the new counts. CollectItems also serves the hunt frenzy cheats.
 */
#include "game/cheats/cheats.h"

#include <algorithm>
#include <limits>

#include "app/config/config.h"
#include "app/debug/debug_page.h"
#include "ecs/contexts.h"
#include "game/boosters/activation/booster_records.h"
#include "game/boosters/lantern/lantern_config.h"
#include "game/economy/inventory/inventory.h"
#include "game/level/navigation/going_home.h"
#include "game/level/navigation/main_menu_service.h"
#include "game/map/cheat_records.h"
#include "game/map/level_timer_records.h"
#include "game/map/map_queries.h"
#include "game/map/map_service.h"
#include "game/menu/home/main_menu_view.h"
#include "game/model/config/trovara_config.h"
#include "game/model/menus/ui_slots.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/products/consumable_data.h"
#include "game/model/progression/progression_records.h"
#include "game/model/progression/progression_service.h"
#include "game/model/progression/world_progress.h"
#include "game/model/worlds/map_user_data.h"
#include "game/model/worlds/world_data.h"
#include "ui/modals/modal_service.h"
#include "ui/views/create_view.h"

namespace {

// False as well when there is no current mode, so callers then treat items as plain ones.
bool ArePairsPlayed() {
    const GameModeData* mode = GetCurrentMode();
    return mode && mode->HasPairGameplay;
}

// By the rules of the mode. A pair would need two taps.
void Collect(GameEntity item) {
    // Without pairs the item is marked as tapped, not as found.
    if (!ArePairsPlayed()) return item.Set<CollectableClicked>(true);
    // If the item is the chosen half of a pair, its mark and the record of the chosen group go
    // first. Otherwise a found item would still count as waiting for its other half.
    if (item.Has<PairModeSelected>()) {
        item.Set<PairModeSelected>(false);
        Game().Remove<PairModeSelectedGroup>();
    }
    item.Set<Collected>(true);
}

// The last item; of pairs, the last kind.
void CollectAllButOne() {
    const std::vector<ItemGroup> groups = ItemGroups();
    const std::vector<GameEntity> items = Game().Group(CollectableItemsMatcher).Entities();
    for (const GameEntity item : items) {
        // With key, lamp, key, lamp and lamps as the last group, a pairs mode finds both keys and
        // leaves both lamps, so the rest can still be matched. Without pairs only the fourth item
        // is left.
        const bool isLeft = ArePairsPlayed() ? item.Get<ItemId>().Value == groups.back().Id : item == items.back();
        if (!isLeft) Collect(item);
    }
}

void CollectAllButOnePerGroup() {
    if (!IsPlayingMap() || !CurrentArea()) return;
    const std::string area = CurrentArea().Get<AreaId>().Value;
    for (ItemGroup& group : ItemGroups()) {
        // Items of other areas drop out first, so that the one left over is the last of its kind
        // within this area. A group that becomes empty passes the next loop without effect.
        std::erase_if(group.Items, [&](GameEntity item) { return item.Get<AreaId>().Value != area; });
        // This sets the flag both ways: of three items the first two become found and the third
        // becomes not found, even if it was found before.
        for (const GameEntity item : group.Items) item.Set<Collected>(item != group.Items.back());
    }
}

void FindAllInCurrentArea() {
    const GameModeData* mode = GetCurrentMode();
    // Does nothing in modes where areas open without requirements.
    if (!mode || !CurrentArea() || !mode->HasAreaUnlockRequirements) return;
    for (const GameEntity item : ItemsInArea(CurrentArea().Get<AreaId>().Value)) {
        if (!item.Has<Collected>()) item.Set<CollectableClicked>(true);
    }
}

void HighlightItems() {
    for (const GameEntity item : Game().Group(UncollectedItemsMatcher)) item.Set<CollectableHintCircle>(true);
}

void ReduceTimer() {
    // The check keeps a map without a timer from getting one.
    if (Game().Has<LevelTimer>()) Game().Replace(LevelTimer{3});
}

// Writes 1 outright instead of adding to the count that is there.
void Complete(const MapData& map) { saved::CompletedCount[map.Id].Set(1); }

// The home screen does not refresh its progress while open, so it is replaced by a new one.
void ShowHomeAnew() {
    The<ModalService>().CloseModal<TrovaraMainMenuView>();
    GoBackHome(UiTab::Home);
}
void RefreshHome() {
    // The slots are refreshed before the view is replaced, so the new home screen finds them up to
    // date.
    RefreshUiSlots();  // features that open with a world look again
    if (The<ModalService>().HasScreen<TrovaraMainMenuView>()) ShowHomeAnew();
}

// Covers each progression of each configured world, premium ones included, and does not ask
// whether a map is already completed.
void CompleteAllMaps() {
    for (const AssetRef<WorldData>& world : Config<TrovaraConfig>().Worlds) {
        for (const ProgressionType type : AllProgressionTypes()) {
            // A world may lack a classic map for a progression; null is skipped.
            if (const MapData* map = ClassicMap(*world, type)) Complete(*map);
        }
    }
    Game().Set<CompassTutorialComplete>(true);
    RefreshHome();
}

// Those of the premium worlds last, as they are not on the main path.
std::vector<const MapData*> ClassicMapsToComplete() {
    std::vector<const MapData*> maps;
    for (const AssetRef<WorldData>& world : Config<TrovaraConfig>().Worlds) {
        const MapData* map = ClassicMap(*world);
        if (map && !IsCompleted(*map)) maps.push_back(map);
    }
    // The partition is stable, so both parts keep the order of the configuration: worlds A, P
    // (premium), B give A, B, P.
    std::ranges::stable_partition(maps, [](const MapData* map) { return !IsPremium(*map->WorldData); });
    return maps;
}

void CompleteNextClassicMap() {
    const std::vector<const MapData*> maps = ClassicMapsToComplete();
    // The next line relies on Fail not returning, as an empty vector has no front.
    if (maps.empty()) Fail("all classic maps are complete");
    Complete(*maps.front());
    RefreshHome();
}

void CompleteAllClassicMapsExceptLast() {
    std::vector<const MapData*> maps = ClassicMapsToComplete();
    std::erase_if(maps, [](const MapData* map) { return IsPremium(*map->WorldData); });
    // "Last" means the last that is still open. With A, B and C open, A and B are completed; a
    // second run finds only C and changes nothing. The check is needed because pop_back on an
    // empty vector is undefined.
    if (!maps.empty()) maps.pop_back();
    for (const MapData* map : maps) Complete(*map);
    RefreshHome();
}

// Takes AddConsumable or SetConsumableAmount. A function pointer carries no default arguments, so
// the location has to be passed here.
void ChangeAllBoosters(void (*change)(ConsumableType type, int amount, std::string_view location), int amount) {
    for (const AssetRef<BoosterData>& booster : Config<TrovaraConfig>().AllBoosters->Consumables) {
        change(booster->Type, amount, "cheats");
    }
}

void GiveMeDarts() {
    AddConsumable(ConsumableType::Darts, 3, "cheats");
    Game().Set<DartsUnlocked>(true);
}

void GiveMeLantern() {
    Game().Set<LanternUnlocked>(true);
    if (!Config<TrovaraLanternBoosterConfig>().IsLanternBoosterEnabled) {
        Fail("Please enable IsLanternBoosterEnabled on LanternBoosterSettings authored object");
    }
    AddConsumable(ConsumableType::Lantern, 3, "cheats");
}

void ShowSpecialUnlock() { CreateGamePopup("ChallengesUnlockedPopup", AreaId{"Area_01"}); }

void UnlockAllMaps() {
    The<AppContext>().Set<AllMapsUnlockedCheat>(true);
    // Called without the check that RefreshHome makes, so this leads home even if the home screen
    // is not open.
    ShowHomeAnew();
}

}  // namespace

void CollectItems(int amount) {
    // Found items and those in locked areas are not in this list.
    std::vector<GameEntity> items = ItemsToFindOnUnlockedAreas();
    if (items.empty()) return;
    if (ArePairsPlayed()) {
        const std::string kind = items.front().Get<ItemId>().Value;
        // The first item decides the kind. Of lamp, key, lamp both lamps stay, and the amount then
        // counts within that kind.
        std::erase_if(items, [&](GameEntity item) { return item.Get<ItemId>().Value != kind; });
        amount = std::max(amount, 2);  // the other half alone could never be found
    }
    // The inner max comes before the conversion to an unsigned size, where a negative amount would
    // turn into a huge one. With three items, 0 gives one and 50 gives three. The early return for
    // an empty list keeps the upper bound from falling below the lower one.
    items.resize(std::clamp<std::size_t>(std::max(amount, 1), 1, items.size()));
    for (const GameEntity item : items) Collect(item);
}

void CollectAllItems() {
    // Unlike CollectItems this leaves out nothing in locked areas.
    for (const GameEntity item : Game().Group(CollectableItemsMatcher)) Collect(item);
    Game().Set<CompassTutorialComplete>(true);
}

DebugPage TrovaraGeneralCheats() {
    return {"Trovara",
            {
                {.Name = "Collect all", .Run = CollectAllItems, .ClosesPanel = true},
                {.Name = "Collect one", .Run = [] { CollectItems(1); }},
                {.Name = "Collect 10 items", .Run = [] { CollectItems(10); }},
                {.Name = "Collect 20 items", .Run = [] { CollectItems(20); }},
                {.Name = "Collect 50 items", .Run = [] { CollectItems(50); }},
                {.Name = "Collect all but one", .Run = CollectAllButOne},
                {.Name = "Collect all but one per group", .Run = CollectAllButOnePerGroup},
                {.Name = "Unlock next area", .Run = FindAllInCurrentArea, .ClosesPanel = true},
                {.Name = "Highlight items", .Run = HighlightItems, .ClosesPanel = true},
                {.Name = "Reduce timer to three seconds", .Run = ReduceTimer, .ClosesPanel = true},
                {.Name = "Easy pairs", .Value = DebugFlag<AppContext, EasyPairsCheat>(), .ClosesPanel = true},
                {.Name = "See all random map items", .Value = DebugFlag<AppContext, SeeAllRandomMapItemsCheat>()},
                {.Name = "Show special unlock", .Run = ShowSpecialUnlock},
                {.Name = "Unlock all maps", .Run = UnlockAllMaps, .ClosesPanel = true},
                {.Name = "Complete all maps", .Run = CompleteAllMaps, .ClosesPanel = true},
                {.Name = "Complete next classic map", .Run = CompleteNextClassicMap},
                {.Name = "Complete all classic maps except last", .Run = CompleteAllClassicMapsExceptLast},
            }};
}

DebugPage BoosterCheats() {
    return {"Boosters",
            {
                {.Name = "Add all boosters", .Run = [] { ChangeAllBoosters(AddConsumable, 50); }},
                {.Name = "Reset all boosters", .Run = [] { ChangeAllBoosters(SetConsumableAmount, 0); }},
                {.Name = "Give me darts", .Run = GiveMeDarts, .ClosesPanel = true},
                {.Name = "Give me lantern", .Run = GiveMeLantern, .ClosesPanel = true},
            }};
}

DebugPage DeviceTimeCheats() {
    const auto showDailies = [] {
        // Falls back to the Daily tab while Activities is not available.
        MoveMainMenuActiveTabTo(IsTabAvailable(UiTab::Activities) ? UiTab::Activities : UiTab::Daily);
    };
    return {"04_Device Time", {{.Name = "UpdateDailyEventScreen", .Run = showDailies, .ClosesPanel = true}}};
}
