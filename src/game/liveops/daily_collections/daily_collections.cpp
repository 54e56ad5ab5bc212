/*
 * Runs the daily set as reactive systems around one saved state. Finds on the maps run down a
 * countdown, which starts a set; its things are placed at a calm moment, the last find pays the
 * reward, and once the player has seen it the next day begins a new countdown. SetState and
 * SetQuest write the save and the matching component together, and the systems and views react to
 * the components. After loading, Restore rebuilds those components from the save.
 */
#include "game/liveops/daily_collections/daily_collections.h"

#include "app/config/config.h"
#include "base/core/log.h"
#include "ecs/value_of.h"
#include "game/boosters/spots/spots.h"
#include "game/economy/automatic_popups/automatic_popups.h"
#include "game/economy/purchases/iap_history.h"
#include "game/economy/rewards/reward_check.h"
#include "game/economy/rewards/rewards.h"
#include "game/economy/tracking/trovara_tracking.h"
#include "game/level/hud/item_card.h"
#include "game/map/device_time/day_rule.h"
#include "game/map/map_queries.h"
#include "game/map/map_records.h"
#include "game/map/sessions/calm_moment.h"
#include "game/map/tracking/mode_tracking_records.h"
#include "game/model/items/item_data.h"
#include "ui/views/create_view.h"

using namespace DailyCollectionsService;

namespace {

const Logger logger{"DailyCollections"};

const FindsCountdown Unlock{"Game.Trovara.DailyCollections.UnlockAt"};
const FindsCountdown NextQuest{"Game.Trovara.DailyCollections.NextQuestAt"};
const Persistent<DailyCollectionState> SavedState{"Game.Trovara.DailyCollections.State"};
const Persistent<std::string> QuestId{"Game.Trovara.DailyCollections.Quest"};  // of the set that was begun last
const Persistent<int> QuestDay{"Game.Trovara.DailyCollections.Day"};           // on which it was begun
const Persistent<int> CollectedAmount{"Game.Trovara.DailyCollections.Collected"};
const Persistent<bool> TutorialSeen{"Game.Trovara.DailyCollections.TutorialSeen"};

using Batch = std::span<const GameEntity>;
using enum DailyCollectionState;

const TrovaraDailyCollectionsConfig& Settings() { return Config<TrovaraDailyCollectionsConfig>(); }

// The Exists test makes sure that the very first WaitingItemCollection is stored, even if it
// equals what an empty save returns. Restore takes a missing value to mean that the feature has
// not begun.
void SetState(DailyCollectionState state) {
    if (SavedState.Get() != state || !SavedState.Exists()) SavedState.Set(state);
    Game().Replace(DailyCollectionsState{state});
}

// Returns null before the first set, and for a set that no longer exists.
const DailyCollectionQuestData* SavedQuest() {
    const std::string id = QuestId.Get();
    for (const auto& quest : Settings().Quests) {
        if (quest->ID == id) return quest.Get();
    }
    if (!id.empty()) logger.Warn("there is no daily set '{}', so the first one follows", id);
    return nullptr;
}

// Used when a set starts, after each find and on loading. The component holds a pointer to the
// configured set and its own copy of the total, so a new count always means replacing the whole
// component.
void SetQuest(const DailyCollectionQuestData& quest, int collected) {
    QuestId.Set(quest.ID);
    CollectedAmount.Set(collected);
    Game().Replace(DailyCollectionsActiveQuest{&quest, quest.Amount, collected});
    Game().Replace(DailyCollectionsQuestTracking{quest.ID, collected});
}

// The countdown is restarted before the state changes, so that whoever reacts to the state reads
// the new number and not the one left from the last set.
void WaitForFinds() {
    NextQuest.Start(Settings().ItemsToCollectForNextQuest);
    Game().Replace(DailyCollectionsLeftToCollectForNextQuest{NextQuest.FindsToGo()});
    SetState(WaitingItemCollection);
}

class DailyCollectionsUserDataSystem {
public:
    void Initialise() { The<UserData>().WhenLoaded(life, Restore); }

private:
    static void Restore() {
        Settings().StartUnlock(Unlock);
        // A player without a saved state has nothing to restore, and front() below needs at least
        // one set.
        if (!SavedState.Exists() || Settings().Quests.empty()) return;
        const DailyCollectionState state = SavedState.Get();
        Game().Replace(DailyCollectionsState{state});
        if (state == WaitingItemCollection) return;
        // A saved set that is gone from the configuration is replaced by the first one, with
        // nothing found yet.
        const DailyCollectionQuestData* saved = SavedQuest();
        const DailyCollectionQuestData& quest = saved ? *saved : *Settings().Quests.front();
        // A set that has become smaller still has one thing to find, since only a find pays.
        const int collected = saved ? std::clamp(CollectedAmount.Get(), 0, quest.Amount - 1) : 0;
        // A finished set is restored as full, so that MissingCount gives 0 and nothing more is
        // placed. If 4 were saved and Amount is now 3, an Active set comes back as 2 of 3, but a
        // Completed one as 3 of 3.
        SetQuest(quest, state == Completed || state == WaitingNextDay ? quest.Amount : collected);
    }

    Scope life{"daily set"};
};

// Unlocks the feature, counts the finds before a set, and decides whether the items list has the daily card.
struct DailyCollectionsCountFindsSystem : Reactive {
    DailyCollectionsCountFindsSystem()
        : Reactive(Added<TotalCollectedItemsInAllMaps>() | Added<MapDataRecord>() | Added<MapPopulated>(), Update) {}

    static void Update(Batch) {
        GameContext& game = Game();
        const bool isOn = IsDailyCollectionsEnabled() && Unlock.IsUnlocked(Settings().UnlockItemsCollected);
        // The state component is absent until the unlock, so this starts the first countdown once.
        if (isOn && !game.Has<DailyCollectionsState>()) WaitForFinds();
        game.Replace(DailyCollectionsLeftToCollectForNextQuest{NextQuest.FindsToGo()});

        // LeadingItemCard is also the sign for MissingCount that things may be placed, so it has
        // to go when the map does not support the set.
        const bool hasCard = isOn && AreDailyCollectionItemsSpawnableOnPlayingMap();
        if (hasCard && !game.Has<LeadingItemCard>()) {
            game.Replace(
                LeadingItemCard{DailyCollectionCardTemplate, [] { return GetState() == ActiveWaitingForSpawn; }});
        } else if (!hasCard && game.Has<LeadingItemCard>()) {
            game.Remove<LeadingItemCard>();
        }
        // The countdown may reach 0 on a map without the card. The state then waits here until a
        // map that has it.
        if (hasCard && GetState() == WaitingItemCollection && NextQuest.FindsToGo() == 0)
            SetState(ActiveWaitingForSpawn);
    }
};

struct DailyCollectionsStartQuestSystem : Reactive {
    DailyCollectionsStartQuestSystem()
        : Reactive(Added<DailyCollectionsState>(), [](GameEntity) {
              // An active set is still present when the state returned here because of a new map.
              // It goes on with its count, and no new one is started.
              if (GetState() != ActiveWaitingForSpawn || Game().Has<DailyCollectionsActiveQuest>()) return;
              // SavedQuest is read before SetQuest overwrites the id, so the rotation moves on
              // from the set that was begun last.
              SetQuest(Settings().After(SavedQuest()), 0);
              QuestDay.Set(CurrentDayNumber());
          }) {}
};

// The things end with their map, and appear again on the next.
struct DailyCollectionsMapChangedSystem : Reactive {
    DailyCollectionsMapChangedSystem()
        : Reactive(Added<MapPopulated>(), [](GameEntity) {
              if (GetState() == Active) SetState(ActiveWaitingForSpawn);
          }) {}
};

// What finds no free spot is placed after the next finds.
struct DailyCollectionsSpawnItemsSystem : Reactive {
    DailyCollectionsSpawnItemsSystem()
        : Reactive(Added<DailyCollectionsActiveQuest>() | Added<MapPopulated>() | Added<TotalCollectedItemsInAllMaps>(),
                   [this](Batch) {
                       // One wait is enough for several finds, because Spawn counts again when it
                       // runs.
                       if (MissingCount() > 0 && !waiting.IsRunning()) waiting = RunWhenCalm(SecondsAfterFind, Spawn);
                   }) {}

    // With a total of 5, 2 found and 1 still lying on the map, 2 are missing. Things already found
    // or destroyed do not count as lying there, since the found ones are in CollectedAmount.
    static int MissingCount() {
        GameContext& game = Game();
        const auto* quest = game.Find<DailyCollectionsActiveQuest>();
        if (!quest || !game.Has<LeadingItemCard>() || !AreDailyCollectionItemsSpawnableOnPlayingMap()) return 0;
        const int onMap = game.Group(All<DailyCollectionsCollectableItem>().None<Destroyed, Collected>()).Count();
        return quest->TotalToCollectAmount - quest->CollectedAmount - onMap;
    }

    static void Spawn() {
        // The map or the count may have changed during the wait.
        const int missing = MissingCount();
        if (missing <= 0) return;
        const ItemData& item = *Game().Get<DailyCollectionsActiveQuest>().QuestData->ItemData;
        const std::vector<GameEntity> things = PlaceQuestThings(item, missing);
        for (const GameEntity thing : things) {
            thing.Add(DailyCollectionsCollectableItem{&item});
            thing.Set<DailyCollectionsItemTracking>(true);
        }
        // One placed thing is enough for Active. If none found a spot, the state stays
        // ActiveWaitingForSpawn and a later find tries again.
        if (!things.empty() && GetState() != Active) SetState(Active);
    }

    Task<> waiting;
};

struct DailyCollectionsCheckItemCollectedSystem : Reactive {
    DailyCollectionsCheckItemCollectedSystem() : Reactive(Added<Collected, DailyCollectionsCollectableItem>(), Count) {}

    void Initialise() {
        // The popup only shows what Count has already granted. Since Completed is saved, a player
        // who left before seeing it is shown the popup on a later map.
        AddMapPopup({.Template = "DailyCollectionsCompletedPopup",
                     .Kind = PopupKind::Result,
                     .IsDue = [] { return GetState() == Completed && AreDailyCollectionItemsSpawnableOnPlayingMap(); },
                     .Open = OpenCompletedPopup,
                     .AtMapStart = true,
                     .Delay = SecondsAfterFlight});
    }

    static void OpenCompletedPopup() {
        CreateGamePopup("DailyCollectionsCompletedPopup", DailyCollectionsCompletedPopup{});
    }

    static void Count(GameEntity thing) {
        RemoveFoundThing(thing);
        // A copy, because SetQuest replaces the component. It keeps the count from before this
        // find: at 4 of 5, SetQuest stores 5, and 4 + 1 equals the total, so the reward is paid.
        const DailyCollectionsActiveQuest active = Game().Get<DailyCollectionsActiveQuest>();
        SetQuest(*active.QuestData, active.CollectedAmount + 1);
        if (active.CollectedAmount + 1 != active.TotalToCollectAmount) return;
        GrantRewards(active.QuestData->Rewards, "item_set_daily");
        SetState(Completed);
        TrackDailyCollectionQuestCompleteProgress();
    }
};

struct ResetDailyCollectionsSystem : Reactive {
    ResetDailyCollectionsSystem()
        : Reactive(Added<CurrentDay>() | Added<DailyCollectionsState>(), [](Batch) {
              // The day is that of the set's start. A set begun on day 10 and finished on day 12
              // gives way to the next countdown as soon as its reward is seen, which is why the
              // state is listened to as well as the day.
              if (GetState() != WaitingNextDay || QuestDay.Get() == CurrentDayNumber()) return;
              // DailyCollectionsStartQuestSystem starts nothing while this component exists.
              // QuestId stays saved, so that the next set can be chosen from it.
              Game().Remove<DailyCollectionsActiveQuest>();
              Game().Remove<DailyCollectionsQuestTracking>();
              WaitForFinds();
          }) {}
};

struct DailyCollectionsCheckTutorialTooltipShowSystem : Reactive {
    DailyCollectionsCheckTutorialTooltipShowSystem()
        : Reactive(Added<DailyCollectionsState>(), [this](GameEntity) {
              if (GetState() != Active || TutorialSeen.Get()) return;
              // Saved before the tooltip appears, so the tutorial is not repeated even if the game
              // is closed while it shows.
              TutorialSeen.Set(true);
              Game().Set<DailyCollectionsShowTutorialTooltip>(true);
              TrackDailyCollectionUnlockProgress();
              constexpr double ShownSeconds = 3;
              // The card may clear the flag sooner, when a finger closes the tooltip. In both
              // cases its removal reports the tutorial as complete.
              Later(life, ShownSeconds, [] { Game().Set<DailyCollectionsShowTutorialTooltip>(false); });
          }) {}

    void Initialise(GameContext& game) {
        listeners.On<Removed<DailyCollectionsShowTutorialTooltip>>(game, TrackDailyCollectionTutorialCompleteProgress);
    }

    Subscriptions listeners;
    Scope life{"daily set's tooltip"};
};

Faults FaultsOf(const DailyCollectionQuestData& quest) {
    Faults faults;
    if (!quest.ItemData.Get() || quest.ItemData->Id != quest.ID) faults.emplace_back("its ID is not its item's");
    // With 0 nothing would be placed and no find could complete the set. Restore also clamps to
    // Amount - 1, which must not be negative.
    if (quest.Amount < 1) faults.emplace_back("Amount must be at least 1");
    CheckRewardLines(quest.Rewards, faults);
    return faults;
}

}  // namespace

namespace DailyCollectionsService {

bool IsDailyCollectionsEnabled() {
    // A purchase stands in for the switch, but not for the sets: without any, the feature stays
    // off.
    return (Settings().IsEnabled || IapHistoryService::HasPurchasedAny()) && !Settings().Quests.empty();
}

bool AreDailyCollectionItemsSpawnableOnPlayingMap() {
    return IsDailyCollectionsEnabled() && Settings().SupportsCurrentMap();
}

// A locked feature also reads as WaitingItemCollection. Code that must tell the two apart checks
// whether DailyCollectionsState exists.
DailyCollectionState GetState() { return ValueOf<DailyCollectionsState>(WaitingItemCollection); }

void MarkRewardSeen() {
    // The test keeps a repeated or late call from pushing another state forward.
    if (GetState() == Completed) SetState(WaitingNextDay);
}

}  // namespace DailyCollectionsService

DailyCollectionsFeature::DailyCollectionsFeature() : Feature("DailyCollectionsFeature") {
    Add<DailyCollectionsUserDataSystem>();
    Add<ResetDailyCollectionsSystem>();
    Add<DailyCollectionsCountFindsSystem>();
    Add<DailyCollectionsStartQuestSystem>();
    Add<DailyCollectionsCheckItemCollectedSystem>();
    Add<DailyCollectionsMapChangedSystem>();
    Add<DailyCollectionsSpawnItemsSystem>();
    Add<DailyCollectionsCheckTutorialTooltipShowSystem>();
}

void CheckDailySets(const AssetFiles& assets, Problems& problems) { CheckEach(assets, problems, FaultsOf); }
