/*
 * Runs quests in which one runaway item is placed on the map and finding it grants a random
 * reward. WantedActiveQuest on the game context is the quest in progress, and adding
 * WantedQuestResult ends it: ResetWantedQuestSystem clears up, then either the countdown to the
 * next quest runs or, after a skip, the next one starts at once. The quest's id, its seconds and
 * the countdowns are saved, so Restore can resume after a restart. The systems depend on the order
 * in which WantedFeature adds them.
 */
#include "game/modes/wanted/wanted.h"

#include "app/assets/assets.h"
#include "app/config/config.h"
#include "base/core/log.h"
#include "base/math/random.h"
#include "game/boosters/spots/spots.h"
#include "game/economy/automatic_popups/automatic_popups.h"
#include "game/economy/rewards/reward_check.h"
#include "game/economy/rewards/rewards.h"
#include "game/level/hud/flying_elements.h"
#include "game/map/items/collectable_view.h"
#include "game/map/map_queries.h"
#include "game/map/map_records.h"
#include "game/model/menus/ui_slots.h"
#include "game/model/worlds/sponsorship.h"
#include "ui/views/create_view.h"

namespace {

const Logger logger{"Wanted"};

const FindsCountdown Unlock{"Game.Trovara.Wanted.UnlockAt"};
const FindsCountdown NextQuest{"Game.Trovara.Wanted.NextQuestAt"};
const Persistent<std::string> QuestInProgress{"Game.Trovara.Wanted.QuestInProgress"};
// Kept apart from the quest in progress, so a sponsor's quest does not lose the place in the
// rotation.
const Persistent<std::string> LastRegularQuest{"Game.Trovara.Wanted.LastRegularQuest"};
const Persistent<bool> IsSponsorQuestOver{"Game.Trovara.Wanted.{0}.Over"};  // the quest's id
const Persistent<int> ActiveSeconds{"Game.Trovara.Wanted.ActiveSeconds"};
const Persistent<int> CompletedCount{"Game.Trovara.Wanted.CompletedCount"};

using Batch = std::span<const GameEntity>;

const WantedConfig& Settings() { return Config<WantedConfig>(); }
// Empty lists count as switched off, because choosing a quest or a reward needs at least one
// element.
bool IsEnabled() { return Settings().IsEnabled && !Settings().Quests.empty() && !Settings().PossibleRewards.empty(); }
bool IsInPlay() { return IsEnabled() && Settings().SupportsCurrentMap(); }

const WantedQuestData* SponsorQuest() {
    const std::string* key = SponsorshipService::GetActiveWantedQuestData();
    return key ? Assets<WantedQuestData>().Find(*key) : nullptr;
}

const WantedQuestData* FindRegularQuest(const std::string& id) {
    const auto found = std::ranges::find_if(Settings().Quests, [&](const auto& quest) { return quest->Id == id; });
    return found == Settings().Quests.end() ? nullptr : found->Get();
}

// A sponsor's quest goes first until it is over, then the rotation resumes. With quests A, B and C
// and B as the last regular one, the sponsor's is followed by C, then A.
const WantedQuestData& ChooseNextQuest() {
    const WantedQuestData* sponsored = SponsorQuest();
    if (sponsored && !IsSponsorQuestOver[sponsored->Id].Get()) return *sponsored;
    const std::string lastId = LastRegularQuest.Get();
    const WantedQuestData* last = FindRegularQuest(lastId);
    if (!last && !lastId.empty()) logger.Warn("there is no wanted quest '{}', so the first one follows", lastId);
    return Settings().After(last);
}

// Both waits must be over, so the longer one counts: 20 finds to the unlock and 35 to the next
// quest give 35.
int FindsToGo() {
    return std::max(Unlock.UnlockTotal(Settings().UnlockItemsCollected) - TotalFinds(), NextQuest.FindsToGo());
}

void UpdateCounter() { Game().Replace(WantedCollectedItemsLeftForNextQuest{FindsToGo()}); }

// A result counts as well, so the button stays after the find, and no new quest is due while the
// result is there.
bool HasPoster() {
    const GameContext& game = Game();
    return (game.Has<WantedActiveQuest>() || game.Has<WantedQuestResult>()) && IsInPlay();
}

bool IsNextQuestDue() { return IsInPlay() && !HasPoster() && FindsToGo() == 0; }
void AnnounceNextQuest() {
    if (WantedService::TryStartNextWantedQuest()) WantedService::OpenPoster();
}

// If the saved quest is gone, as after a sponsor's campaign, the counter is still due and the next quest starts.
class InitializeWantedQuestOrNextQuestCounterSystem {
public:
    void Initialise() {
        AddToSlot({.Slot = UiSlot::HudLeft, .Template = "WantedButton", .Order = 40, .IsShown = HasPoster});
        AddMapPopup(
            {.Template = "WantedQuestPopup", .IsDue = IsNextQuestDue, .Open = AnnounceNextQuest, .AtMapStart = true});
        AddMapPopup({.Template = "WantedCompletedPopup",
                     .Kind = PopupKind::Result,
                     .IsDue = [] { return Game().Has<WantedQuestResult>() && IsInPlay(); },
                     .Open = [] { CreateGamePopup(SponsorshipService::GetCurrentWantedQuestCompletedPopupRef()); },
                     .AtMapStart = true,
                     .Delay = SecondsAfterFlight});
        // The saved values can be read only once the user's data is loaded.
        The<UserData>().WhenLoaded(life, Restore);
    }

private:
    static void Restore() {
        Settings().StartUnlock(Unlock);
        const std::string id = QuestInProgress.Get();
        const WantedQuestData* sponsored = SponsorQuest();
        // The sponsor's quest is compared first, as it need not be among the regular ones.
        const WantedQuestData* quest = sponsored && sponsored->Id == id ? sponsored : FindRegularQuest(id);
        if (!quest) return;
        // Restored without a map or a view. SpawnWantedItemSystem adds them when it places the
        // runaway.
        Game().Replace(WantedActiveQuest{quest});
        Game().Replace(WantedQuestActiveSeconds{ActiveSeconds.Get()});
    }

    Scope life{"wanted"};
};

struct CheckCollectWantedItemSystem : Reactive {
    CheckCollectWantedItemSystem()
        : Reactive(Added<Collected, WantedCollectableItem>(), CompleteQuestAndCalculateRewards) {}

    // ResetWantedQuestSystem ends the quest in this frame, so the reward and that mark are in one save.
    static void CompleteQuestAndCalculateRewards(GameEntity runaway) {
        GameContext& game = Game();
        const WantedQuestData& quest = *runaway.Get<WantedCollectableItem>().QuestData;
        // The result below keeps a pointer to this reward, so it must refer to the element in the
        // settings and not to a local copy.
        const ProductReward& reward = The<RandomServices>().Game.Element(Settings().PossibleRewards);
        GrantRewards({&reward, 1}, "wanted");
        CompletedCount.Set(CompletedCount.Get() + 1);
        game.Replace(WantedQuestResult{WantedResultType::Completed, &quest, &reward});

        FlyingElementInfo flight = FlyingItem(*quest.ItemData);
        flight.StartInWorld = runaway.Get<Position3>().Value.XY();
        flight.MoveDelay = 0.4f;
        flight.ShowTrail = flight.HasShine = true;
        if (const auto* poster = game.Find<WantedUIWidget>()) flight.Target = poster->Value;
        SpawnFlyingElement("Wanted", std::move(flight)).Set<WantedFlyingElement>(true);
        // Comes last, because the flight takes its start from the runaway's position.
        RemoveFoundThing(runaway);
    }
};

struct ResetWantedQuestSystem : Reactive {
    ResetWantedQuestSystem() : Reactive(Added<WantedQuestResult>(), Reset) {}

    static void Reset(GameEntity holder) {
        GameContext& game = Game();
        const WantedQuestResult result = holder.Get<WantedQuestResult>();
        // A sponsor's quest is over after a skip too, and is not offered again.
        if (result.QuestData == SponsorQuest()) IsSponsorQuestOver[result.QuestData->Id].Set(true);
        QuestInProgress.Delete();
        // Done before UpdateCounter, which would otherwise publish the old number. A skip starts
        // no countdown.
        if (result.ResultType == WantedResultType::Completed) NextQuest.Start(Settings().ItemsToCollectForNextQuest);
        UpdateCounter();
        // The runaway that was found is left out, as CheckCollectWantedItemSystem removes it.
        for (const GameEntity runaway : game.Group(All<WantedCollectableItem>().None<Collected>())) {
            runaway.Set<Destroyed>(true);
        }
        game.Remove<WantedActiveQuest>();
        game.Set<WantedQuestSkippable>(false);
    }
};

// Has to run after ResetWantedQuestSystem, since TryStartNextWantedQuest refuses while the old
// quest is active. The result is then removed, or the popup for a completed quest would become
// due.
struct StartNextWantedOnPreviousSkippedSystem : Reactive {
    StartNextWantedOnPreviousSkippedSystem()
        : Reactive(Added<WantedQuestResult>(), [](GameEntity holder) {
              if (holder.Get<WantedQuestResult>().ResultType != WantedResultType::Skipped) return;
              WantedService::TryStartNextWantedQuest();
              Game().Remove<WantedQuestResult>();
          }) {}
};

struct CountFindsToNextQuestSystem : Reactive {
    CountFindsToNextQuestSystem()
        : Reactive(Added<TotalCollectedItemsInAllMaps>() | Added<MapPopulated>(), [](Batch) { UpdateCounter(); }) {}
};

// Without a free spot it tries again after the next find.
struct SpawnWantedItemSystem : Reactive {
    SpawnWantedItemSystem()
        : Reactive(Added<WantedActiveQuest>() | Added<MapPopulated>() | Added<TotalCollectedItemsInAllMaps>(), Spawn) {}

    static void Spawn(Batch) {
        GameContext& game = Game();
        if (!game.Has<WantedActiveQuest>() || !game.Has<MapPopulated>() || game.Has<MapComplete>() || !IsInPlay())
            return;
        // Allows one runaway at a time. Those marked Destroyed do not count: after a skip, the old
        // one may still exist in the frame in which the next quest starts.
        if (!game.Group(All<WantedCollectableItem>().None<Collected, Destroyed>()).IsEmpty()) return;
        const WantedQuestData* quest = game.Get<WantedActiveQuest>().Quest;
        // Without a free spot the list is empty, and the quest stays active with nothing placed.
        for (const GameEntity runaway : PlaceQuestThings(*quest->ItemData, 1)) {
            runaway.Add(WantedCollectableItem{quest});
            runaway.Add(ItemTrackingOverrideId{"wanted_" + quest->Id});
            // This triggers the system again, and the check for an existing runaway ends that
            // second run.
            game.Replace(WantedActiveQuest{quest, CurrentMap(), ViewOf<CollectableView>(runaway)});
        }
    }
};

// The runaway's view ends with its map.
struct ForgetWantedItemSystem : Reactive {
    ForgetWantedItemSystem()
        : Reactive(Removed<WantedCollectableItem>(), Always, [](Batch) {
              GameContext& game = Game();
              if (!game.Has<WantedActiveQuest>()) return;
              if (!game.Group(All<WantedCollectableItem>().None<Collected>()).IsEmpty()) return;
              // Keeps the quest but drops the map and the view, which would otherwise point to
              // something gone. The change also triggers SpawnWantedItemSystem.
              game.Replace(WantedActiveQuest{game.Get<WantedActiveQuest>().Quest});
          }) {}
};

struct CountWantedActiveSecondsSystem : Reactive {
    CountWantedActiveSecondsSystem() : Reactive(Added<SecondsOnGamePlay>(), IsCounting, Count) {}

    static bool IsCounting(GameEntity) {
        return Game().Has<WantedActiveQuest>() && !WantedService::CanSkipQuest() && IsInPlay();
    }
    static void Count(GameEntity) {
        constexpr int SaveEverySeconds = 10;
        const int seconds = Game().Get<WantedQuestActiveSeconds>().Value + 1;
        Game().Replace(WantedQuestActiveSeconds{seconds});
        // Saves now and then instead of every second, and once more at the limit so that the right
        // to skip survives a restart. With a limit of 45, it saves at 10, 20, 30, 40 and 45.
        if (seconds % SaveEverySeconds == 0 || WantedService::CanSkipQuest()) ActiveSeconds.Set(seconds);
    }
};

// Counting stops once a skip is possible, so a flag cleared by DeactivateNotification is not set
// again a second later. The skip itself stays possible.
struct CheckWantedQuestSkippableSystem : Reactive {
    CheckWantedQuestSkippableSystem()
        : Reactive(
              Added<WantedQuestActiveSeconds>(), [](GameEntity) { return WantedService::CanSkipQuest(); },
              [](GameEntity) { Game().Set<WantedQuestSkippable>(true); }) {}
};

// The systems dereference ItemData without a test, so a quest that lacks it must be caught here.
Faults FaultsOf(const WantedQuestData& quest) {
    if (!quest.Id.empty() && quest.ItemData && quest.Portrait) return {};
    return {"needs an Id, ItemData and a Portrait"};
}

}  // namespace

namespace WantedService {

bool TryStartNextWantedQuest() {
    GameContext& game = Game();
    if (game.Has<WantedActiveQuest>() || !IsInPlay()) return false;
    const WantedQuestData& quest = ChooseNextQuest();
    QuestInProgress.Set(quest.Id);
    // Only a regular quest moves the rotation on.
    if (&quest != SponsorQuest()) LastRegularQuest.Set(quest.Id);
    ActiveSeconds.Set(0);
    game.Replace(WantedActiveQuest{&quest, CurrentMap()});
    game.Replace(WantedQuestActiveSeconds{});
    RefreshUiSlots();
    return true;
}

bool CanSkipQuest() {
    const GameContext& game = Game();
    // Relies on the seconds being set wherever a quest is made active, as Restore and
    // TryStartNextWantedQuest do.
    return game.Has<WantedActiveQuest>() && game.Get<WantedQuestActiveSeconds>().Value >= Settings().SecondsToSkip;
}

void DeactivateNotification() { Game().Set<WantedQuestSkippable>(false); }

void OpenPoster() {
    const GameContext& game = Game();
    if (!game.Has<WantedActiveQuest>() || !Game().Group(All<WantedProgressPopup>()).IsEmpty()) return;
    CreateGamePopup(SponsorshipService::GetCurrentWantedQuestPopupRef(), WantedProgressPopup{});
}

int CompletedQuestsCount() { return CompletedCount.Get(); }

}  // namespace WantedService

// The order passes data on within a frame: a find adds the result, the reset ends the quest, and a
// skip then starts the next. Forgetting comes before spawning, so a lost runaway is replaced from
// a clean record.
WantedFeature::WantedFeature() : Feature("WantedFeature") {
    Add<InitializeWantedQuestOrNextQuestCounterSystem>();
    Add<CheckCollectWantedItemSystem>();
    Add<ResetWantedQuestSystem>();
    Add<StartNextWantedOnPreviousSkippedSystem>();
    Add<CountFindsToNextQuestSystem>();
    Add<ForgetWantedItemSystem>();
    Add<SpawnWantedItemSystem>();
    Add<CountWantedActiveSecondsSystem>();
    Add<CheckWantedQuestSkippableSystem>();
}

void CheckWanted(const AssetFiles& assets, const std::string& file, const std::string& sponsorshipFile,
                 Problems& problems) {
    CheckEach(assets, problems, FaultsOf);
    Faults faults;
    CheckRewardLines(Settings().PossibleRewards, faults);
    ReportFaults(file, "PossibleRewards", faults, problems);
    // SponsorQuest treats an unknown key as no sponsor, so during play a wrong key would go
    // unnoticed.
    for (const std::string& key : Config<SponsorshipConfig>().SponsorshipWantedQuestData) {
        if (!Assets<WantedQuestData>().Find(key)) ReportFaults(sponsorshipFile, key, {"is no wanted quest"}, problems);
    }
}
