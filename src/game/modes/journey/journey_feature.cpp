/*
 * Wires the journey mode into the game as a list of systems: some run once at start to register
 * rules and mend the save, the others react to finds, loaded maps and placed items. While a day is
 * on screen, items are thinned out to the day's menu, taps are accepted for ordered dishes, and
 * the day ends once the goal is reached. What a system may do hangs on shared records of the game
 * context, above all JourneyModeBeingPlayed, which says which map belongs to the day. The
 * constructor at the end sets the order of the systems.
 */
#include "game/modes/journey/journey_feature.h"

#include <algorithm>

#include "app/config/config.h"
#include "base/math/random.h"
#include "engine/canvas/interface.h"
#include "game/boosters/activation/booster_records.h"
#include "game/economy/automatic_popups/automatic_popups.h"
#include "game/map/collect_rule.h"
#include "game/map/items/item_update_request.h"
#include "game/map/loading/custom_level_provider.h"
#include "game/map/map_queries.h"
#include "game/map/map_service.h"
#include "game/map/tracking/mode_tracking_records.h"
#include "game/model/items/item_data.h"
#include "game/model/menus/page_rules.h"
#include "game/model/progression/mode_rules.h"
#include "game/modes/journey/day_flow.h"
#include "game/modes/journey/journey_config.h"
#include "game/modes/journey/journey_service.h"
#include "game/modes/journey/orders.h"

using namespace JourneyModeService;

namespace {

// OrderFor yields the slot entity that asks for this dish, and an empty entity converts to false
// when no slot does.
bool IsOrdered(GameEntity item) { return bool(OrderFor(item)); }

// A day is being played from its request on, but until its map is there the finds are those of another map.
bool IsDayOnScreen(GameEntity = {}) {
    // The unnamed parameter lets this serve both as a filter for each entity and as a plain
    // question about the game. The record is tested first, because the map is read through it.
    const auto* played = Game().Find<JourneyModeBeingPlayed>();
    return played && CurrentMap() == played->MapData->Map.Get() && !Game().Has<LevelLoading>();
}

// Whether an item can be tapped and whether it is asked for have the same answer here, so both
// change together as orders come and go.
class JourneyCollectRule : public CollectRule {
public:
    bool CanBeTapped(GameEntity item) const override { return IsOrdered(item); }
    bool IsAskedFor(GameEntity item) const override { return IsOrdered(item); }
    bool Accept(GameEntity item) const override { return CollectItem(item); }
    // A day ends at its goal, which can be well below the number of items on the map: 6 served out
    // of 20, for instance. JourneyMapCompletedSystem decides that instead.
    bool LastFindCompletesMap() const override { return false; }
    bool SavesFinds() const override { return false; }
};

// Handed to the mode rules as a function, so the length is looked up when it is asked for and
// follows the day. The 60 seconds apply when the current position has no day designed.
float SecondsOfDay() {
    constexpr int WithoutDesign = 60;
    const JourneyModeLevelConfig* day = GetCurrentStepConfig();
    return static_cast<float>(day ? day->Duration : WithoutDesign);
}

struct InitializeJourneyModeSystem {
    void Initialise() {
        The<Interface>().SetTextPictures({"coin"});  // the prices show it as <sprite=0>
        SetTabRules(UiTab::Journey, {.IsShown = IsFeatureUnlocked});
        SetModeRules(GameMode::Journey,
                     {.TotalSeconds = SecondsOfDay,
                      .SecondsToAdd = [] { return Config<JourneyModeConfig>().TimeoutFailSecondsToAdd; },
                      .TimeoutPopup = JourneyModeKeyedAssetsCatalog::JourneyModeTimeoutPopupRef,
                      .HomeTab = UiTab::Journey});
    }
};

// Brings a saved position back into the range of the days that exist. Restaurant 1 with day 8, for
// example, becomes restaurant 2 with day 0.
struct JourneyEnsureMapStepIndexRangeSystem {
    void Initialise() {
        if (IsFeatureEnabled()) RepairUserData();
    }
};

struct UpdatePlayedMapsForUpgradableJourneySystem {
    void Initialise() { UpdatePlayedMapsForUpgradableJourney(); }
};

// Subtracts the extra finds from the total, so the extra is counted from the unlock and not from
// zero. With 2 finds to unlock and 2 more for the popup, the popup is due from the fourth find on:
// 4 - 2 >= 2.
bool HasFoundBeyondUnlock(int more) {
    return TotalFinds() - more >= Config<JourneyModeConfig>().AmountOfItemsToFeatureUnlock;
}

// Takes the finds as a batch, since only the total counts. The last condition keeps later finds
// from unlocking the mode again.
struct JourneyModeUnlockSystem : Reactive {
    JourneyModeUnlockSystem()
        : Reactive(Added<Collected>(), [](std::span<const GameEntity>) {
              if (IsFeatureEnabled() && HasFoundBeyondUnlock(0) && !IsFeatureUnlocked()) UnlockJourneyMode();
          }) {}
};

struct ShowJourneyModeAnnouncementPopupSystem {
    void Initialise() {
        AddMapPopup({.Template = "JourneyAnnouncementPopup", .IsDue = IsDue, .Open = ShowAnnouncementPopup});
    }

    static bool IsDue() {
        const int more = Config<JourneyModeConfig>().AmountOfItemsToCollectForAnnouncementPopup;
        return !IsAnnouncementPopupShown() && IsFeatureUnlocked() && HasFoundBeyondUnlock(more);
    }
};

struct JourneyMapLoadedSystem : Reactive {
    JourneyMapLoadedSystem()
        : Reactive(Added<MapLoadFinished>(), IsDayOnScreen, [](GameEntity) {
              Game().Replace(CompassTargetRule{IsOrdered});
              OnJourneyMapLoaded(MapLife()).Forget();
          }) {}
};

const ItemData* DishOf(GameEntity item) { return item.Get<ItemDataRecord>().Value; }

// Dishes that join on a later day are replaced by those on today's menu.
void ReplaceLockedDishes(const std::vector<GameEntity>& items) {
    // One item stands for each unlocked dish, so the draw below gives every dish the same chance,
    // however many items of it were kept.
    std::vector<GameEntity> locked, firstOfEachDish;
    const JourneyPosition day = CurrentDay();
    for (const GameEntity item : items) {
        if (!IsItemUnlockedOn(day, DishOf(item)->Id)) {
            locked.push_back(item);
        } else if (std::ranges::find(firstOfEachDish, DishOf(item), DishOf) == firstOfEachDish.end()) {
            firstOfEachDish.push_back(item);
        }
    }
    if (firstOfEachDish.empty()) return;  // the content check reports such a day
    for (const GameEntity item : locked) {
        // Drawn from the game's random service and not from the generator that SelectItems seeds,
        // so the seed of the day has no say in the substitutes.
        const GameEntity model = The<RandomServices>().Game.Element(firstOfEachDish);
        item.Replace(JourneyItemUpdateRequest{DishOf(model), model.Get<CollectableIndex>().Value});
    }
}

// Cuts the placed items down to the day's TotalItemCount with a generator seeded for the day, and
// marks the rest as destroyed. Locked dishes are replaced after the cut, so the substitutes come
// from dishes that were kept. Without a designed day the map stays as it was placed.
void SelectItems(std::span<const GameEntity> placed) {
    const JourneyModeLevelConfig* day = GetCurrentStepConfig();
    if (!day) return;
    RandomService random(GetRandomSeed(*day));
    const std::vector<GameEntity> kept =
        TakeRandom(std::vector(placed.begin(), placed.end()), day->TotalItemCount, random);
    ReplaceLockedDishes(kept);
    for (const GameEntity item : placed) {
        if (std::ranges::find(kept, item) == kept.end()) item.Set<Destroyed>(true);
    }
}

// An item that becomes another dish gets its index again, but is no longer Initializing then.
struct JourneyLevelStepItemSelectionSystem : Reactive {
    JourneyLevelStepItemSelectionSystem()
        : Reactive(
              Added<CollectableIndex>(), [](GameEntity item) { return item.Has<Initializing>() && IsDayOnScreen(); },
              SelectItems) {}
};

// Wakes on a completed map or on any find, and asks for at least the goal instead of exactly the
// goal, because several finds can arrive in one batch.
struct JourneyMapCompletedSystem : Reactive {
    JourneyMapCompletedSystem()
        : Reactive(Added<MapComplete>() | Added<Collected>(), IsDayOnScreen, [](std::span<const GameEntity>) {
              if (Game().Has<MapComplete>() || FoundCount() >= GetGoalForCurrentStep()) OnJourneyMapCompleted();
          }) {}
};

// It outlives the day by one frame, in which the exit is reported.
struct RemoveJourneyTrackingSystem {
    static constexpr auto While = All<JourneyTracking>();

    void Execute(GameContext& game) {
        if (!game.Has<JourneyModeBeingPlayed>()) game.RemoveIfPresent<JourneyTracking>();
    }
};

// A change without MapLoadStarted is an unload, which always ends the day being played. A load
// ends it only when it brings another map: the day is recorded before its own map loads, and a
// restart loads the same map again.
struct ExitJourneyMapSystem : Reactive {
    ExitJourneyMapSystem()
        : Reactive(Added<MapUnloadStarted>() | Added<MapLoadStarted>(), [](GameEntity change) {
              const auto* played = Game().Find<JourneyModeBeingPlayed>();
              const MapLoadStarted* load = change.Find<MapLoadStarted>();
              if (played && (!load || load->Value != played->MapData->Map.Get())) OnExitJourneyMap();
          }) {}
};

}  // namespace

JourneyModeFeature::JourneyModeFeature() : Feature("JourneyModeFeature") {
    Add<CollectRuleSystem>(GameMode::Journey, std::make_shared<JourneyCollectRule>());
    Add<InitializeJourneyModeSystem>();
    Add<JourneyEnsureMapStepIndexRangeSystem>();
    Add<UpdatePlayedMapsForUpgradableJourneySystem>();  // after the repair, since it walks up to the saved day
    Add<JourneyModeUnlockSystem>();
    Add<ShowJourneyModeAnnouncementPopupSystem>();
    Add<JourneyMapLoadedSystem>();
    Add<JourneyLevelStepItemSelectionSystem>();
    Add<JourneyHandleOrderSystem>();
    Add<JourneyMapCompletedSystem>();
    // Stands before ExitJourneyMapSystem, so the tracking of a day that ends there is still
    // present for the rest of that frame.
    Add<RemoveJourneyTrackingSystem>();
    Add<ExitJourneyMapSystem>();
}
