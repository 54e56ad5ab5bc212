// The calendar of daily challenges. Its months are made by rule and go by UTC, so it never ends. Each day is a map of
// its own that borrows the design of one of the challenges.
#pragma once

#include <memory>
#include <set>
#include <span>
#include <vector>

#include "ecs/feature.h"
#include "game/model/daily/daily_event_month_data.h"
#include "game/model/products/consumable_data.h"

class AssetFiles;
class Problems;
struct MapData;

struct DailyEventMilestone {
    int Days = 0;  // completed days; a number above the month's length means all of them
    std::vector<ProductReward> Rewards;
};
// What all months have in common.
struct DailyEventData {
    std::vector<DailyEventMilestone> Milestones;  // in ascending order
    AssetRef<View> MilestonesPictureViewRef;
};

// One day of the month that is shown. Its map lives as long as a card shows it or it is played.
struct DailyLevelData {
    DailyEventMonthData MonthData;
    int Index = 0;  // the day, from 1
    std::shared_ptr<const MapData> Map;
};

struct StartDailyEventRequest {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "StartDailyEventRequest",
                                  .Events = {{On::Added, 235}},
                                  .Cleanup = {Ends::Entity, 18}};
    DailyEventMonthData MonthData;
    std::shared_ptr<const MapData> EventMap;
    int Day = 0;
    bool WatchedAd = false;
};
// The day that was started last has been won. The page clears it once it has shown that.
struct DailyEventComplete {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "DailyEventComplete", .Unique = true};
};
// The player has chosen a day once, so the hint is no longer needed.
struct DailyEventTutorialComplete {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "DailyEventTutorialComplete", .Unique = true, .Events = {{On::Added, 58}}};
    static constexpr std::string_view SavedAs = "Game.Trovara.Daily.Event.TutorialComplete";
};
// Opens the days up to a year ahead, all for free. It is not saved.
struct AllDailyUnlockedCheat {
    static constexpr ecs::Row Row{.Context = In::App, .Name = "Cheat_AllDailyUnlocked", .Unique = true};
};

// --- dates

struct CalendarDate {
    DailyEventMonthData Month;
    int Day = 0;
    friend bool operator==(const CalendarDate&, const CalendarDate&) = default;
};
CalendarDate CalendarToday();
DailyEventMonthData FirstCalendarMonth();  // that of the first start, unless the clock is now before it
DailyEventMonthData LastAvailableMonth();
bool IsCurrentMonth(const DailyEventMonthData& month);
bool IsInFuture(const DailyEventMonthData& month);
bool IsDayAvailable(const CalendarDate& date);
int AvailableDaysCount(const DailyEventMonthData& month);  // none for a month in the future
bool NeedsVideo(const CalendarDate& date);                 // it was missed, and has not been unlocked since

DailyLevelData MakeDailyLevel(const CalendarDate& date);

// --- milestones

std::span<const DailyEventMilestone> CalendarMilestones();
int DaysNeeded(const DailyEventMilestone& milestone, const DailyEventMonthData& month);
int MilestonesPaid(const DailyEventMonthData& month);
void PayReachedMilestones(const DailyEventMonthData& month);
void CompleteNextMilestone(const DailyEventMonthData& month);  // for testers

// The first paid milestone whose popup has not been shown yet, or null. The call counts as showing it.
const DailyEventMilestone* TakeMilestoneToShow(const DailyEventMonthData& month);

// What outlives the page: the month that it shows, and the days that records still point to.
class DailyCalendar {
public:
    DailyEventMonthData ShownMonth() const;  // always one that is available
    void ShowMonth(const DailyEventMonthData& month) { shown = month; }

    void Start(const DailyLevelData& level);
    const DailyLevelData& LastStarted() const { return started; }
    bool IsLastStarted(const MapData* map) const { return map && map == started.Map.get(); }

    const DailyEventMonthData* Stable(const DailyEventMonthData& month) { return &*months.insert(month).first; }

private:
    std::optional<DailyEventMonthData> shown;
    DailyLevelData started;
    std::shared_ptr<const MapData> previousMap;  // it may still be unloading when the next day starts
    std::set<DailyEventMonthData> months;
};

class DailyEventsFeature : public Feature {
public:
    DailyEventsFeature();

private:
    DailyCalendar calendar;
    Provide<DailyCalendar> here{calendar};
};

void CheckCalendars(const AssetFiles& assets, Problems& problems);

template <class F>
void Fields(F& f, DailyEventMilestone& m) {
    f("Days", m.Days);
    f("Rewards", m.Rewards);
}
template <class F>
void Fields(F& f, DailyEventData& d) {
    f("Milestones", d.Milestones);
    f("MilestonesPictureViewRef", d.MilestonesPictureViewRef);
}
