/*
 * Runs both rules against one fixed state of two completed maps, four open areas and a locked one.
 */
#include "game/level/flow/stay_button.h"

#include "game/level/flow/flow_config.h"
#include "game/map/area_records.h"
#include "game/model/progression/test_worlds.h"

using StayButtonTest = TestWorlds;

TEST_F(StayButtonTest, NeedsCompletedMapsOrUnlockedAreas) {
    // Completing one map five times and another once makes two completed maps, not six.
    saved::CompletedCount[classic[0].Id].Set(5);
    saved::CompletedCount[pairs.Id].Set(1);
    for (int i = 0; i < 4; ++i) contexts.Game.Create(Area{}, AreaInteractive{});
    contexts.Game.Create(Area{}, AreaInteractive{}, AreaLocked{});

    struct Case {
        const char* Name;
        int Maps, Areas;
        bool IsEnabled;
    };
    // A limit of -1 leaves the other rule to decide alone. Four open areas pass a limit of 2, as 4
    // - 1 > 2, but not 3.
    const Case cases[] = {
        {"no maps needed", 0, -1, true},
        {"two maps of any mode", 2, -1, true},
        {"a map counts once", 3, -1, false},
        {"both rules are off", -1, -1, false},
        {"no areas needed", 3, 0, true},
        {"two unlocks need four open areas", -1, 2, true},
        {"a locked area does not count", -1, 3, false},
    };
    for (const Case& c : cases) {
        const FlowConfig flow{.AreaUnlockStayButtonMinAreaUnlocks = c.Areas,
                              .AreaUnlockStayButtonMinCompletedMaps = c.Maps};
        EXPECT_EQ(IsStayButtonOnAreaUnlockPopupEnabled(flow), c.IsEnabled) << c.Name;
    }
}
