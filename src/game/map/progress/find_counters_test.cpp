/*
 * Checks that the largest int, given as a number of finds, means never: 200 finds plus that number
 * is capped instead of overflowing, so at 201 finds the countdown, the unlock and the reminder all
 * stay closed.
 */
#include "game/map/progress/find_counters.h"

#include <limits>

#include "game/model/progression/test_worlds.h"
#include "game/model/worlds/map_user_data.h"

using FindCountersTest = TestWorlds;

TEST_F(FindCountersTest, TheLargestNumberOfFindsIsNever) {
    constexpr int Never = std::numeric_limits<int>::max();
    const FindsCountdown quest("quest"), unlock("unlock");
    const FindsReminder reminder("reminder");
    saved::TotalCollectedItemsInAllMaps.Set(200);
    quest.Start(Never);
    unlock.StartUnlock(60, Never);
    reminder.MarkShown();
    saved::TotalCollectedItemsInAllMaps.Set(201);
    EXPECT_FALSE(quest.IsDue());
    EXPECT_FALSE(unlock.IsUnlocked(60));
    EXPECT_FALSE(reminder.IsDue(Never, 5));
    EXPECT_TRUE(reminder.IsDue(1, 5));
}
