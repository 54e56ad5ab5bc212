/*
 * Checks that two actions requested in the same frame are both saved by one run of the system, and
 * that an id nobody requested stays unperformed.
 */
#include "game/map/progress/one_time_actions.h"

#include "game/map/map_records.h"
#include "game/model/progression/test_worlds.h"

namespace {

class OneTimeActionsTest : public TestWorlds {};

}  // namespace

TEST_F(OneTimeActionsTest, AllOfAFrameAreSavedAndTheirRequestsEnd) {
    SavePersistentActionUserDataSystem system;
    SavePersistentActionPerformed("ShowTooltip_Compass");
    SavePersistentActionPerformed("ShowTooltip_Darts");
    // The request exists, but the flag is written only by Execute.
    EXPECT_FALSE(WasPersistentActionPerformed("ShowTooltip_Compass"));

    system.Execute();
    EXPECT_TRUE(WasPersistentActionPerformed("ShowTooltip_Compass"));
    EXPECT_TRUE(WasPersistentActionPerformed("ShowTooltip_Darts"));
    EXPECT_FALSE(WasPersistentActionPerformed("ShowTooltip_Lantern"));
    EXPECT_EQ(data->GetInt("Game.Trovara.PersistentActionPerformed.ShowTooltip_Darts"), 1);
    // A handled request may still exist until cleanup, so only those not marked Destroyed are
    // counted.
    EXPECT_EQ(contexts.Game.Group(All<PersistentActionPerformed>().None<Destroyed>()).Entities().size(), 0u);
}
