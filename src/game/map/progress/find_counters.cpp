#include "game/map/progress/find_counters.h"

#include <algorithm>
#include <limits>

#include "game/model/worlds/map_user_data.h"

// Reading must not store a default: a save without the total has it reconstructed at the start.
static int Finds() { return saved::TotalCollectedItemsInAllMaps.Get(); }

// The largest number is a common way to configure "never".
static int Later(int total, int finds) { return total + std::min(finds, std::numeric_limits<int>::max() - total); }

void FindsCountdown::Start(int finds) const { dueAt.Set(Later(Finds(), finds)); }

void FindsCountdown::StartUnlock(int total, int findsForExistingPlayer) const {
    if (!IsStarted()) dueAt.Set(Finds() >= total ? Later(Finds(), findsForExistingPlayer) : 0);
}

int FindsCountdown::UnlockTotal(int total) const { return std::max(total, dueAt.Get()); }

bool FindsCountdown::IsUnlocked(int total) const { return Finds() >= UnlockTotal(total); }

int FindsCountdown::FindsToGo() const { return std::max(dueAt.Get() - Finds(), 0); }

bool FindsReminder::IsDue(int findsBetween, int maxTimes) const {
    const int shown = TimesShown();
    return shown < maxTimes && (shown == 0 || Finds() >= Later(lastShownAt.Get(), findsBetween));
}

void FindsReminder::MarkShown() const {
    timesShown.Set(TimesShown() + 1);
    lastShownAt.Set(Finds());
}

void FindsReminder::Reset() const {
    timesShown.Delete();
    lastShownAt.Delete();
}
