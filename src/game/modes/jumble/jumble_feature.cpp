/*
 * Runs the jumble as a state machine. JumbleGameState sits on the game context, SetState replaces
 * it, and the OnJumbleState systems answer. A run goes from StartNewGame to StageStepCalculation,
 * which sets the requirements and opens a popup; once the popup has gone, the search is on in
 * StageStepInProgress. A tap is judged, the find is counted and its place refilled, and a step
 * whose requirements are met leads back to the calculation, after some stages by way of
 * BoardReshuffle. Leaving the map removes the popups and the state first and the rest of the run
 * later.
 */
#include "game/modes/jumble/jumble_feature.h"

#include <fmt/ranges.h>

#include <algorithm>

#include "app/data/persistent.h"
#include "app/data/user_data.h"
#include "base/core/log.h"
#include "base/math/random.h"
#include "ecs/reactive.h"
#include "game/boosters/activation/booster_records.h"
#include "game/boosters/activation/booster_triggers.h"
#include "game/economy/automatic_popups/automatic_popups.h"
#include "game/economy/tracking/trovara_tracking.h"
#include "game/map/collect_rule.h"
#include "game/map/finds.h"
#include "game/map/input_records.h"
#include "game/map/level_timer_records.h"
#include "game/map/loading/custom_level_provider.h"
#include "game/map/map_queries.h"
#include "game/map/map_service.h"
#include "game/map/placement/map_objects.h"
#include "game/map/progress/find_counters.h"
#include "game/map/timer/level_timer.h"
#include "game/map/tracking/level_tracking_info.h"
#include "game/model/items/item_data.h"
#include "game/model/menus/ui_slots.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/products/consumable_data.h"
#include "game/model/progression/game_mode_rules.h"
#include "game/model/progression/mode_rules.h"
#include "game/model/worlds/map_user_data.h"
#include "game/model/worlds/world_data.h"
#include "game/modes/jumble/jumble_service.h"
#include "game/modes/jumble/level_generator_jumble.h"
#include "ui/sound/sounds.h"
#include "ui/views/create_view.h"

using namespace JumbleService;
using namespace JumbleKeyedAssetsCatalog;

namespace {

const Logger logger{"Jumble"};
const Persistent<bool> IsPlayedBefore{"Game.Trovara.Jumble.IsPlayedBefore"};
const Persistent<bool> SurfacingPopupShown{"Game.Trovara.Jumble.SurfacingPopupShown"};
// Older saves have a number below the configured total here, and so it becomes due at that total.
const FindsCountdown AnnouncementWait{"Game.Trovara.Jumble.ItemCollectCountForSurfacing"};

// Both kinds of popup in one group: the search starts when it is empty, and leaving the map or
// clearing the run closes whatever is in it.
constexpr auto StagePopupsMatcher = Any<JumbleUIStageCompleted, JumbleUIStepCompleted>().None<Destroyed>();

using Batch = std::span<const GameEntity>;

// The state is replaced and not written in place, because the systems below wait for
// Added<JumbleGameState>, which a replacement raises too.
void SetState(JumbleStateType state) { Game().Replace(JumbleGameState{state}); }

bool WhilePlaying(GameEntity) { return IsPlayingJumbleMap(); }
// Shared by the systems that count a find and refill its place, so both act on the same finds. An
// item already marked as destroyed is left out.
bool IsJumbleFind(GameEntity item) { return IsItemFind(item) && !item.Has<Destroyed>() && IsPlayingJumbleMap(); }

template <class Matcher>
void DestroyAll(Matcher matcher) {
    for (const GameEntity entity : Game().Group(matcher)) entity.Set<Destroyed>(true);
}

// A system that runs when the run enters a state.
struct OnJumbleState : Reactive {
    // The filter compares with the current state and not with the one that raised the event, so a
    // state that has been replaced in the meantime is not acted upon. The batch is ignored, as
    // there is one state for the whole game.
    OnJumbleState(JumbleStateType state, void (*run)())
        : Reactive(
              Added<JumbleGameState>(), [state](GameEntity) { return GetJumbleState() == state; },
              [run](Batch) { run(); }) {}
};

// --- what the lower floors need to know

class JumbleCollectRule : public CollectRule {
public:
    bool IsCollecting() const override { return IsSearching(); }
    bool IsAskedFor(GameEntity item) const override { return IsRequiredItem(item); }
    // Finds are replaced on the board, so running out of items is not how a run ends.
    bool LastFindCompletesMap() const override { return false; }
    bool SavesFinds() const override { return false; }
};

// The seconds are given as functions, so the settings are read when they are needed and not once
// at start-up. The home card likewise asks at each showing whether the mode is enabled and has a
// map.
struct InitializeJumbleConfigSystem {
    void Initialise() {
        SetModeRules(GameMode::Jumble,
                     {.TotalSeconds = [] { return static_cast<float>(Settings().JumbleInitialTimer); },
                      .SecondsToAdd = [] { return Settings().JumbleTimerSecondsToAddWithBooster; },
                      .TimeoutPopup = JumbleTimeOutPopupRef});
        AddToSlot({.Slot = UiSlot::HomeCards, .Template = "JumbleLevelGridElement", .Order = 10, .IsShown = [] {
                       return IsJumbleEnabled() && JumbleMap();
                   }});
    }
};

// Announces the jumble once to players of the classic maps. The countdown starts when the user
// data has loaded, with one total for new players and another for existing ones. IsDue then asks
// on the map whether the total is reached.
class JumbleSurfacingPopupSystem {
public:
    void Initialise(UserData& data) {
        data.WhenLoaded(life, [] {
            if (IsPending())
                AnnouncementWait.StartUnlock(Settings().JumbleAnnouncementPopupUnlockItemCollected,
                                             Settings().JumbleAnnouncementPopupForExistingUserAfterCollectedAmount);
        });
        AddMapPopup({.Template = JumbleSurfacingPopupRef, .IsDue = IsDue, .Open = Announce});
    }

private:
    static bool IsPending() { return IsJumbleEnabled() && !SurfacingPopupShown.Get(); }
    static bool IsDue() {
        return IsPending() && IsPlayerOnMapOfMode(GameMode::Classic) &&
               AnnouncementWait.IsUnlocked(Settings().JumbleAnnouncementPopupUnlockItemCollected);
    }

    static void Announce() {
        // Noted before the popup opens. From here on IsPending is false, so the popup does not
        // become due a second time.
        SurfacingPopupShown.Set(true);
        CreateGamePopup(JumbleSurfacingPopupRef);
    }

    Scope life{"jumble announcement"};
};

// --- the board

std::vector<const ItemData*> ItemsOfMap() {
    std::vector<const ItemData*> items;
    for (const auto& [id, item] : Game().Get<MapItemsData>().Value) items.push_back(item);
    return items;
}

// Turns the generator's placements into item entities that belong to the board's area. A placement
// must name an id in MapItemsData, because the result of the search is used directly; callers see
// to this by giving the generator ItemsOfMap.
void CreateItems(const Board& board, const std::vector<CollectableItemInfo>& placements, Vec2 origin) {
    const auto& items = Game().Get<MapItemsData>().Value;
    for (const CollectableItemInfo& placement : placements) {
        const auto listed = items.find(placement.Id);
        // The index is the position of the kind within MapItemsData, not of the single item: two
        // items of the third kind both get 2.
        const int index = static_cast<int>(std::distance(items.begin(), listed));
        const GameEntity item = CreateItem(*listed->second, placement, origin, index);
        item.Add(AreaId{board.Area.Get<AreaId>().Value});
        item.Add(CollectableIndex{index});
    }
}

// Gives new items the categories and the name that their data lists, and does so for first,
// refilled and reshuffled items alike, since it waits for Collectable. An item without categories
// or name gets no such component, so groups that match on them pass it over.
struct InitializeJumbleItemsSystem : Reactive {
    InitializeJumbleItemsSystem() : Reactive(Added<Collectable>(), IsNewOnBoard, Tag) {}

    static bool IsNewOnBoard(GameEntity item) {
        return IsPlayingJumbleMap() && item.Has<Collectable>() && item.Has<ItemDataRecord>() && !item.Has<Collected>();
    }

    static void Tag(GameEntity item) {
        const ItemData& data = *item.Get<ItemDataRecord>().Value;
        if (!data.JumbleCategories.empty()) item.Replace(JumbleItemCategory{data.JumbleCategories});
        if (!data.JumbleSingleItemName.empty()) item.Replace(JumbleItemUniqueName{data.JumbleSingleItemName});
    }
};

// Fills the gap that a find leaves. The generator is given the bounds of the found item and its
// data, and its placements become new items while the old one is still there. Without a board
// nothing is added, but the find is still removed.
struct JumbleReplaceItemSystem : Reactive {
    JumbleReplaceItemSystem() : Reactive(Added<Collected>(), IsJumbleFind, Refill) {}

    static void Refill(GameEntity found) {
        if (const std::optional<Board> board = CanCreateJumbleItemsOnMap()) {
            const ItemData& item = *found.Get<ItemDataRecord>().Value;
            CreateItems(*board, board->Generator->ReplaceItem(BoundsOnBoard(found), item, ItemsOfMap()), {});
        }
        // Not at once, because the systems before this one see the find only in the next frame.
        Later(MapLife(), 0.5, [found] {
            // Half a second later the entity may already be gone, for instance through a
            // reshuffle.
            if (found) found.Set<Destroyed>(true);
        });
    }
};

// Swaps the whole board for a new one. The work is a task bound to MapLife, because it waits twice
// for animations. It ends in StageStepCalculation even without a board, so the run does not stay
// in BoardReshuffle.
struct JumbleReshuffleBoardSystem : OnJumbleState {
    JumbleReshuffleBoardSystem()
        : OnJumbleState(JumbleStateType::BoardReshuffle, [] { Reshuffle(MapLife()).Forget(); }) {}

    static Task<> Reshuffle(Scope&) {
        const std::optional<Board> board = CanCreateJumbleItemsOnMap();
        logger.Debug("[Jumble] Attempting to shuffle: {}", board.has_value());
        if (board) {
            CreateGameAudio("reshuffle");
            // The outro takes 0.4 seconds of delay and 0.25 to 0.4 of shrinking, at most 0.8
            // together, which is the wait below. Lengthen one and the other must follow, or items
            // vanish before they have shrunk.
            const JumbleItemOutro outro{.Delay = 0.4f, .Duration = 0.25f + The<RandomServices>().Looks.Float(0, 0.15f)};
            for (const GameEntity item : Game().Group(CollectablesMatcher)) item.Replace(outro);
            co_await Seconds(0.8, Time::Real);
            // The old items must be marked before the new ones are created, since new items join
            // the same group and would be destroyed with them.
            DestroyAll(CollectablesMatcher);
            CreateItems(*board, board->Generator->PackBoard(ItemsOfMap()), board->Area.Get<Position3>().Value.XY());
            // New items finish growing 1.1 to 1.4 seconds after they appear, so the next popup
            // comes when they are nearly or fully there.
            co_await Seconds(1.3, Time::Real);
        }
        SetState(JumbleStateType::StageStepCalculation);
    }
};

// --- the run

void ClearRun() {
    // Removes what a run has put on the game context. The state goes along with the popups, so
    // that their disappearance is not taken for the start of a search. Without JumbleCurrentStage
    // the next calculation begins at stage 0.
    DestroyAll(StagePopupsMatcher);
    Game()
        .RemoveIfPresent<JumbleScore, JumbleCurrentStage, JumbleCurrentStageStep, JumbleGameState,
                         JumbleAvailableCategoriesOnMap, JumbleAvailableItemNamesOnMap>();
}

// Starts a run when the map is ready or the tutorial has been completed, whichever comes last. The
// second event alone is not enough, hence the test for MapPopulated.
struct JumbleMapPopulatedSystem : Reactive {
    JumbleMapPopulatedSystem()
        : Reactive(
              Added<MapPopulated>() | Added<JumbleTutorialCompleted>(),
              [](GameEntity) { return IsPlayingJumbleMap() && Game().Has<MapPopulated>(); }, [](Batch) { Begin(); }) {}

    static void Begin() {
        PauseLevelTimer(true);  // until the first stage has been counted in
        // Begin can run twice on one map, once for the map and once for the tutorial, so the
        // background is created just if there is none yet.
        if (Game().Group(All<JumbleBackground>().None<Destroyed>()).IsEmpty()) Game().Create(JumbleBackground{});
        if (IsTutorialComplete(*GetCurrentMode())) return SetState(JumbleStateType::StartNewGame);
        // Here the tutorial is still open. No state is set, so the run waits for
        // JumbleTutorialCompleted, and the first opening is tracked a single time.
        if (IsPlayedBefore.Get()) return;
        TrackJumbleProgressionFunnel("first_open");
        IsPlayedBefore.Set(true);
    }
};

struct JumbleBackgroundCreateSystem : Reactive {
    JumbleBackgroundCreateSystem()
        : Reactive(Added<JumbleBackground>(),
                   [](GameEntity background) { background.Add(Asset{BackgroundPatternRef}); }) {}
};

// Goes straight back to the search after an hourglass. Stage, requirements and score are left as
// they were, so the player carries on with the same step.
struct JumbleContinueWithBoosterSystem : Reactive {
    JumbleContinueWithBoosterSystem()
        : Reactive(Added<BoosterUsed>(), IsUseOf<ConsumableType::Hourglass>, [](Batch) {
              if (IsPlayingJumbleMap()) SetState(JumbleStateType::StageStepInProgress);
          }) {}
};

// Begins a run with a score of zero and a full timer. Clearing comes first, as it would otherwise
// remove the new score, and the change of state comes last, when the records are in place.
struct JumbleStartNewGameSystem : OnJumbleState {
    JumbleStartNewGameSystem() : OnJumbleState(JumbleStateType::StartNewGame, Start) {}

    static void Start() {
        ClearRun();  // the map may have been restarted
        Game().Replace(JumbleScore{});
        Game().Replace(LevelTimer{static_cast<float>(Settings().JumbleInitialTimer)});
        RestartInterstitialInterval();
        SetState(JumbleStateType::StageStepCalculation);
    }
};

// Decides what comes next: the first stage, the next stage, or another step of the current one. It
// then opens the matching popup and leaves the state at StageStepCompletedUI, where
// JumbleCheckStepUIRemovedSystem takes over.
struct JumbleCalculateStageStepSystem : OnJumbleState {
    JumbleCalculateStageStepSystem() : OnJumbleState(JumbleStateType::StageStepCalculation, Calculate) {}

    static void Calculate() {
        if (!IsPlayingJumbleMap()) return;
        // Requirements are drawn from what is on the board, so an empty board is packed anew first
        // and the calculation runs again afterwards.
        if (Game().Group(UncollectedJumbleItemsMatcher).IsEmpty()) {
            logger.Error("[Jumble] Categories and item names are empty on the game. Reshuffle required");
            return SetState(JumbleStateType::BoardReshuffle);
        }
        const JumbleCurrentStageStep* step = TryGetCurrentStageStep();
        const bool isInitial = !HasCurrentStage();
        // The count of steps left drops both when a step is finished and when the next one begins.
        // In a stage of two steps it goes 2, 1, 0, -1, and in a stage of one step 1, 0. That is
        // why the test is for less than 1 and not for exactly 0.
        const bool isCompleted = step && step->LeftStepsToCompleteStage < 1 && AreAllRequirementsOnStepCompleted();
        logger.Debug("[Jumble] Is initial stage {}, is stage completed {}", isInitial, isCompleted);
        if (isInitial || isCompleted) {
            BeginStage();
        } else {
            // Both numbers are passed by value, because BeginStep replaces the record that step
            // points into.
            BeginStep(step->LeftStepsToCompleteStage - 1, step->TotalAmountOfStepsOnStage);
            CreateView(JumbleNextStepPopupRef, OnCanvas{CanvasType::Game}, JumbleUIStepCompleted{});
        }
        SetState(JumbleStateType::StageStepCompletedUI);
        logger.Debug("[Jumble] Waiting UI to clear");
    }

    static void BeginStage() {
        const std::optional<int> finished = TryGetCurrentStageIndex();
        // The first stage has no finished one before it and so brings no extra time.
        if (finished) AddTimeToLevelTimer(GetSecondsToAddOnStageComplete(*finished));
        // No finished stage counts as -1, so a run starts at stage 0.
        const int stage = finished.value_or(-1) + 1;
        Game().Replace(JumbleCurrentStage{stage});
        logger.Debug("[Jumble] Move to next stage: {}", stage);
        // With a threshold of 3, stages 0 to 2 have one step and stage 3 is the first with two.
        // The new stage is already set at this point, so GetStepRequirements runs with it in
        // place.
        const int steps = stage < Settings().JumbleTwoStepsPerStageUnlockAtStageIndex ? 1 : 2;
        BeginStep(steps, steps);
        CreateView(finished ? JumbleStageCompletePopupRef : JumbleStageStartPopupRef, OnCanvas{CanvasType::Game},
                   JumbleUIStageCompleted{});
    }

    static void BeginStep(int left, int total) {
        Game().Replace(JumbleCurrentStageStep{left, total, GetStepRequirements()});
        logger.Debug("[Jumble] Calculated new Stage step:");
        LogCurrentStageStep();
    }
};

// Starts the search when the last popup has gone. The state is tested because popups are also
// removed when the player leaves or the run is cleared, and then no search may begin.
struct JumbleCheckStepUIRemovedSystem : Reactive {
    JumbleCheckStepUIRemovedSystem()
        : Reactive(Removed<JumbleUIStageCompleted>() | Removed<JumbleUIStepCompleted>(), WhilePlaying, [](Batch) {
              if (GetJumbleState() != JumbleStateType::StageStepCompletedUI) return;
              if (Game().Group(StagePopupsMatcher).IsEmpty()) SetState(JumbleStateType::StageStepInProgress);
          }) {}
};

// Looks after each replacement of the step whether its requirements are met. BeginStep also
// replaces it, but in StageStepCalculation, and the replacement made below is followed at once by
// a new state, so the test of the state keeps both from being counted as a finished step.
struct JumbleCheckStageStepCompletionSystem : Reactive {
    JumbleCheckStageStepCompletionSystem() : Reactive(Added<JumbleCurrentStageStep>(), [](Batch) { Check(); }) {}

    static void Check() {
        if (GetJumbleState() != JumbleStateType::StageStepInProgress || !AreAllRequirementsOnStepCompleted()) return;
        const int stage = TryGetCurrentStageIndex().value(), interval = Settings().JumbleReshuffleStageInterval;
        logger.Debug("[Jumble] All items on stage {} requirements are found", stage);
        // Works on a copy, so that the lower count goes back through Replace and reaches the
        // systems that listen for it.
        JumbleCurrentStageStep step = *TryGetCurrentStageStep();
        const bool isStageOver = --step.LeftStepsToCompleteStage <= 0;
        Game().Replace(std::move(step));
        PauseLevelTimer(true);  // time must not run out during a reshuffle, while nothing can be found
        // With an interval of 3 the board is reshuffled after stages 3 and 6. Stage 0 is excluded
        // by name, since 0 % 3 is 0 as well, and the test for an interval of 0 must stand before
        // the division.
        const bool reshuffles = isStageOver && stage >= 1 && interval != 0 && stage % interval == 0;
        SetState(reshuffles ? JumbleStateType::BoardReshuffle : JumbleStateType::StageStepCalculation);
    }
};

// A popup goes as soon as the player leaves. The rest stays until the map is covered.
struct JumbleClosePopupsOnLeavingSystem : Reactive {
    JumbleClosePopupsOnLeavingSystem()
        : Reactive(Added<MapUnloadStarted>() | Added<MapLoadStarted>(), WhilePlaying, [](Batch) {
              DestroyAll(StagePopupsMatcher);
              // Without a state the systems of the run stand still, and the removed popup does not
              // start a search. Score and stage stay for now and go with the Reset state.
              Game().RemoveIfPresent<JumbleGameState>();
          }) {}
};

// These two also run when one map replaces another.
struct JumbleBackgroundRemoveSystem : Reactive {
    JumbleBackgroundRemoveSystem()
        : Reactive(Removed<MapDataRecord>(), Always, [](Batch) { DestroyAll(All<JumbleBackground>()); }) {}
};

// The reset goes through a state, so ClearRun is called by JumbleResetGameSystem. It removes the
// Reset state itself too, which leaves nothing behind for the next map.
struct JumbleResetOnMapLeftSystem : Reactive {
    JumbleResetOnMapLeftSystem()
        : Reactive(Removed<MapDataRecord>(), Always, [](Batch) {
              if (IsJumbleEnabled()) SetState(JumbleStateType::Reset);
          }) {}
};

struct JumbleResetGameSystem : OnJumbleState {
    JumbleResetGameSystem() : OnJumbleState(JumbleStateType::Reset, ClearRun) {}
};

// --- taps and finds

struct JumbleRemoveTimeOnWrongTapSystem : Reactive {
    JumbleRemoveTimeOnWrongTapSystem()
        : Reactive(Added<WrongTap>(), [](GameEntity) {
              if (IsSearching() && Game().Has<LevelTimer>())
                  AddTimeToLevelTimer(-Settings().JumbleTimerPenaltyWrongTap);
          }) {}
};

// Judges a tap on an item: the wrong one is marked for its view to shake, the right one is marked
// as Collected. That mark is what sets off the counting and the refill, so nothing is counted
// here.
struct JumbleCheckClickedItemSystem : Reactive {
    JumbleCheckClickedItemSystem() : Reactive(Added<CollectableClicked>(), IsTapped, Judge) {}

    static bool IsTapped(GameEntity item) {
        return IsPlayingJumbleMap() && item.Has<Collectable>() && !item.Has<Collected>();
    }

    static void Judge(GameEntity item) {
        // Cleared before the test for the search, so that a tap that comes too early does not
        // block the next one: the flag has to be added again to be noticed.
        item.Set<CollectableClicked>(false);
        if (!IsSearching()) return;
        const std::vector<std::string> tags = GetCollectableItemCategoriesAndItemName(item);
        const ItemId* id = item.Find<ItemId>();
        logger.Debug("Click on item '{}' with categories and item name ({}): {}", id ? id->Value : "'NO-ID'",
                     tags.size(), fmt::join(tags, ", "));
        if (!IsRequiredItem(item)) return item.Set<JumbleWrongItemClicked>(true);
        item.Set<Collected>(true);
    }
};

// Books a find: score, requirements, bonus time and the mark on the board.
struct JumbleCollectItemSystem : Reactive {
    JumbleCollectItemSystem() : Reactive(Added<Collected>(), IsJumbleFind, Collect) {}

    static void Collect(GameEntity item) {
        // The record keeps the score before the find beside the new one. With 50 points for an
        // item, a score of 300 becomes the pair 300 and 350.
        Game().Replace(JumbleScore{CurrentScore(), CurrentScore() + Settings().JumbleScorePerItemCollected});
        CountForRequirements(item);
        AddTimeToLevelTimer(Settings().JumbleBonusTimerItemCollected);
        CreateView(CorrectTapView_JumbleRef, Position3{Vec3(item.Get<Position3>().Value.XY())}, Pooled{});
    }

    // One item counts for every requirement that it matches.
    static void CountForRequirements(GameEntity item) {
        if (!TryGetCurrentStageStep()) return logger.Error("Attempting collection without jumble step requirement");
        JumbleCurrentStageStep step = *TryGetCurrentStageStep();
        const std::vector<std::string> tags = GetCollectableItemCategoriesAndItemName(item);
        const std::string& id = item.Get<ItemId>().Value;
        bool hasMatched = false;
        for (auto& [name, left] : step.StepRequirements) {
            if (std::ranges::count(tags, name) == 0) continue;
            hasMatched = true;
            // The count stops at 0, because an item can match a requirement that is already met
            // while it is asked for by another of its tags.
            const int before = std::exchange(left, std::max(left - 1, 0));
            logger.Debug("[Jumble] Item '{}' decreasing '{}' from {} to {}", id, name, before, left);
            auto* level = Game().Find<LevelTrackingInfo>();
            if (left > 0 || !level) continue;
            ++level->CollectedGroups;
            logger.Debug("[Jumble] Tracking word '{}' collected. total collected: {}", name, level->CollectedGroups);
        }
        // This replacement is the signal for the rest: it wakes the check for a finished step, the
        // removal of hints and the slot tracking. An in-place write would leave them asleep.
        Game().Replace(std::move(step));
        LogCurrentStageStep();
        if (!hasMatched)
            logger.Error("[Jumble] Expecting requirements to be decreased by item '{}', {}", id, fmt::join(tags, ", "));
    }
};

// The step is replaced with every find, so a hint lasts until the next one.
struct JumbleRemoveHintTargetOnStepCompletedSystem : Reactive {
    JumbleRemoveHintTargetOnStepCompletedSystem()
        : Reactive(Added<JumbleCurrentStageStep>(), [](Batch) {
              for (const GameEntity item : Game().Group(Any<HintTarget, CollectableHintCircle>().None<Destroyed>())) {
                  item.Set<HintTarget>(false);
                  item.Set<CollectableHintCircle>(false);
              }
          }) {}
};

// With each find, so that the record is kept however the run ends.
struct JumbleSaveScoreSystem : Reactive {
    JumbleSaveScoreSystem()
        : Reactive(Added<JumbleScore>(), WhilePlaying,
                   [](Batch) { SaveJumbleHighScore(CurrentMap()->Id, CurrentScore()); }) {}
};

// --- analytics

// Writes one field of the level's analytics record whenever `Trigger` is added or replaced. `change` names it in the
// error, and `line` begins its line in the log.
template <class Trigger>
struct JumbleTrackingSystem : Reactive {
    // The lambda keeps `change` and `line` as views, so pass literals or other text that lives as
    // long as the system. A trigger outside the jumble is ignored, since components such as
    // Timeout may come from other modes.
    JumbleTrackingSystem(std::string_view change, std::string_view line, int LevelTrackingInfo::* field, int (*value)())
        : Reactive(Added<Trigger>(), [=](Batch) {
              if (!IsPlayingJumbleMap()) return;
              auto* level = Game().Find<LevelTrackingInfo>();
              if (!level)
                  return logger.Error("[Jumble] Tracking: expected level tracking info to be available on {}", change);
              level->*field = value();
              logger.Debug("{} {}", line, level->*field);
          }) {}
};

// Stages count from 0 and the record from 1, so the first stage is written as 1.
struct JumbleTrackingStageChangedSystem : JumbleTrackingSystem<JumbleCurrentStage> {
    JumbleTrackingStageChangedSystem()
        : JumbleTrackingSystem("stage changed", "[Jumble] Tracking: stage changed", &LevelTrackingInfo::UnlockedAreas,
                               [] { return TryGetCurrentStageIndex().value() + 1; }) {}
};

struct JumbleTrackingScoreChangedSystem : JumbleTrackingSystem<JumbleScore> {
    JumbleTrackingScoreChangedSystem()
        : JumbleTrackingSystem("score changed", "[Jumble] Tracking: score changed", &LevelTrackingInfo::TotalScore,
                               CurrentScore) {}
};

// The stars are worked out when the time has run out. If the player goes on with an hourglass, the
// next timeout writes them again from the higher score.
struct JumbleTrackingStarsChangedSystem : JumbleTrackingSystem<Timeout> {
    JumbleTrackingStarsChangedSystem()
        : JumbleTrackingSystem("stars calculation", "[Jumble] Tracking: stars", &LevelTrackingInfo::LevelScore,
                               [] { return GetJumbleStarsBasedOnScore(CurrentScore()); }) {}
};

// Writes 1 while the current step has two or more requirements and 0 otherwise, so a later step
// with a single one sets it back.
struct JumbleTrackingSlotUnlockedSystem : JumbleTrackingSystem<JumbleCurrentStageStep> {
    JumbleTrackingSlotUnlockedSystem()
        : JumbleTrackingSystem("slot unlocked", "[Jumble] Tracking slot unlocked:", &LevelTrackingInfo::SlotUnlocked,
                               [] { return TryGetCurrentStageStep()->StepRequirements.size() > 1 ? 1 : 0; }) {}
};

}  // namespace

// The order matters for a tap: it is judged, counted, refilled and then checked for the end of the
// step, so each system finds the work of the one before it done. The refill has to stand before
// the check, which may start a reshuffle. The reset comes last, after the system that asks for it.
JumbleFeature::JumbleFeature() : Feature("JumbleFeature") {
    Add<InitializeJumbleConfigSystem>();
    Add<CollectRuleSystem>(GameMode::Jumble, std::make_shared<JumbleCollectRule>());
    Add<JumbleClosePopupsOnLeavingSystem>();
    Add<JumbleSurfacingPopupSystem>();
    Add<InitializeJumbleItemsSystem>();
    Add<JumbleMapPopulatedSystem>();
    Add<JumbleBackgroundCreateSystem>();
    Add<JumbleContinueWithBoosterSystem>();
    Add<JumbleRemoveTimeOnWrongTapSystem>();
    Add<JumbleStartNewGameSystem>();
    Add<JumbleCalculateStageStepSystem>();
    Add<JumbleTrackingStageChangedSystem>();
    Add<JumbleCheckStepUIRemovedSystem>();
    Add<JumbleCheckClickedItemSystem>();
    Add<JumbleCollectItemSystem>();
    Add<JumbleReplaceItemSystem>();
    Add<JumbleCheckStageStepCompletionSystem>();
    Add<JumbleReshuffleBoardSystem>();
    Add<JumbleTrackingScoreChangedSystem>();
    Add<JumbleTrackingStarsChangedSystem>();
    Add<JumbleTrackingSlotUnlockedSystem>();
    Add<JumbleSaveScoreSystem>();
    Add<JumbleRemoveHintTargetOnStepCompletedSystem>();
    Add<JumbleBackgroundRemoveSystem>();
    Add<JumbleResetOnMapLeftSystem>();
    Add<JumbleResetGameSystem>();
}
