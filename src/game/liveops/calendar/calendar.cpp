/*
 * Runs a calendar of daily levels: it decides which days are open, builds a level for a date from
 * borrowed designs and pays milestones for the days completed in a month. A start request stores
 * the level in DailyCalendar and asks for its map. A win on that map completes the day and pays
 * what is due, while loading another map drops the record of the month. Two saved counts for each
 * month, paid and shown, keep rewards from being given or presented twice; showing follows paying.
 */
#include "game/liveops/calendar/calendar.h"

#include <algorithm>

#include "app/config/config.h"
#include "app/data/saved_record.h"
#include "game/economy/rewards/reward_check.h"
#include "game/economy/rewards/rewards.h"
#include "game/level/navigation/home_records.h"
#include "game/liveops/daily_bonus/daily_bonus.h"
#include "game/map/device_time/device_time.h"
#include "game/map/map_records.h"
#include "game/map/map_service.h"
#include "game/map/sessions/session_records.h"
#include "game/model/config/daily_config.h"
#include "game/model/config/trovara_config.h"
#include "game/model/menus/page_rules.h"
#include "game/model/worlds/special_levels.h"
#include "game/model/worlds/world_data.h"

namespace {

// Month 3 of year 2030 with "MilestonesPaid" gives a key ending in "2030.3.MilestonesPaid".
// Changing the format would lose the saved counts, and milestones would be paid again.
Persistent<int> CountOf(const DailyEventMonthData& month, std::string_view name) {
    return Persistent<int>(fmt::format("Game.Trovara.Daily.Event.{}.{}.{}", month.Year, month.Month, name));
}

bool AreAllDaysUnlocked() { return The<AppContext>().Has<AllDailyUnlockedCheat>(); }

CalendarDate DateOf(DateTime time) {
    // floor rounds down also for times before the epoch, where a plain duration cast would round
    // towards zero and land on the next day.
    const std::chrono::year_month_day date(std::chrono::floor<std::chrono::days>(time));
    return {{static_cast<int>(date.year()), static_cast<int>(static_cast<unsigned>(date.month()))},
            static_cast<int>(static_cast<unsigned>(date.day()))};
}

// The challenges in the order in which the days borrow them: a hard one after every three special ones.
std::vector<const MapData*> Designs() {
    std::vector<const MapData*> designs = AllSpecialLevelsMixed();
    const MapListData* hard = Config<TrovaraConfig>().HardLevels.Get();
    for (std::size_t i = 0; hard && i < hard->Maps.size(); ++i) {
        // Hard maps go to index 3, 7, 11 and so on, which leaves three special ones before each.
        // Once the special ones run out, min puts the rest at the end: with five special maps, the
        // second hard one goes to 6 instead of 7.
        const auto place = static_cast<std::ptrdiff_t>(std::min(4 * i + 3, designs.size()));
        designs.insert(designs.begin() + place, hard->Maps[i].Get());
    }
    return designs;
}

// MakeDailyLevel relies on these conditions: without a design its modulo would divide by zero.
bool HasCalendar() {
    const DailyConfig& config = Config<DailyConfig>();
    return config.DailyLevels.Get() && config.DailyWorld.Get() && !Designs().empty();
}

std::optional<PageLock> CalendarLock() {
    if (AreAllDaysUnlocked()) return std::nullopt;
    return LockedUntilWorlds(Config<DailyConfig>().DailyUnlockMapsCountRequirement);
}

bool HasCalendarNews() { return !Game().Has<DailyEventSeen>() || DailyBonusService::IsGiftReady(); }

struct InitializeDailyEventsSystem {
    void Initialise() {
        // HasCalendar is evaluated once, when the lambda is made, while the lock and the news are
        // functions that are asked again.
        SetTabRules(
            UiTab::Daily,
            {.IsShown = [has = HasCalendar()] { return has; }, .Lock = CalendarLock, .HasNews = HasCalendarNews});
    }
};

using DailyEventTutorialCompleteUserDataSystem = UserDataSystem<DailyEventTutorialComplete>;

void StartDay(const StartDailyEventRequest& request) {
    GameContext& game = Game();
    // The month record marks a day in progress, so a second request, such as from a double tap, is
    // dropped.
    if (game.Has<DailyEventMonthDataRecord>() || game.Has<LevelLoading>()) return;
    DailyCalendar& calendar = The<DailyCalendar>();
    const DailyEventMonthData& month = request.MonthData;
    // This comes before the load request, because LeaveDailyEventSystem compares the new map with
    // the last started one and would otherwise take the daily map for a different one.
    calendar.Start({month, request.Day, request.EventMap});
    // A day that was begun stays free, also when it is tried again after midnight.
    if (!AreAllDaysUnlocked()) month.UnlockDay(request.Day);

    game.Set<DailyEventComplete>(false);
    game.Replace(DailyEventMonthDataRecord{calendar.Stable(month)});
    game.Replace(DailyEventCurrentDay{request.Day});
    // Day 7 of month 3 in 2030 gives the seed 20300307, so each try of a day has the same one. The
    // request holds a raw pointer; the calendar shares ownership of the map.
    game.Create(LoadMapRequest{.MapData = request.EventMap.get(),
                               .Options = {.RandomSeed = month.Year * 10000 + month.Month * 100 + request.Day},
                               .TrackingInfo = {"daily_menu", request.WatchedAd ? "rewarded" : "progression"}});
}

struct StartDailyEventSystem : Reactive {
    StartDailyEventSystem()
        : Reactive(Added<StartDailyEventRequest>(),
                   [](GameEntity request) { StartDay(request.Get<StartDailyEventRequest>()); }) {}
};

// Going home ends the day. This covers a map that is loaded straight from it.
struct LeaveDailyEventSystem : Reactive {
    LeaveDailyEventSystem()
        : Reactive(Added<MapDataRecord>(), [](GameEntity) {
              GameContext& game = Game();
              const DailyCalendar& calendar = The<DailyCalendar>();
              // Before the first day is started there is no Map, and nothing is removed. Loading
              // the same daily map again keeps the record.
              const bool isOtherMap = calendar.LastStarted().Map && !calendar.IsLastStarted(CurrentMap());
              if (isOtherMap) game.RemoveIfPresent<DailyEventMonthDataRecord>();
          }) {}
};

// Runs in the frame of the win, so the day, its milestone and the map's completion are in one save.
struct CompleteDailyEventSystem : Reactive {
    CompleteDailyEventSystem()
        : Reactive(Added<MapWon>(), [](GameEntity) {
              const DailyCalendar& calendar = The<DailyCalendar>();
              if (!calendar.IsLastStarted(CurrentMap())) return;
              const DailyLevelData& level = calendar.LastStarted();
              // The day must be completed before the payment, which counts the completed days of
              // the month.
              level.MonthData.CompleteDay(level.Index);
              PayReachedMilestones(level.MonthData);
              Game().Set<DailyEventComplete>(true);
          }) {}
};

Faults FaultsOf(const DailyEventData& data) {
    Faults faults;
    for (int before = 0; const DailyEventMilestone& milestone : data.Milestones) {
        // Starting from 0 also rejects a first milestone without days. The strict order matters
        // because PayReachedMilestones stops at the first one not reached.
        if (milestone.Days <= before) faults.emplace_back("each milestone needs more Days than the one before");
        before = milestone.Days;
        CheckRewardLines(milestone.Rewards, faults);
    }
    return faults;
}

}  // namespace

// The day changes at midnight UTC, not at the player's local midnight.
CalendarDate CalendarToday() { return DateOf(DeviceTimeUtc()); }

DailyEventMonthData FirstCalendarMonth() {
    // If the device clock is set back before the first session, today's month wins. The first
    // month is thus never after the last, as the clamp in ShownMonth requires.
    return std::min(DateOf(Game().Get<FirstGameSession>().Value).Month, CalendarToday().Month);
}

DailyEventMonthData LastAvailableMonth() { return CalendarToday().Month.Plus(AreAllDaysUnlocked() ? 12 : 0); }

bool IsCurrentMonth(const DailyEventMonthData& month) { return month == CalendarToday().Month; }
bool IsInFuture(const DailyEventMonthData& month) { return month > CalendarToday().Month && !AreAllDaysUnlocked(); }

bool IsDayAvailable(const CalendarDate& date) {
    if (AreAllDaysUnlocked()) return true;
    return IsCurrentMonth(date.Month) ? date.Day <= CalendarToday().Day : !IsInFuture(date.Month);
}

int AvailableDaysCount(const DailyEventMonthData& month) {
    // Counting down from the end works because the open days run from the first without gaps: on
    // the 10th the current month gives 10, a past month all its days and a future one 0.
    int days = month.DaysCount();
    while (days > 0 && !IsDayAvailable({month, days})) --days;
    return days;
}

// Today is free, and so is a day already begun or completed. It does not ask whether the day is
// open; that is for IsDayAvailable.
bool NeedsVideo(const CalendarDate& date) {
    return date != CalendarToday() && !AreAllDaysUnlocked() && !date.Month.IsDayUnlocked(date.Day) &&
           !date.Month.IsDayCompleted(date.Day);
}

DailyLevelData MakeDailyLevel(const CalendarDate& date) {
    const auto [year, month] = date.Month;
    const std::vector<const MapData*> designs = Designs();
    const std::chrono::sys_days day = std::chrono::year(year) / month / date.Day;
    // Neighbouring days take neighbouring designs: with 10 designs, day number 20003 since the
    // epoch takes index 3 and the next day index 4. Adding or moving a design changes the level of
    // other dates too, past ones included.
    const MapData& design = *designs[static_cast<std::size_t>(day.time_since_epoch().count()) % designs.size()];
    MapData map{.Id = fmt::format("Daily_{}_{}_{}", year, month, date.Day),
                .MapIconOverrideRef = design.MapIconOverrideRef,
                .GameMode = design.GameMode,
                .WorldData = Config<DailyConfig>().DailyWorld,
                .Areas = design.Areas,
                .ItemsRef = design.ItemsRef,
                .LevelVariantsReference = {design.Id, &design}};
    return {date.Month, date.Day, std::make_shared<const MapData>(std::move(map))};
}

std::span<const DailyEventMilestone> CalendarMilestones() { return Config<DailyConfig>().DailyLevels->Milestones; }

int DaysNeeded(const DailyEventMilestone& milestone, const DailyEventMonthData& month) {
    // A milestone of 30 days needs 28 in a month of 28, so it can be reached in every month.
    return std::min(milestone.Days, month.DaysCount());
}

int MilestonesPaid(const DailyEventMonthData& month) {
    // The clamp keeps subspan in bounds when the configuration now has fewer milestones than were
    // paid.
    return std::clamp(CountOf(month, "MilestonesPaid").Get(), 0, static_cast<int>(CalendarMilestones().size()));
}

void PayReachedMilestones(const DailyEventMonthData& month) {
    const int completed = month.GetCompletedCount();
    for (int paid = MilestonesPaid(month); const DailyEventMilestone& next : CalendarMilestones().subspan(paid)) {
        if (completed < DaysNeeded(next, month)) return;
        GrantRewards(next.Rewards, "daily_milestone");
        // Saved after each grant, so the next call goes on from there. With milestones at 3, 7 and
        // 14, one paid and 7 days completed, this pays the second and stops at the third.
        CountOf(month, "MilestonesPaid").Set(++paid);
    }
}

void CompleteNextMilestone(const DailyEventMonthData& month) {
    for (const DailyEventMilestone& milestone : CalendarMilestones()) {
        const int day = DaysNeeded(milestone, month);
        // Looks at the one day whose number equals the days needed: with milestones at 7 and 14
        // and day 7 completed, it goes on to 14.
        if (!month.IsDayCompleted(day)) return month.CompleteDaysUpTo(day);
    }
}

// Each call moves the saved count on, so a milestone is handed out once. It returns null when
// everything paid has been shown, and staying below the paid count also keeps the index in bounds.
const DailyEventMilestone* TakeMilestoneToShow(const DailyEventMonthData& month) {
    const Persistent<int> shown = CountOf(month, "MilestonesShown");
    const int index = std::max(shown.Get(), 0);
    if (index >= MilestonesPaid(month)) return nullptr;
    shown.Set(index + 1);
    return &CalendarMilestones()[index];
}

DailyEventMonthData DailyCalendar::ShownMonth() const {
    // Clamped on every read, since the range moves with the date. Without a chosen month it is the
    // current one.
    return std::clamp(shown.value_or(CalendarToday().Month), FirstCalendarMonth(), LastAvailableMonth());
}

// The replaced map moves to previousMap instead of being freed at once, as raw pointers to it may
// still be in use while the new one loads.
void DailyCalendar::Start(const DailyLevelData& level) { previousMap = std::exchange(started, level).Map; }

DailyEventsFeature::DailyEventsFeature() : Feature("DailyEventsFeature") {
    Add<InitializeDailyEventsSystem>();
    Add<UserDataSystem<DailyEventSeen>>();
    Add<DailyEventTutorialCompleteUserDataSystem>();
    Add<CompleteDailyEventSystem>();
    Add<LeaveDailyEventSystem>();
    Add<StartDailyEventSystem>();
}

void CheckCalendars(const AssetFiles& assets, Problems& problems) { CheckEach(assets, problems, FaultsOf); }
