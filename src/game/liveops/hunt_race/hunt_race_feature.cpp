/*
 * Turns finds into progress in a weekly race with leagues, using reactive systems that communicate
 * through components of the game. A find raises the collected total, the new total becomes places,
 * and the resulting rank decides whether a league-up is paid and its chain of popups started.
 * Before the unlock, finds lower a counter instead, and at zero the race begins at a calm moment.
 * Clock ticks bring back a kept week or show the end of the current one. The order in which the
 * constructor at the end adds the systems matters, with saving last.
 */
#include "game/liveops/hunt_race/hunt_race_feature.h"

#include <algorithm>
#include <cmath>

#include "app/data/saved_record.h"
#include "base/core/log.h"
#include "base/math/numbers.h"
#include "base/math/random.h"
#include "ecs/reactive.h"
#include "ecs/value_of.h"
#include "game/economy/automatic_popups/automatic_popups.h"
#include "game/liveops/ad_breaks/ad_break_records.h"
#include "game/liveops/hunt_race/hunt_race_service.h"
#include "game/map/device_time/device_time.h"
#include "game/map/finds.h"
#include "game/map/loading/custom_level_provider.h"
#include "game/map/map_queries.h"
#include "game/map/map_service.h"
#include "game/map/sessions/calm_moment.h"
#include "game/model/menus/ui_slots.h"
#include "ui/modals/modal_service.h"

namespace {

using namespace HuntRaceLeaderboardService;
using namespace LeaderboardService;
using Batch = std::span<const GameEntity>;

const Logger logger{"HuntRace"};

int CountOf(Batch finds) { return static_cast<int>(finds.size()); }

// Pickups and the items of a frenzy count too.
bool IsFind(GameEntity thing) { return IsNewFind(thing) && thing.Has<Collectable>(); }
// The map check also requires the race to be enabled and unlocked, so finds made before the unlock
// do not pass this filter.
bool IsRaceFind(GameEntity thing) { return IsFind(thing) && IsPlayingSupportedMap(); }

// --- saved values

using RaceRecords = SavedRecords<LeaderboardLifetimeJoins, LeaderboardPlayerPercentage, LeaderboardCurrentRank,
                                 HuntRacePlayerOnLeaderboardAmount, LeaderboardTotalCollectedAmount,
                                 LeaderboardCurrentLeague, HuntRaceLeftToCollectToShowLeaderboard>;

// By hand: the countdown to the unlock begins at another number for a player who has found much already, the claims are
// one record with three keys, and the week's start is saved as a text.
const Persistent<int> LeftToUnlock{"Game.Trovara.HuntRaceLeaderboard.LeftToUnlock"};
const Persistent<int> ClaimedCoins{"Game.Trovara.HuntRaceLeaderboard.ClaimedCoins"};
const Persistent<int> ClaimedPuzzles{"Game.Trovara.HuntRaceLeaderboard.ClaimedPuzzles"};
const Persistent<int> ClaimedLeagues{"Game.Trovara.HuntRaceLeaderboard.ClaimedLeagues"};
const Persistent<std::string> WeekStart{"Game.Trovara.HuntRaceLeaderboard.StartDateTime"};

std::string StartText(DateTime start) { return FormatText("{0:yyyy-MM-dd HH:mm:ss}", {start}); }

// The space becomes a T for parsing, so "2027-01-02 03:00:00" is read as "2027-01-02T03:00:00".
// Formatting the result again must give the same text, which refuses a text that parses but has
// another form than StartText writes. The caller answers an empty result with a new week.
std::optional<DateTime> ReadWeekStart() {
    const std::string text = StoredWeekStart();
    DateTime start;
    if (!FromText(ReplaceFirst(text, " ", "T"), start) || StartText(start) != text) return std::nullopt;
    return start;
}

// A saved counter wins, even at 0. Without one, earlier finds are taken off the threshold: with
// 100 needed and 30 found, 70 are left. With 100 or more found nothing would be left, so the
// separate number for existing users applies.
int InitialAmountToUnlock() {
    if (LeftToUnlock.Exists()) return LeftToUnlock.Get();
    const int missing = Settings().UnlockAtCollectedAmount - TotalFinds();
    return missing > 0 ? missing : Settings().UnlockAtCollectedAmountForExistingUsers;
}

struct InitializeHuntRaceSystem {
    void Initialise(GameContext& game) {
        AddToSlot({.Slot = UiSlot::HudCorner,
                   .Template = "HuntRaceLeaderboardInGameButton",
                   .IsShown = IsPlayingSupportedMap});
        AddToSlot({.Slot = UiSlot::HomeButtons,
                   .Template = "LeaderboardEntryButtonView",
                   .Order = 20,
                   .IsShown = IsFeatureEnabledAndUnlocked});
        // The popup is opened only if it is due, and the result is true only if one was really
        // created.
        game.Replace(
            AdBreakPopupReplacement{[] { return ShouldShowProgressPopupOnAdBreak() && ShowLeaderboardRankPopup(); }});
        game.Replace(ItemsNeededToLeagueUpList{Settings().ItemsToMoveLeagueUpCommaSeparated.Values});
        game.Replace(HuntRaceLeaderboardLeftToCollectToUnlock{InitialAmountToUnlock()});

        // Restored also while the race is switched off, so that a remote value can switch it on again at any time.
        SavedRecords<LeaderboardInitialized, LeaderboardIntroPopupSeen>::Restore();
        // A locked race has no board to restore. The unlock creates one through
        // StartNewWeeklyHuntRace.
        if (!game.Has<LeaderboardInitialized>()) return;
        RaceRecords::Restore();
        // A saved number outside the leagues would make the lookup of the league's attributes
        // fail, so it is brought into range first.
        game.Replace(LeaderboardCurrentLeague{std::clamp(CurrentLeague(), LeaderboardLeagueType::Officer, LastLeague)});
        game.Replace(LeaderboardWeeklyClaimStatus{{ClaimedCoins.Get(), ClaimedPuzzles.Get()}, ClaimedLeagues.Get()});
        // Equal to the restored total, so that LeaderboardMovePointSystem sees a difference of 0
        // and gives no places again for finds of an earlier session.
        game.Replace(LeaderboardPreviousCollectedAmount{ValueOf<LeaderboardTotalCollectedAmount>()});
        game.Replace(LeaderboardRankIncreaseAmount{0});
        game.Replace(LeaderboardRankDecreaseAmount{0});
        if (const std::optional<DateTime> start = ReadWeekStart()) {
            game.Replace(LeaderboardStartTime{*start});
        } else {
            // Without a readable start the end of the week is unknown, so a new week replaces the
            // restored board. No start time exists at this point, so KeepWeek stores nothing.
            StartNewWeeklyHuntRace();
        }
    }
};

// Runs last, so that everything a frame has changed is saved together with what the frame has paid.
struct SaveHuntRaceSystem : Reactive {
    SaveHuntRaceSystem()
        : Reactive(
              RaceRecords::AnyChanged() | Added<LeaderboardWeeklyClaimStatus>() | Added<LeaderboardPlayerName>() |
                  Added<LeaderboardStartTime>(),
              [](GameEntity) { return IsFeatureEnabledAndUnlocked(); }, Save) {}

    static void Save(Batch) {
        RaceRecords::Save();
        SavedRecords<LeaderboardInitialized, LeaderboardIntroPopupSeen, LeaderboardPlayerName>::Save();
        const auto& [claimed, lastLeague] = Game().Get<LeaderboardWeeklyClaimStatus>();
        ClaimedCoins.Set(claimed.CoinAmount);
        ClaimedPuzzles.Set(claimed.PuzzlePieces);
        ClaimedLeagues.Set(lastLeague);
        if (const auto* start = Game().Find<LeaderboardStartTime>()) WeekStart.Set(StartText(start->Value));
    }
};

// --- the unlock and the week

struct HuntRaceDecreaseUnlockLeftOnCollectSystem : Reactive {
    HuntRaceDecreaseUnlockLeftOnCollectSystem() : Reactive(Added<Collected>(), Counts, CountDown) {}

    static bool Counts(GameEntity thing) {
        return IsFind(thing) && IsFeatureEnabled() && !IsFeatureEnabledAndUnlocked() &&
               !IsPlayerOnMapOfMode(GameMode::Journey);
    }

    // A batch may hold more finds than are left: 2 left and 5 found gives 0, not -3.
    static void CountDown(Batch finds) {
        const int left = ValueOf<HuntRaceLeaderboardLeftToCollectToUnlock>() - CountOf(finds);
        Game().Replace(HuntRaceLeaderboardLeftToCollectToUnlock{std::max(left, 0)});
    }
};

struct HuntRaceCheckUnlockSystem : Reactive {
    HuntRaceCheckUnlockSystem() : Reactive(Added<HuntRaceLeaderboardLeftToCollectToUnlock>(), Check) {}

    static void Check(Batch) {
        if (!IsFeatureEnabled()) return;
        // Saved ahead of the unlock, which removes the component that this value is read from.
        LeftToUnlock.Set(ValueOf<HuntRaceLeaderboardLeftToCollectToUnlock>());
        // At a wrong moment the counter stays at 0, and the check comes again when it is next
        // written, by another find or at the next start of the game.
        const bool isGoodMoment = IsCalmMoment() && CanInterruptMap();
        if (IsFeatureUnlockStateChanged() && isGoodMoment) UnlockLeaderboardFeature();
    }
};

struct LeaderboardPlayerLifetimeJoinSystem : Reactive {
    LeaderboardPlayerLifetimeJoinSystem() : Reactive(Added<LeaderboardStartNewWeekRequest>(), Join) {}

    // A batch counts as one join, however many requests it holds. The number is raised before the
    // tracking call, which sends it along.
    static void Join(Batch requests) {
        Game().Replace(LeaderboardLifetimeJoins{ValueOf<LeaderboardLifetimeJoins>() + 1});
        TrackLeaderboardStart();
        for (const GameEntity request : requests) request.Destroy();
    }
};

// The tick also comes when the clock is set back.
struct ReturnToWeekBeforeSystem : Reactive {
    ReturnToWeekBeforeSystem()
        : Reactive(Added<DeviceTimeMinutes>(), [](GameEntity) {
              if (!IsFeatureEnabledAndUnlocked()) return;
              ObserveClock();
              // A league-up under way would later call MoveToNextLeague on the board that was just
              // brought back, so the return waits for a later tick.
              if (!Game().Has<LeaderboardReadyToLeagueUp>() && IsInWeekBefore()) ReturnToWeekBefore();
          }) {}
};

// The ended week goes on until its popup is confirmed. A league-up that is under way finishes first.
class HuntRaceLeaderboardEndWeekSystem : public Reactive {
public:
    // Checked when a map has finished loading and at the hour ticks, so a week that ran out
    // elsewhere is noticed on the next supported map.
    HuntRaceLeaderboardEndWeekSystem()
        : Reactive(
              Removed<LevelLoading>() | Added<DeviceTimeHours>(),
              [](GameEntity) { return IsPlayingSupportedMap() && IsEnd(); }, [this](Batch) { EndWeek(); }) {}

private:
    void EndWeek() {
        // A tick can come while the popup is still open. The kept handle then prevents a second
        // popup and a second tracked end.
        if (popup || Game().Has<LeaderboardReadyToLeagueUp>() || Game().Has<LevelLoading>()) return;
        logger.Debug("[Hunt Race] Hunt Race is completed, show leaderboard week completed");
        popup = ShowLeaderboardEndOfWeek();
    }

    GameEntity popup;
};

// --- finds

struct HuntRaceUpdateLeaderboardMoveAmountSystem : Reactive {
    HuntRaceUpdateLeaderboardMoveAmountSystem()
        : Reactive(Added<Collected>(), IsRaceFind, [](Batch finds) {
              Game().Replace(
                  LeaderboardTotalCollectedAmount{ValueOf<LeaderboardTotalCollectedAmount>() + CountOf(finds)});
          }) {}
};

struct LeaderboardMovePointSystem : Reactive {
    LeaderboardMovePointSystem() : Reactive(Added<LeaderboardTotalCollectedAmount>(), Move) {}

    // In a normal league each find is worth the same number of places. In an endless one the curve
    // gives the places per find from the height on the board: rank 500 of 2000 is height 0.75, and
    // if the curve yields 2 there, 3 finds bring 6 places.
    static int PlacesFor(int finds) {
        const int players = GetAmountOfPlayerOnCurrentLeaderboard();
        if (!IsLeagueEndless()) return PlacesGained(players, ItemsNeededToLeagueUp(), finds);
        const float height = 1 - Ratio(ValueOf<LeaderboardCurrentRank>(), players);
        return static_cast<int>(
            std::lrint(Settings().EndlessLeaderboardProgressCurve(height) * static_cast<float>(finds)));
    }

    // Works on the difference between the totals, so it doesn't matter how many finds came in one
    // frame. The previous total is then moved up, or the same finds would count again. A new or
    // restored board sets both totals equal and ends at the zero check.
    static void Move(Batch) {
        const int total = ValueOf<LeaderboardTotalCollectedAmount>();
        const int finds = total - ValueOf<LeaderboardPreviousCollectedAmount>();
        if (finds == 0) return;
        const int rank = ValueOf<LeaderboardCurrentRank>();
        // Only places that were really gained are shown, or a player at the top would climb the same ones for ever.
        const int increase = std::min(PlacesFor(finds), rank - BestPositionOnLeaderboard);
        // The decrease is a random share of the increase, for example 0.2 of 10 places is 2. It is
        // only added up beside the increase; the rank itself moves by the full increase.
        const MinMax<float> shares = Settings().FakeRankDownNormalizedRange;
        const float share = The<RandomServices>().Game.Float(shares.Min, shares.Max);
        const int decrease = static_cast<int>(std::lrint(share * static_cast<float>(increase)));
        Game().Replace(LeaderboardPreviousCollectedAmount{total});
        Game().Replace(LeaderboardRankIncreaseAmount{ValueOf<LeaderboardRankIncreaseAmount>() + increase});
        Game().Replace(LeaderboardRankDecreaseAmount{ValueOf<LeaderboardRankDecreaseAmount>() + decrease});
        Game().Replace(LeaderboardCurrentRank{rank - increase});
    }
};

class HuntRaceLeaderboardShowProgressPopupSystem : public Reactive {
public:
    HuntRaceLeaderboardShowProgressPopupSystem() : Reactive(Added<Collected>(), IsRaceFind, CountDown) {}

    void Initialise() {
        // The counter reaching 0 opens nothing by itself. The popup service asks IsDue and calls
        // Open.
        AddMapPopup({.Template = "LeaderboardRankupPopupView", .IsDue = IsDue, .Open = Open, .Delay = 0.5});
    }

private:
    static void CountDown(Batch finds) {
        const int left = ValueOf<HuntRaceLeftToCollectToShowLeaderboard>() - CountOf(finds);
        Game().Replace(HuntRaceLeftToCollectToShowLeaderboard{std::max(left, 0)});
    }

    static bool IsDue() {
        return IsPlayingSupportedMap() && IsShowLeaderboardPopupOnAmountCollectedActive() &&
               !IsProgressPopupOnlyOnAdBreakModeActive() && !Game().Has<LeaderboardReadyToLeagueUp>() &&
               ValueOf<HuntRaceLeftToCollectToShowLeaderboard>() == 0;
    }

    static void Open() {
        // Drawn anew before the popup opens, because IsDue would stay true with the counter at 0.
        SetInitialAmountLeftToCollectToShowProgressPopup();
        ShowLeaderboardRankPopup();
    }
};

// --- the league-up

// However the chain ends, the next find can start it again.
struct LeagueUpUnderWay {
    // While the flag is set, the progress popup, the end of the week, the return to the week
    // before and a second chain are all held back. Leaving the map in the middle of the chain
    // destroys this object too, which clears the flag.
    LeagueUpUnderWay() { Game().Set<LeaderboardReadyToLeagueUp>(true); }
    ~LeagueUpUnderWay() { Game().Set<LeaderboardReadyToLeagueUp>(false); }
};

// The rewards are paid already; the popups only present them.
Task<> RunLeagueUp(Scope& map) {
    ModalService& modals = The<ModalService>();
    {
        const LeagueUpUnderWay underWay;
        // The league is captured once, when the chain starts. The last popup therefore still gets
        // the league that was left, although the board has moved on by then. The popup may be
        // empty if the race was switched off meanwhile.
        const auto untilCloses = [&map, &modals, step = LeagueUpStep{CurrentLeague()}](GameEntity popup) {
            if (popup) popup.Add(step);
            return modals.AwaitUntilCloses(map, popup);
        };
        SetInitialAmountLeftToCollectToShowProgressPopup();
        co_await untilCloses(ShowLeaderboardRankPopup());
        co_await untilCloses(ShowLeaderboardLeaguesPopup());
        // Moves only after two popups have closed, so both still show the old board. A chain cut
        // short before this line leaves the league unchanged.
        MoveToNextLeague();
        co_await untilCloses(ShowLeaderboardLeagueUpPopup());
    }
    // Outside the block, so the flag is already cleared. It shows the first climb on the new
    // board.
    ShowLeaderboardRankPopup();
}

struct CheckLeaderboardIsReadyToLeagueUpSystem : Reactive {
    CheckLeaderboardIsReadyToLeagueUpSystem() : Reactive(Added<Collected>(), IsRaceFind, Check) {}

    static void Check(Batch) {
        // A smaller rank is better, so the zone is reached at LeagueUpRank or below. The last
        // league has nowhere to go.
        if (ValueOf<LeaderboardCurrentRank>() > LeagueUpRank || CurrentLeague() == LastLeague) return;
        PayLeagueUp();  // the week may end before a calm moment comes, for example after the last find of a map
        if (IsCalmMoment() && !Game().Has<LeaderboardReadyToLeagueUp>()) RunLeagueUp(MapLife()).Forget();
    }
};

}  // namespace

std::string StoredWeekStart() { return WeekStart.Get(); }

// The total, the places and the league-up check follow each other so that a find is judged by the
// rank it leads to. The return to a kept week comes before the end-of-week check, and the join
// after the unlock that requests it.
HuntRaceLeaderboardFeature::HuntRaceLeaderboardFeature() : Feature("HuntRaceLeaderboardFeature") {
    Add<InitializeHuntRaceSystem>();
    Add<HuntRaceUpdateLeaderboardMoveAmountSystem>();
    Add<LeaderboardMovePointSystem>();
    Add<CheckLeaderboardIsReadyToLeagueUpSystem>();
    Add<ReturnToWeekBeforeSystem>();
    Add<HuntRaceLeaderboardEndWeekSystem>();
    Add<HuntRaceLeaderboardShowProgressPopupSystem>();
    // After the systems that count, so that the find which unlocks the race is not its first.
    Add<HuntRaceDecreaseUnlockLeftOnCollectSystem>();
    Add<HuntRaceCheckUnlockSystem>();
    Add<LeaderboardPlayerLifetimeJoinSystem>();
    Add<SaveHuntRaceSystem>();
}
