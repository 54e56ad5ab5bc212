/*
 * Runs a duel as a chain of states kept in one PvpActiveGameState record. A populated map sets
 * WaitForStageStart, a delay leads to Collecting, and finds are scored until somebody reaches the
 * target. StageCompleted then passes to LevelEnd after the last stage and otherwise to
 * Elimination, which goes on to LevelEnd if the human is out. The systems meet only through that
 * record and the components of the game and player entities. Leaving the mode pays a prize that is
 * still owed and clears the match.
 */
#include "game/modes/pvp/pvp_feature.h"

#include <algorithm>

#include "app/data/user_data.h"
#include "base/core/log.h"
#include "ecs/reactive.h"
#include "game/economy/automatic_popups/automatic_popups.h"
#include "game/level/flow/home_confirm_popup.h"
#include "game/level/navigation/going_home.h"
#include "game/level/navigation/leaving_mode.h"
#include "game/map/collect_rule.h"
#include "game/map/device_time/device_time.h"
#include "game/map/finds.h"
#include "game/map/loading/custom_level_provider.h"
#include "game/map/map_queries.h"
#include "game/map/map_service.h"
#include "game/map/progress/find_counters.h"
#include "game/map/tracking/level_tracking_info.h"
#include "game/map/tracking/mode_tracking_records.h"
#include "game/model/menus/ui_slots.h"
#include "game/modes/pvp/pvp_service.h"
#include "game/modes/pvp/pvp_weekend.h"
#include "services/ads/ad_service.h"
#include "ui/modals/modal_queries.h"
#include "ui/views/create_view.h"

using namespace PvpService;

namespace {

const Logger logger{"Pvp"};
const FindsCountdown AnnouncementWait{"Game.Trovara.Pvp.AnnouncementDueAt"};

// The record is replaced, not edited, because the systems wait for Added<PvpActiveGameState>; that
// event is what starts the next step.
void SetState(PvpGameState state) { Game().Replace(PvpActiveGameState{state}); }
bool IsStageRunning() { return State() == PvpGameState::Collecting; }

class PvpCollectRule : public CollectRule {
public:
    bool IsCollecting() const override { return IsStageRunning(); }
};

// A system that runs when the match enters a state.
struct OnPvpState : Reactive {
    // The filter compares with the state at the moment the system runs, so a state that was
    // replaced before its turn does not start it. The action takes no entity and runs once for the
    // whole batch.
    OnPvpState(PvpGameState state, void (*run)())
        : Reactive(
              Added<PvpActiveGameState>(), [state](GameEntity) { return State() == state; },
              [run](std::span<const GameEntity>) { run(); }) {}
};

// --- around the match

class InitializePvpSystem {
public:
    void Initialise(GameContext& game) {
        // IsShown receives the function itself and not its result, so the card can follow a
        // setting that changes later.
        AddToSlot({.Slot = UiSlot::HomeCards, .Template = "PvpLevelGridElement", .Order = 20, .IsShown = IsPvpEnabled});
        game.Create(MapQuitRule{GameMode::Pvp, [this] { Quit(life).Forget(); }});
        The<UserData>().WhenLoaded(life, Load);
    }

private:
    // Runs once the user data is there. A prize still owed is paid before IsPvpEnabled is tested,
    // so a winner gets it even if the duel has been switched off since. The cup count and the
    // player entity are made only after that test, so code that runs regardless has to check for
    // them.
    static void Load() {
        Game().Replace(PvpTracking{GetTotalMatchesPlayed()});
        PayPrizeOwed();
        if (!IsPvpEnabled()) return;
        TrySendFunnelValueOnTrackingIfNeverTrackedBefore(PvpTrackingProgressionFunnelType::Unlock);
        Game().Replace(PvpTotalEarnedCupsCount{PvpUserDataService::GetEarnedCupCount()});
        CreatePlayerEntity();
    }

    // The ad is awaited first, so the way home starts only after it is over.
    static Task<> Quit(Scope& scope) {
        co_await The<AdService>().ShowInterstitial(
            scope, GetAdCallParameters("pvp", "pvp_home_confirm_popup", "pvp_quit_level"));
        GoBackHome();
    }

    Scope life{"duel"};
};

struct PvpUpdatePlayerProfileSystem : Reactive {
    PvpUpdatePlayerProfileSystem() : Reactive(Added<PlayerProfileRecord>(), Update) {}

    // The lobby and the cards read PvpPlayerProfileData, so a changed profile has to be copied to
    // the human's entity. Having no such entity is normal while the duel is off, and is logged as
    // an error only while it is on.
    static void Update(GameEntity holder) {
        if (const GameEntity player = GetPlayerEntity()) {
            player.Replace(PvpPlayerProfileData{holder.Get<PlayerProfileRecord>().Value});
        } else if (IsPvpEnabled()) {
            logger.Error("[Pvp] Cannot find pvp player entity");
        }
    }
};

class PvpShowAnnouncementPopupSystem {
public:
    // The wait is started only while the announcement is still to come. The popup is registered in
    // any case, and IsDue decides later.
    void Initialise(UserData& data) {
        data.WhenLoaded(life, [] {
            if (IsPending())
                AnnouncementWait.StartUnlock(Settings().PvpAnnouncementCollectCount,
                                             Settings().ItemCollectCountForExistingPlayer);
        });
        AddMapPopup({.Template = "PvpSurfacingPopupView", .IsDue = IsDue, .Open = Announce});
    }

private:
    static bool IsPending() { return IsPvpEnabled() && !PvpUserDataService::GetAnnouncementPopupShown(); }
    // During the weekend event this popup holds back, because the event has its own. Otherwise
    // enough finds are needed, and a map of one of the listed modes.
    static bool IsDue() {
        const bool hasOwnPopup = Game().Has<PvpWeekendEventEnabled>();
        return IsPending() && !hasOwnPopup && AnnouncementWait.IsUnlocked(Settings().PvpAnnouncementCollectCount) &&
               std::ranges::any_of(Settings().GameModesToShowAnnouncementPopup, IsPlayerOnMapOfMode);
    }

    // Marking it as shown makes IsPending false, so it does not become due a second time.
    static void Announce() {
        CreateGamePopup("PvpSurfacingPopupView");
        PvpUserDataService::SetAnnouncementPopupShown();
    }

    Scope life{"duel announcement"};
};

// --- the match

struct PvpMapLoadedSystem : Reactive {
    // Every stage is played on a newly loaded map, so this is the entry to each stage and not just
    // to the match. Maps of other modes raise the same event and are turned away first.
    PvpMapLoadedSystem()
        : Reactive(Added<MapPopulated>(), [](GameEntity) {
              if (!IsPlayerOnMapOfMode(GameMode::Pvp)) return;
              TrySendFunnelValueOnTrackingIfNeverTrackedBefore(PvpTrackingProgressionFunnelType::FirstStart);
              SetState(PvpGameState::WaitForStageStart);
          }) {}
};

struct PvpStageStartSystem : OnPvpState {
    PvpStageStartSystem() : OnPvpState(PvpGameState::WaitForStageStart, Start) {}

    // The popup and the delayed start both hang on MapLife. If the player leaves during the delay,
    // the popup is removed and StartCollecting does not run on a map that is gone.
    static void Start() {
        LogPvp("Stage Start Delay Started!");
        CreatePlayerEntity();
        BeginStage(ItemsCount());  // the map holds as many items as its options ask for
        const GameEntity popup = CreateView("PvpStageStartPopup", OnCanvas{CanvasType::Game});
        MapLife().Defer([popup] {
            // The popup may have ended by itself before the map does, so its handle is tested
            // first.
            if (popup) popup.Set<Destroyed>(true);
        });
        Later(MapLife(), Settings().WaitForStageStartDelay, StartCollecting);
    }

    // The match is counted at its first stage, so one with three stages adds one to the total. The
    // start time is taken here, which keeps the delay out of the playing time.
    static void StartCollecting() {
        LogPvp("Stage Start Delay Ended!");
        SetState(PvpGameState::Collecting);
        if (Stage().StageIndex == 1) IncrementTotalMatchesPlayed();
        TrackPvpLevelStart();
        Game().Replace(PvpLevelStartTime{DeviceTime()});
    }
};

// A tick takes one second off, however long it was, so the opponents rest while the game is in the background.
struct PvpAIPlayerIdleStateCountdownSystem : Reactive {
    // Opponents count down only while a stage is running on a map in play, so they gain nothing
    // during the start delay or between stages.
    PvpAIPlayerIdleStateCountdownSystem()
        : Reactive(
              Added<DeviceTimeSeconds>(), [](GameEntity) { return IsStageRunning() && IsPlayingMap(); },
              [](GameEntity) { CountDownOpponents(); }) {}
};

struct PvpScoreSystem : Reactive {
    // Two sources feed one score. An opponent asks with a PvpScoreIncreaseRequest on its own
    // entity and is credited itself; a collected item is no opponent, so the human gets the point.
    PvpScoreSystem()
        : Reactive(Added<PvpScoreIncreaseRequest>() | Added<Collected>(), Counts,
                   [](GameEntity entity) { Score(entity.Has<PvpPlayerAI>() ? entity : GetPlayerEntity()); }) {}

    static bool Counts(GameEntity entity) {
        return IsStageRunning() && entity && (entity.Has<PvpScoreIncreaseRequest>() || IsItemFind(entity));
    }
};

struct PvpCheckIfStageCompletedSystem : Reactive {
    PvpCheckIfStageCompletedSystem() : Reactive(Added<PvpCollectedItemCountInStage>(), Check) {}

    // Runs after each change of a count. The first player to reach the target moves the state out
    // of Collecting, so another one who reaches it in the same frame fails the first test and
    // cannot complete the stage again.
    static void Check(GameEntity player) {
        if (!IsStageRunning() || player.Has<PvpPlayerEliminatedAtStage>() || !HasReachedTarget(player)) return;
        LogPvp("Player Won : " + player.Get<PvpPlayerId>().Value);
        SetState(PvpGameState::StageCompleted);
    }
};

struct PvpStageCompleteSystem : OnPvpState {
    PvpStageCompleteSystem() : OnPvpState(PvpGameState::StageCompleted, Complete) {}

    // IsLastStage decides whether anybody is eliminated: the last stage settles the match
    // directly, by its scores.
    static void Complete() {
        LogPvp("Stage Completed!");
        SetState(IsLastStage() ? PvpGameState::LevelEnd : PvpGameState::Elimination);
        TrackStageComplete(false);
    }
};

// The confirm popup for going home is closed first, or it would stay open together with the
// result. The delay belongs to the map, so leaving within that time cancels the popup.
void ShowRoundEndPopupWithDelay(double seconds) {
    Later(MapLife(), seconds, [] {
        DestroyModal("HomeConfirmPopup");
        CreateGamePopup("PvpStageCompletedPopupView");
    });
}

struct PvpEliminationSystem : OnPvpState {
    PvpEliminationSystem() : OnPvpState(PvpGameState::Elimination, Eliminate) {}

    // The loser is marked with the index of this stage, by which the result popup later tells a
    // fresh elimination from an older one. If an opponent is out, the popup is scheduled here. If
    // the human is out, the state goes on to LevelEnd and PvpGameOverSystem schedules it, so it
    // comes once either way.
    static void Eliminate() {
        const GameEntity loser = StageLoser();
        loser.Add(PvpPlayerEliminatedAtStage{Stage().StageIndex});
        if (loser.Has<PvpPlayerAI>()) {
            ShowRoundEndPopupWithDelay(1);
        } else {
            SetState(PvpGameState::LevelEnd);
        }
        LogPvp(" Eliminated Player Id: " + loser.Get<PvpPlayerId>().Value);
    }
};

struct PvpGameOverSystem : OnPvpState {
    PvpGameOverSystem() : OnPvpState(PvpGameState::LevelEnd, End) {}

    // Win comes before the popup is scheduled, because the popup shows the prize that Win has put
    // down as owed.
    static void End() {
        if (HasPlayerWon()) Win();
        ShowRoundEndPopupWithDelay(1);
        LogPvp("Level Completed!");
    }

    // The prize is only owed at this point. The result popup pays or drops it, and Load and
    // PvpCleanMatchDataSystem pay whatever is still open, so a player who leaves without choosing
    // does not lose it.
    static void Win() {
        OwePrize(GetRandomReward());
        if (Game().Has<PvpWeekendEventEnabled>()) OnPvpWeekendTrophyCollected();
        // The record exists only if the duel was enabled when the user data loaded. The stored
        // count and the record are raised together, so the card at home shows the new number.
        if (const auto* cups = Game().Find<PvpTotalEarnedCupsCount>()) {
            PvpUserDataService::SetEarnedCupCount(cups->Value + 1);
            Game().Replace(PvpTotalEarnedCupsCount{cups->Value + 1});
        }
    }
};

// The player leaves for the home screen or for a map of another mode.
struct PvpCleanMatchDataSystem : Reactive {
    PvpCleanMatchDataSystem() : Reactive(Added<HomeRequest>() | Added<MapLoadStarted>(), IsLeaving, Clean) {}

    static bool IsLeaving(GameEntity request) { return LeavesMode(GameMode::Pvp, request); }

    // The data of the latest map goes even when no match is active. The prize and the tracking
    // come before ClearMatch, as both still need the match; the tracking also depends on the state
    // it ended in.
    static void Clean(std::span<const GameEntity>) {
        Game().RemoveIfPresent<PvpLatestPlayedMapData>();
        if (State() == PvpGameState::Inactive) return;
        LogPvp("PvpCleanMatchDataSystem");
        PayPrizeOwed();
        if (IsStageRunning() || State() == PvpGameState::LevelEnd) TrackStageComplete(true);
        ClearMatch();
    }
};

}  // namespace

// In this order an opponent's find is scored, ends the stage and decides the match within one frame.
PvpFeature::PvpFeature() : Feature("PvpFeature") {
    Add<CollectRuleSystem>(GameMode::Pvp, std::make_shared<PvpCollectRule>());
    Add<InitializePvpSystem>();
    Add<PvpUpdatePlayerProfileSystem>();
    Add<PvpShowAnnouncementPopupSystem>();
    Add<PvpMapLoadedSystem>();
    Add<PvpStageStartSystem>();
    Add<PvpAIPlayerIdleStateCountdownSystem>();
    Add<PvpScoreSystem>();
    Add<PvpCheckIfStageCompletedSystem>();
    Add<PvpStageCompleteSystem>();
    Add<PvpEliminationSystem>();
    Add<PvpGameOverSystem>();
    Add<PvpCleanMatchDataSystem>();
    Add<EnablePvpWeekendSystem>();
}
