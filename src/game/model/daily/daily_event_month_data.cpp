/*
 * Keeps what the player has done in a month as one persistent flag per day and kind, and does the
 * calendar arithmetic around it. Queries and changes build their key from year, month, day and
 * name through Mark, so the struct itself holds no progress and equal months share the same flags.
 */
#include "game/model/daily/daily_event_month_data.h"

#include <fmt/format.h>

#include <chrono>

#include "app/data/persistent.h"
#include "ui/texts/localization.h"

static Persistent<bool> Mark(const DailyEventMonthData& month, int day, std::string_view name) {
    return Persistent<bool>(fmt::format("Game.Trovara.Daily.Event.{}.{}.{}.{}", month.Year, month.Month, day, name));
}

// Counts in months from year 0 so that a step can cross a year: December 2026 plus 1 gives 24324,
// which is year 2027 and month 1. Negative steps work too, as long as the index stays at 0 or
// above.
DailyEventMonthData DailyEventMonthData::Plus(int months) const {
    const int index = Year * 12 + Month - 1 + months;
    return {index / 12, index % 12 + 1};
}

int DailyEventMonthData::DaysCount() const {
    const auto last = std::chrono::year(Year) / Month / std::chrono::last;
    return static_cast<int>(static_cast<unsigned>(last.day()));
}

std::string DailyEventMonthData::GetMonthName() const { return Localized(fmt::format("Month.{}.Short", Month)); }

bool DailyEventMonthData::IsDayCompleted(int day) const { return Mark(*this, day, "Completed").Get(); }
void DailyEventMonthData::CompleteDay(int day) const { Mark(*this, day, "Completed").Set(true); }

int DailyEventMonthData::GetCompletedCount() const {
    int count = 0;
    for (int day = 1; day <= DaysCount(); ++day) count += IsDayCompleted(day);
    return count;
}

bool DailyEventMonthData::IsDayUnlocked(int day) const { return Mark(*this, day, "Unlocked").Get(); }
void DailyEventMonthData::UnlockDay(int day) const { Mark(*this, day, "Unlocked").Set(true); }

void DailyEventMonthData::CompleteADay() const {
    for (int day = 1; day <= DaysCount(); ++day) {
        if (!IsDayCompleted(day)) return CompleteDay(day);
    }
}

void DailyEventMonthData::CompleteDaysUpTo(int last) const {
    for (int day = 1; day <= last; ++day) CompleteDay(day);
}

// Only the "Completed" marks go; days that were unlocked stay unlocked.
void DailyEventMonthData::ResetAllDays() const {
    for (int day = 1; day <= DaysCount(); ++day) Mark(*this, day, "Completed").Delete();
}
