// One month of the calendar of daily challenges, and what the player has done in it. Days count from 1.
#pragma once

#include <compare>
#include <string>

struct DailyEventMonthData {
    int Year = 0;
    int Month = 0;  // 1 to 12

    friend auto operator<=>(const DailyEventMonthData&, const DailyEventMonthData&) = default;

    DailyEventMonthData Plus(int months) const;
    int DaysCount() const;
    std::string GetMonthName() const;  // abbreviated, in the player's language

    bool IsDayCompleted(int day) const;
    void CompleteDay(int day) const;
    int GetCompletedCount() const;
    bool IsCompleted() const { return GetCompletedCount() == DaysCount(); }

    // An unlocked day costs no video any more.
    bool IsDayUnlocked(int day) const;
    void UnlockDay(int day) const;

    // For testers.
    void CompleteADay() const;  // the first one that is not completed
    void CompleteDaysUpTo(int last) const;
    void CompleteAllDaysInTheMonth() const { CompleteDaysUpTo(DaysCount()); }
    void ResetAllDays() const;
};
