/*
 * Numbers the player's days from a saved history of local dates. A day tick makes ObserveDate
 * compare today with that history, and Announce publishes the new count if a day begins. After the
 * saved data is loaded, Announce runs in either case, so that CurrentDay exists even when no day
 * begins.
 */
#include "game/map/device_time/day_rule.h"

#include <algorithm>

#include "app/data/persistent.h"
#include "game/map/device_time/device_time.h"

namespace {

// The oldest entry is dropped beyond this, and that date then counts as one that has not begun.
constexpr std::size_t RememberedDates = 64;

// Dates are local, in days since 1970.
struct DayHistory {
    int Count = 0;
    int LastSeen = 0;
    std::vector<int> Begun;  // in the order in which they began
};

template <class F>
void Fields(F& f, DayHistory& h) {
    f("Count", h.Count);
    f("LastSeen", h.LastSeen);
    f("Begun", h.Begun);
}

const Persistent<DayHistory> History{"Game.Trovara.Days"};

int DateOf(DateTime time) {
    return static_cast<int>(std::chrono::floor<std::chrono::days>(time).time_since_epoch().count());
}
int Today() { return DateOf(DeviceTime()); }

// Returns whether a new day began.
bool ObserveDate() {
    const int today = Today();
    DayHistory history = History.Get();
    const bool isFirst = history.Count == 0;
    if (!isFirst && today == history.LastSeen) return false;

    const bool begins = isFirst || (today > history.LastSeen && std::ranges::count(history.Begun, today) == 0);
    // Stored even when no day begins, so it follows a clock that is set back. If the 10th and 11th
    // have begun and the clock returns to the 8th, the 9th then begins a new day, but the 10th
    // does not.
    history.LastSeen = today;
    if (begins) {
        ++history.Count;
        history.Begun.push_back(today);
        if (history.Begun.size() > RememberedDates) history.Begun.erase(history.Begun.begin());
    }
    History.Set(history);
    return begins;
}

void Announce() { Game().Replace(CurrentDay{History.Get().Count}); }

}  // namespace

int CurrentDayNumber() {
    const CurrentDay* day = Game().Find<CurrentDay>();
    // Until the record is first announced, the number comes from the saved history.
    return day ? day->Number : History.Get().Count;
}

DateTime DateOfCurrentDay() {
    const std::vector<int> begun = History.Get().Begun;
    return begun.empty() ? DeviceDay() : DateTime(std::chrono::days(begun.back()));
}

bool HasLaterDateBegun() {
    return std::ranges::any_of(History.Get().Begun, [today = Today()](int date) { return date > today; });
}

bool HasSkippedBegunDate(TimeSpan step) {
    // Both ends are excluded: a step from the 10th to the 13th checks the 11th and 12th. A step
    // backwards leaves an empty range.
    const int before = DateOf(DeviceTime() - step), today = Today();
    return std::ranges::any_of(History.Get().Begun,
                               [before, today](int date) { return before < date && date < today; });
}

bool FollowsAbsenceOf(int days) {
    const std::vector<int> begun = History.Get().Begun;
    // With 7 days and a latest date of the 19th, this looks for the 12th to the 18th. The size is
    // checked before the search, so back() is not called on an empty history.
    const auto isRecent = [&](int date) { return date < begun.back() && date >= begun.back() - days; };
    return begun.size() > 1 && std::ranges::none_of(begun, isRecent);
}

DayRuleSystem::DayRuleSystem()
    : Reactive(Added<DeviceTimeDay>(), [](GameEntity) {
          if (ObserveDate()) Announce();
      }) {}

void DayRuleSystem::Initialise() {
    The<UserData>().WhenLoaded(life, [] {
        ObserveDate();
        Announce();
    });
}
