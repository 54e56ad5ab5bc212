/*
 * Runs the starting inventory twice over the same user data, to show that the saved flags, and not
 * the amounts held, decide what is paid.
 */
#include "game/economy/starting_inventory/default_inventory.h"

#include "game/economy/inventory/inventory.h"
#include "game/economy/rewards/reward_kinds.h"
#include "game/model/progression/test_worlds.h"

class DefaultInventoryTest : public TestWorlds {};

TEST_F(DefaultInventoryTest, EachStartingEntryIsGrantedOnceAndDartsNever) {
    BoosterData glass, darts;
    glass.Type = ConsumableType::MagnifyingGlass;
    darts.Type = ConsumableType::Darts;
    BoosterRewardData glassReward, dartsReward;
    glassReward.BoosterData = {"glass", &glass};
    dartsReward.BoosterData = {"darts", &darts};
    // The first two entries share the Id "a", so 3 glasses are expected, not 5 or 8.
    const DefaultInventoryData starting{
        {{"a", {"glass", &glassReward}, 3}, {"a", {"glass", &glassReward}, 5}, {"b", {"darts", &dartsReward}, 1}}};
    config.DefaultInventory = {"start", &starting};
    // Loaded before the systems start, so WhenLoaded must also serve data that is there already.
    data->Load();
    InventoryUserDataSystem inventory;
    inventory.Initialise();
    DefaultInventorySystem system;
    system.Initialise();
    EXPECT_EQ(HeldAmount(ConsumableType::MagnifyingGlass), 3);
    EXPECT_EQ(HeldAmount(ConsumableType::Darts), 0);

    // With the glasses spent, a second system must not refill them, because the flag of "a" is
    // set.
    SetConsumableAmount(ConsumableType::MagnifyingGlass, 0, "test");
    DefaultInventorySystem again;
    again.Initialise();
    EXPECT_FALSE(HasAnyBoostersAmount());
}
