// Saved counters for what happens after a number of finds. Both measure against the player's total of finds in all
// maps, so nobody has to count them down. Ask them in the IsDue of an automatic popup, or in a system that reacts to
// Added<TotalCollectedItemsInAllMaps>. A test sets saved::TotalCollectedItemsInAllMaps.
#pragma once

#include <string>

#include "app/data/persistent.h"

// "After n finds", such as the wait for the next quest.
class FindsCountdown {
public:
    explicit FindsCountdown(std::string key) : dueAt(std::move(key)) {}

    void Start(int finds) const;  // it becomes due after so many more finds
    void Stop() const { dueAt.Delete(); }

    bool IsStarted() const { return dueAt.Exists(); }
    int FindsToGo() const;  // 0 once it is due, and unless it has started
    bool IsDue() const { return IsStarted() && FindsToGo() == 0; }

    // As a feature's unlock at a configured total of finds. Call StartUnlock at every start: the first call makes a
    // player who is already past the total wait for `findsForExistingPlayer` more.
    void StartUnlock(int total, int findsForExistingPlayer) const;
    int UnlockTotal(int total) const;  // the total at which it opens for this player
    bool IsUnlocked(int total) const;

private:
    Persistent<int> dueAt;  // a total of finds
};

// An invitation that is due at once, and then again after every so many finds until it was shown often enough.
class FindsReminder {
public:
    explicit FindsReminder(const std::string& keyPrefix)
        : timesShown(keyPrefix + ".SurfacingPopupsShown"), lastShownAt(keyPrefix + ".FindsAtLastSurfacingPopup") {}

    bool IsDue(int findsBetween, int maxTimes) const;
    int TimesShown() const { return timesShown.Get(); }
    void MarkShown() const;
    void Reset() const;

private:
    Persistent<int> timesShown, lastShownAt;
};
