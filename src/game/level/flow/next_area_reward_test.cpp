/*
 * Checks the draw for a new area's booster against the switch, the unlocked compass, the weights
 * and the amount. The steps build on each other, as each changes the same configuration further.
 */
#include "game/level/flow/next_area_reward.h"

#include "app/config/test_config.h"
#include "base/math/random.h"
#include "ecs/contexts.h"
#include "game/boosters/activation/booster_records.h"
#include "game/level/flow/next_area_reward_config.h"
#include "game/model/config/trovara_config.h"
#include "game/model/products/consumable_data.h"

#include <gtest/gtest.h>

TEST(BoosterAmountData, IsDrawnFromWhatThePlayerKnows) {
    Contexts contexts;
    // A fixed seed makes the draws the same in each run.
    RandomServices random{1};
    const Provide<RandomServices> randomHere{random};
    TestConfig<TrovaraConfig> config;
    TestConfig<NextAreaRewardConfig> nextAreaRewardConfig;
    BoosterData glass, hourglass, compass;
    glass.Type = ConsumableType::MagnifyingGlass;
    hourglass.Type = ConsumableType::Hourglass;
    compass.Type = ConsumableType::Compass;
    const ConsumableListData all{{{"glass", &glass}, {"hourglass", &hourglass}, {"compass", &compass}}};
    config.AllBoosters = {"all", &all};
    // The compass is the only booster with a weight, but it is not unlocked yet.
    nextAreaRewardConfig.UnlockNextAreaPopupRewardCompassProbability = 10;
    // The offer is off by default, so nothing is drawn.
    EXPECT_EQ(DrawNextAreaReward().Booster, nullptr);

    nextAreaRewardConfig.UnlockNextAreaPopupRewardEnabled = true;
    // With the compass locked, both remaining weights are 0, and the draw falls to the first
    // candidate.
    EXPECT_EQ(DrawNextAreaReward().Booster, &glass);
    EXPECT_EQ(DrawNextAreaReward().Amount, 1);
    nextAreaRewardConfig.UnlockNextAreaPopupRewardBoosterAmount = 3;
    contexts.Game.Set<CompassUnlocked>(true);
    // Once unlocked, the compass has the whole weight of 10, so none of the 20 draws may give
    // another booster.
    for (int i = 0; i < 20; ++i) EXPECT_EQ(DrawNextAreaReward().Booster, &compass);
    EXPECT_EQ(DrawNextAreaReward().Amount, 3);
}
