/*
 * Checks UnlockRequirements against a table of maps, each with its own remote value and the same
 * defaults. The cases cover accepted, capped and rejected remote values, and maps that fall back
 * to the even spread.
 */
#include "game/model/levels/area_unlocks.h"

#include "base/core/the.h"
#include "game/model/levels/area_unlocks_config.h"

#include <gtest/gtest.h>

TEST(AreaUnlocks, FollowTheConfigurationWhereItFits) {
    struct Case {
        const char* Name;
        const char* Remote;
        std::vector<int> Items, Needed;
    };
    // The remote text fills the three-area setting only, so the four-area case must ignore it. In
    // the capped case 39 * 3 = 117 stays within 63 * 2 = 126, so the list is kept.
    const Case cases[] = {
        {"authored", "", {20, 20, 20}, {0, 14, 28}},
        {"from afar", " 10, 25", {20, 20, 20}, {0, 10, 25}},
        {"no more than lies before", "21,40", {20, 19, 24}, {0, 20, 39}},
        {"one number too many", "10,25,40", {20, 20, 20}, {0, 14, 28}},
        {"no number", "10,many", {20, 20, 20}, {0, 14, 28}},
        {"four areas have their own", "10,25", {20, 20, 20, 20}, {0, 12, 24, 36}},
        {"a small map opens evenly", "", {8, 8, 8}, {0, 8, 16}},
        {"others are spread evenly", "", {20, 30}, {0, 20}},
        {"one is open", "", {20}, {0}},
    };
    for (const Case& c : cases) {
        const AreaUnlocksConfig config{.UnlockRequirements_3_Areas = c.Remote,
                                       .UnlockRequirements_3_Areas_Default = {14, 28},
                                       .UnlockRequirements_4_Areas_Default = {12, 24, 36}};
        // Has to stand before the call below, which looks the configuration up itself instead of
        // taking it as an argument.
        const Provide<const AreaUnlocksConfig> here{config};
        EXPECT_EQ(UnlockRequirements(c.Items), c.Needed) << c.Name;
    }
}
