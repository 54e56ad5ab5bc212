/*
 * Decides when a race week begins and ends, how many places finds are worth, what a new board
 * looks like and whether a popup may open. The state lives in components of the game, while a few
 * records here outlive a restart. A new board comes from StartLeaderboard, which draws the players
 * and sets rank and climb; ReturnToWeekBefore restores a kept board instead. Two orders matter: a
 * week is kept before its values are overwritten, and a league-up is paid before MoveToNextLeague
 * changes the league and clears the paid mark.
 */
#include "game/liveops/hunt_race/hunt_race_service.h"

#include <algorithm>
#include <cmath>
#include <ranges>

#include "app/config/config.h"
#include "app/data/persistent.h"
#include "app/device/taptic_feedback.h"
#include "app/tracking/tracking.h"
#include "base/math/random.h"
#include "ecs/value_of.h"
#include "game/economy/coins/coins_service.h"
#include "game/economy/rewards/rewards.h"
#include "game/liveops/ad_breaks/ad_break_service.h"
#include "game/map/device_time/device_time.h"
#include "game/map/device_time/period_timer.h"
#include "game/map/loading/custom_level_provider.h"
#include "game/map/map_service.h"
#include "game/map/tracking/level_tracking_info.h"
#include "game/model/menus/ui_slots.h"
#include "game/model/modes/game_mode_data.h"
#include "game/modes/profile/player_profile.h"
#include "services/ads/ad_service.h"
#include "ui/views/create_view.h"

namespace {

const Logger logger{"HuntRace"};

// Saved together with the rewards of a league-up, and kept until the next board starts.
const Persistent<bool> IsLeagueUpPaid{"Game.Trovara.HuntRaceLeaderboard.LeagueUpDue"};
const PeriodTimer WeekTimer{"Game.Trovara.HuntRaceLeaderboard.BeforeStart"};

// A clock that is wrong for a moment may end the week. Its board is kept until the next week ends.
struct WeekBefore {
    DateTime Start;
    LeaderboardLeagueType League = LeaderboardLeagueType::Officer;
    int Rank = 0, Players = 0, Finds = 0, PlayerPercentage = 0;
    bool IsLeagueUpPaid = false;
};
// A new member of the struct needs a line here too, or it is left out of the saved record.
template <class F>
void Fields(F& f, WeekBefore& w) {
    f("Start", w.Start);
    f("League", w.League);
    f("Rank", w.Rank);
    f("Players", w.Players);
    f("Finds", w.Finds);
    f("PlayerPercentage", w.PlayerPercentage);
    f("IsLeagueUpPaid", w.IsLeagueUpPaid);
}
const Persistent<WeekBefore> Before{"Game.Trovara.HuntRaceLeaderboard.WeekBefore"};

// Copies the board as it stands, so it has to run before any value is replaced. Without a start
// time there is no week to keep, as at the first unlock, and the record stays as it was.
void KeepWeek() {
    const auto* start = Game().Find<LeaderboardStartTime>();
    if (!start) return;
    Before.Set({.Start = start->Value,
                .League = ValueOf<LeaderboardCurrentLeague>(),
                .Rank = ValueOf<LeaderboardCurrentRank>(),
                .Players = ValueOf<HuntRacePlayerOnLeaderboardAmount>(),
                .Finds = ValueOf<LeaderboardTotalCollectedAmount>(),
                .PlayerPercentage = ValueOf<LeaderboardPlayerPercentage>(),
                .IsLeagueUpPaid = IsLeagueUpPaid.Get()});
}

// Sorts the bounds, so a range configured the wrong way round works too. The upper bound itself is
// not drawn: 2 and 3 give 2.
int DrawBetween(int first, int end) {
    return The<RandomServices>().Game.Int(std::min(first, end), std::max(first, end));
}

// Searches by league and not by position, so the config may list its entries in any order. A
// league without an entry is a fatal config error. The result refers into the given vector and
// lives only as long as that does.
template <class Entry>
const Entry& EntryOf(const std::vector<Entry>& entries, LeaderboardLeagueType league) {
    const auto found = std::ranges::find(entries, league, &Entry::LeagueType);
    if (found == entries.end()) Fail("Couldn't find a league with id {}", NameOf(league));
    return *found;
}

std::string LeagueTrackingName() { return LowerCase(NameOf(LeaderboardService::CurrentLeague())); }

// The number of joins goes along with each step, and 1 stands in when it has not been set yet.
void TrackHuntRaceLeaderboardProgressionFunnel(const std::string& step) {
    const std::string joins = ToText(ValueOf<LeaderboardLifetimeJoins>(1));
    The<Tracking>().TrackEvent(fmt::format("feature_funnel -> key: huntrace_league, step: {}, arg1: {}, ", step, joins),
                               "feature_funnel", {{"key", "huntrace_league"}, {"step", step}, {"arg1", joins}});
}

}  // namespace

void TrackLeaderboardStart() { TrackHuntRaceLeaderboardProgressionFunnel("huntrace_start"); }
// Names the current league, so it has to be called before the move: leaving Officer gives
// "officer_levelup".
void TrackLeaderboardLeagueUp() { TrackHuntRaceLeaderboardProgressionFunnel(LeagueTrackingName() + "_levelup"); }
void TrackLeaderboardEnd() { TrackHuntRaceLeaderboardProgressionFunnel("huntrace_end"); }

const std::vector<ProductReward>& LeaderboardLeagueAttributes::GetRewards() const {
    return IsCurrencyEnabled() ? CurrencyRewardData : ChestRewardData;
}

// A first number of 0 is refused because ItemsNeededToLeagueUp would have no earlier number to
// fall back on. On failure the given value stays untouched.
bool FromText(std::string_view text, FindsToLeagueUp& finds) {
    CommaList read;
    if (!FromText(text, read) || read.Values.front() == 0) return false;
    finds.Values = std::move(read.Values);
    return true;
}

namespace LeaderboardService {

static Period CurrentWeek() {
    const DateTime start = ValueOf<LeaderboardStartTime>();
    return {start, start + Week};
}
static TimeSpan TimeLeftOfWeek() { return WeekTimer.TimeLeft(CurrentWeek(), DeviceTime()); }

// Without a start time the week has not ended, which also keeps the end popup away from a race
// that has no board.
bool IsEnd() { return Game().Has<LeaderboardStartTime>() && TimeLeftOfWeek() <= TimeSpan{}; }
void ObserveClock() { WeekTimer.Observe(CurrentWeek(), DeviceTime()); }

bool IsRunning() { return Game().Has<LeaderboardInitialized>() && !IsEnd(); }

// The day alone decides, not the hour. On a Saturday before 03:00 the start therefore lies up to
// three hours ahead of now.
DateTime GetWeekStartDateTime(DateTime now) {
    using namespace std::chrono;
    return GetLastDateForDay(floor<days>(now), Saturday) + hours(3);
}

// Subtracting weekdays gives 0 to 6 days and never a negative number. From a Friday back to
// Saturday it is 6, so January 8, 2027 leads to January 2; a Saturday leads to itself.
std::chrono::sys_days GetLastDateForDay(std::chrono::sys_days date, std::chrono::weekday dayOfWeek) {
    return date - (std::chrono::weekday(date) - dayOfWeek);
}

LeaderboardLeagueType CurrentLeague() { return ValueOf<LeaderboardCurrentLeague>(); }

// Relies on the leagues having consecutive numbers. The last league is its own successor.
LeaderboardLeagueType NextLeague(LeaderboardLeagueType league) {
    return league == LastLeague ? league : static_cast<LeaderboardLeagueType>(static_cast<int>(league) + 1);
}

std::string NameKey(LeaderboardLeagueType league) { return fmt::format("League.{}", NameOf(league)); }

bool IsLeagueEndless() { return GetLeagueAttributes(CurrentLeague()).IsEndlessLeague; }

int ItemsNeededToLeagueUp() {
    // The position comes from the address of the entry, which works only because
    // GetLeagueAttributes returns a reference into this same vector. The numbers in the list
    // follow the order of the config entries.
    const auto index =
        &GetLeagueAttributes(CurrentLeague()) - Config<LeaderboardConfig>().LeaderboardLeagueAttributes.data();
    // A league without a number needs as many finds as the one before, or nobody could leave it.
    int needed = 0;
    // Keeps the last positive number up to the league's position. With 40,0,90 the first two
    // leagues need 40 and the third 90, and leagues beyond the end of the list need 90 as well.
    for (const int finds : Game().Get<ItemsNeededToLeagueUpList>().Values | std::views::take(index + 1)) {
        if (finds > 0) needed = finds;
    }
    return needed;
}

const LeaderboardLeagueAttributes& GetLeagueAttributes(LeaderboardLeagueType league) {
    return EntryOf(Config<LeaderboardConfig>().LeaderboardLeagueAttributes, league);
}

const LeaderboardLeagueSpesification& GetLeagueSpecification(LeaderboardLeagueType league) {
    return EntryOf(Config<LeaderboardConfig>().LeagueSpecifications, league);
}

// The player's rank is in the middle with the same number of ranks on both sides: with half at 3,
// rank 10 gives 7 to 13.
std::vector<int> GetRanks(int currentRank, int rowCount) {
    const int half = GetPlayerIndex(rowCount);
    std::vector<int> ranks;
    for (int rank = currentRank - half; rank <= currentRank + half; ++rank) ranks.push_back(rank);
    return ranks;
}

// Spreads the way from the last place to LeagueUpRank evenly over the needed finds. With 2100
// players and a LeagueUpRank of 100, 300 finds cover 2000 places, so one find brings 6.67, rounded
// to 7. Finds beyond the needed number are cut off, so 500 finds where 200 are needed still give
// 2000 places.
int PlacesGained(int players, int itemsNeeded, int finds) {
    if (itemsNeeded <= 0) return 0;
    const float placesPerFind = static_cast<float>(players - LeagueUpRank) / static_cast<float>(itemsNeeded);
    return static_cast<int>(std::lrint(placesPerFind * static_cast<float>(std::min(finds, itemsNeeded))));
}

}  // namespace LeaderboardService

namespace HuntRaceLeaderboardService {

using namespace LeaderboardService;

const TrovaraHuntRaceLeaderboardConfig& Settings() { return Config<TrovaraHuntRaceLeaderboardConfig>(); }
bool IsFeatureEnabled() { return Settings().IsHuntRaceLeaderboardEnabled; }
bool IsFeatureEnabledAndUnlocked() { return IsFeatureEnabled() && Game().Has<LeaderboardInitialized>(); }
// A missing counter reads as 1, so it never counts as ready to unlock.
bool IsFeatureUnlockStateChanged() {
    return IsFeatureEnabled() && ValueOf<HuntRaceLeaderboardLeftToCollectToUnlock>(1) < 1;
}

bool IsPlayingSupportedMap() {
    const GameModeData* mode = GetCurrentMode();
    return IsFeatureEnabledAndUnlocked() && mode && std::ranges::count(Settings().UnsupportedModes, mode->Type) == 0;
}

int GetAmountOfPlayerOnCurrentLeaderboard() { return ValueOf<HuntRacePlayerOnLeaderboardAmount>(); }

// Zero stands for every case without a running week: switched off, not unlocked or ended.
TimeSpan GetRemainingTimeForWeeklyLeaderboard() {
    return Game().Has<LeaderboardStartTime>() && IsFeatureEnabled() && IsRunning() ? TimeLeftOfWeek() : TimeSpan{};
}

std::optional<DateTime> TryGetWeeklyLeaderboardEndTime() {
    if (!IsFeatureEnabledAndUnlocked()) return std::nullopt;
    if (const auto* start = Game().Find<LeaderboardStartTime>()) return start->Value + Week;
    logger.Error("LeaderboardStartTime component supposed to exists, check code");
    return std::nullopt;
}

// The race is marked as unlocked first, because starting the week and showing the intro both
// refuse a locked race. The counter is removed only after the start of the week, which reads it to
// choose the length of the first climb. The buttons are refreshed last, when their conditions have
// changed.
void UnlockLeaderboardFeature() {
    if (IsFeatureEnabledAndUnlocked()) return;
    Game().Set<LeaderboardInitialized>(true);
    StartNewWeeklyHuntRace();
    ShowLeaderboardIntroPopup();
    if (Game().Has<HuntRaceLeaderboardLeftToCollectToUnlock>())
        Game().Remove<HuntRaceLeaderboardLeftToCollectToUnlock>();
    RefreshUiSlots();
}

// KeepWeek comes first, while the old values are still there. The start is the latest Saturday, so
// a race unlocked on a Friday has less than a day to run under a steady clock.
void StartNewWeeklyHuntRace() {
    if (!IsFeatureEnabledAndUnlocked()) return;
    KeepWeek();
    WeekTimer.Begin(DeviceTime());
    Game().Replace(LeaderboardStartTime{GetWeekStartDateTime(DeviceTime())});
    Game().Replace(LeaderboardWeeklyClaimStatus{});
    Game().Replace(LeaderboardPlayerPercentage{100});
    Game().Replace(LeaderboardTotalCollectedAmount{0});
    Game().Replace(LeaderboardPreviousCollectedAmount{0});
    // The counter exists until the unlock, and again from the next start of the game. So the climb is short only if the
    // game has run on since the unlock.
    const int climb = Game().Has<HuntRaceLeaderboardLeftToCollectToUnlock>() ? 50 : 10;
    StartLeaderboard(climb, LeaderboardLeagueType::Officer);
    // Picked up by the join system, which counts and tracks the new week.
    Game().Create(LeaderboardStartNewWeekRequest{});
}

bool IsInWeekBefore() {
    const DateTime now = DeviceTime(), start = ValueOf<LeaderboardStartTime>();
    // A flight to another time zone may set the clock back by up to a day. The ended week stays ended then.
    if (!Before.Exists() || Period{start - std::chrono::days(1), start + Week}.Contains(now)) return false;
    // Only the one kept week can come back. A clock set to any other past time leaves the current
    // board in place.
    const DateTime before = Before.Get().Start;
    return Period{before, before + Week}.Contains(now);
}

void ReturnToWeekBefore() {
    // Copied before KeepWeek overwrites the record. The two boards thus change places, and the one
    // left now can return in the same way.
    const WeekBefore week = Before.Get();
    KeepWeek();
    WeekTimer.Begin(DeviceTime());
    Game().Replace(LeaderboardStartTime{week.Start});
    Game().Replace(LeaderboardCurrentLeague{week.League});
    Game().Replace(LeaderboardCurrentRank{week.Rank});
    Game().Replace(HuntRacePlayerOnLeaderboardAmount{week.Players});
    Game().Replace(LeaderboardTotalCollectedAmount{week.Finds});
    // Equal to the total, so the restored finds do not bring places a second time.
    Game().Replace(LeaderboardPreviousCollectedAmount{week.Finds});
    Game().Replace(LeaderboardPlayerPercentage{week.PlayerPercentage});
    Game().Replace(LeaderboardRankIncreaseAmount{0});
    Game().Replace(LeaderboardRankDecreaseAmount{0});
    // Restored with the board, so a league-up that was already paid in that week is not paid
    // again.
    IsLeagueUpPaid.Set(week.IsLeagueUpPaid);
}

static void SetAmountOfPlayersOnLeaderboard(LeaderboardLeagueType league) {
    const MinMax<int> range = GetLeagueAttributes(league).IsEndlessLeague
                                  ? Settings().EndlessLeaderboardPlayerAmountRange
                                  : Settings().LeaderboardPlayerAmountRange;
    Game().Replace(HuntRacePlayerOnLeaderboardAmount{DrawBetween(range.Min, range.Max)});
}

// Makes the player look as if the first climb had just happened: with 2000 players and a climb of
// 50 the rank is 1950 and the increase to show is 50. The players are drawn before the rank is
// computed from them, and the league is set before the popup interval, which differs in an endless
// league. Deleting the paid mark lets the new board pay its own league-up.
void StartLeaderboard(int initialIncrease, LeaderboardLeagueType league) {
    SetAmountOfPlayersOnLeaderboard(league);
    Game().Replace(LeaderboardCurrentLeague{league});
    Game().Replace(LeaderboardCurrentRank{GetAmountOfPlayerOnCurrentLeaderboard() - initialIncrease});
    Game().Replace(LeaderboardRankIncreaseAmount{initialIncrease});
    Game().Replace(LeaderboardRankDecreaseAmount{0});
    IsLeagueUpPaid.Delete();
    SetInitialAmountLeftToCollectToShowProgressPopup();
}

void MoveToNextLeague() { StartLeaderboard(The<RandomServices>().Game.Int(10, 15), NextLeague(CurrentLeague())); }

// May be called for each find in the league-up zone; the saved mark lets only the first call on a
// board pay. The rewards are those of the league being entered, while the tracking names the one
// being left.
void PayLeagueUp() {
    if (CurrentLeague() == LastLeague || IsLeagueUpPaid.Get()) return;
    IsLeagueUpPaid.Set(true);
    GrantRewards(GetLeagueAttributes(NextLeague(CurrentLeague())).GetRewards(), LeagueTrackingName() + "_huntrace");
    TrackLeaderboardLeagueUp();
}

// --- the progress popup

bool IsShowLeaderboardPopupOnAmountCollectedActive() {
    // An interval of 0,0 in the config switches the progress popup off.
    return IsFeatureEnabledAndUnlocked() &&
           Settings().ShowProgressPopupAtCollectedIntervalMinMaxRange != CommaList{{0, 0}};
}

bool IsProgressPopupOnlyOnAdBreakModeActive() {
    return IsFeatureEnabledAndUnlocked() && AdBreakService::CanBreakWithPopupCome();
}

// The counter is not reset here. It stays at 0 until the popup leads to the ad, so a break that
// shows no popup does not use up the interval.
bool ShouldShowProgressPopupOnAdBreak() {
    return IsProgressPopupOnlyOnAdBreakModeActive() && IsShowLeaderboardPopupOnAmountCollectedActive() &&
           ValueOf<HuntRaceLeftToCollectToShowLeaderboard>(1) < 1;
}

void SetInitialAmountLeftToCollectToShowProgressPopup() {
    constexpr int DefaultFinds = 20;
    if (!IsShowLeaderboardPopupOnAmountCollectedActive()) return;
    // The endless league has an interval of its own, so the current league must be set before this
    // runs. A list with fewer than two numbers falls back to 20 finds.
    const std::vector<int>& range = IsLeagueEndless()
                                        ? Settings().ShowProgressPopupAtCollectedIntervalEndlessMinMaxRange.Values
                                        : Settings().ShowProgressPopupAtCollectedIntervalMinMaxRange.Values;
    if (range.size() < 2)
        logger.Error("ShowProgressPopupAtCollectedIntervalMinMaxRange should contain at least 2 values.");
    Game().Replace(
        HuntRaceLeftToCollectToShowLeaderboard{range.size() < 2 ? DefaultFinds : DrawBetween(range[0], range[1])});
}

void ShowAdBreakFromLeaderboardProgressPopup() {
    SetInitialAmountLeftToCollectToShowProgressPopup();
    The<AdService>()
        .ShowInterstitial(MapLife(), GetAdCallParameters("AdBreak", "leaderboard_progress_ad_break"))
        .Forget();
}

// --- views

static GameEntity ShowUIIfEnabledAndUnlocked(std::string templateName) {
    // A refused popup comes back as an empty entity, which callers must test before they use it.
    if (!IsFeatureEnabledAndUnlocked()) {
        logger.Error("[Hunt Race] Attempting to show {}, but Hunt Race is Enabled {} is unlocked {} ", templateName,
                     IsFeatureEnabled(), Game().Has<LeaderboardInitialized>());
        return {};
    }
    TapticFeedback(ImpactFeedback::Medium);
    return CreateGamePopup(std::move(templateName));
}

GameEntity ShowLeaderboardIntroPopup() {
    if (!IsFeatureEnabledAndUnlocked()) return {};
    // Set only after the check above, so a refused intro is not recorded as seen.
    Game().Set<LeaderboardIntroPopupSeen>(true);
    return ShowUIIfEnabledAndUnlocked("HuntRaceLeaderboardIntroView");
}

GameEntity ShowLeaderboardProfilePopup() {
    PlayerProfileUserDataService::SetHasSelectedAvatarOnFirstSession();
    return ShowUIIfEnabledAndUnlocked("PickYourAvatarUIPopup");
}

GameEntity ShowLeaderboardRankPopup() { return ShowUIIfEnabledAndUnlocked("LeaderboardRankupPopupView"); }
GameEntity ShowLeaderboardLeaguesPopup() { return ShowUIIfEnabledAndUnlocked("LeaderboardLeaguesPopupView"); }
GameEntity ShowLeaderboardLeagueUpPopup() { return ShowUIIfEnabledAndUnlocked("LeaderboardLeagueRankUpPopupView"); }

// Only reports and shows the end. The values of the ended week stay in place until
// StartNewWeeklyHuntRace replaces them, so the popup can still read the final rank.
GameEntity ShowLeaderboardEndOfWeek() {
    TrackLeaderboardEnd();
    return ShowUIIfEnabledAndUnlocked("LeaderboardLeagueWeekEndPopupView");
}

}  // namespace HuntRaceLeaderboardService
