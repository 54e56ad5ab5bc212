#include "game/map/progress/find_counters.h"

#include <algorithm>

#include "game/model/worlds/map_user_data.h"

// Reading must not store a default: a save without the total has it reconstructed at the start.
static int Finds() { return saved::TotalCollectedItemsInAllMaps.GetOrDefault(); }

void FindsCountdown::Start(int finds) const { dueAt.Set(Finds() + finds); }

void FindsCountdown::StartUnlock(int total, int findsForExistingPlayer) const {
    if (!IsStarted()) dueAt.Set(Finds() >= total ? Finds() + findsForExistingPlayer : 0);
}

int FindsCountdown::UnlockTotal(int total) const { return std::max(total, dueAt.GetOrDefault()); }

bool FindsCountdown::IsUnlocked(int total) const { return Finds() >= UnlockTotal(total); }

int FindsCountdown::FindsToGo() const { return std::max(dueAt.GetOrDefault() - Finds(), 0); }

bool FindsReminder::IsDue(int findsBetween, int maxTimes) const {
    const int shown = TimesShown();
    return shown < maxTimes && (shown == 0 || Finds() >= lastShownAt.Get() + findsBetween);
}

void FindsReminder::MarkShown() const {
    timesShown.Set(TimesShown() + 1);
    lastShownAt.Set(Finds());
}

void FindsReminder::Reset() const {
    timesShown.Delete();
    lastShownAt.Delete();
}
