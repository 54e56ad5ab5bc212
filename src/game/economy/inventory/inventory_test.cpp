/*
 * Tests the inventory through its public functions, together with the save. The first test
 * compares the exact saved text and reads it back with a second system; the second starts from a
 * save with unusual entries.
 */
#include "game/economy/inventory/inventory.h"

#include "ecs/contexts.h"
#include "game/model/products/consumable_data.h"
#include "game/model/progression/test_worlds.h"

class InventoryTest : public TestWorlds {};

TEST_F(InventoryTest, IsSavedByCategoriesAndNames) {
    Contexts contexts;
    data->Load();
    InventoryUserDataSystem system;
    system.Initialise();
    AddConsumable(ConsumableType::Compass, 3);
    AddConsumable(ConsumableType::Spring_Ticket, 1);
    AddConsumable(ConsumableType::Darts, 2);
    // Ignored, because AddConsumable takes no amount below 1. The 2 darts remain.
    AddConsumable(ConsumableType::Darts, -1);
    RemoveConsumable(ConsumableType::Compass, 1);
    // Takes only the 2 that are held, which removes the entry from the save.
    RemoveConsumable(ConsumableType::Darts, 5);
    // "Default" comes from a new InventoryData and stays empty. The other categories follow in the
    // order of their first use.
    EXPECT_EQ(data->GetText("Game.Trovara.Inventory"),
              R"({"_categories":[{"Name":"Default","Entries":[]},)"
              R"({"Name":"Consumables","Entries":[{"Id":"Compass","Count":2}]},)"
              R"({"Name":"Currencies","Entries":[{"Id":"Spring_Ticket","Count":1}]}]})");

    // Empties the record in memory without saving, so the 2 compasses found below can only come
    // from the save.
    contexts.Game.Replace(Inventory{});
    EXPECT_EQ(HeldAmount(ConsumableType::Compass), 0);
    InventoryUserDataSystem again;
    again.Initialise();
    EXPECT_EQ(HeldAmount(ConsumableType::Compass), 2);
    EXPECT_EQ(HeldAmount(ConsumableType::Darts), 0);
}

TEST_F(InventoryTest, AnOddSaveGivesNothingAwayAndTakesNothing) {
    data->Load();
    data->SetText(
        "Game.Trovara.Inventory",
        R"({"_categories":[{"Name":"Default","Entries":[{"Id":"Compass","Count":3}]},)"
        R"({"Name":"Consumables","Entries":[{"Id":"Darts","Count":-4},{"Id":"Lantern","Count":2147483647}]}]})");
    InventoryUserDataSystem system;
    system.Initialise();
    struct Case {
        ConsumableType Type;
        int Added, Removed, Left;
    };
    // The cases share one inventory and run in this order. Compass goes from 3 to 1, then to 0, as
    // only 1 of the 2 requested is left. Darts at -4 count as 0, so adding 2 gives 2.
    const Case cases[] = {
        {ConsumableType::Compass, 0, 2, 1},                                    // in another category than ours
        {ConsumableType::Compass, 0, 2, 0}, {ConsumableType::Darts, 0, 1, 0},  // fewer than none
        {ConsumableType::Darts, 2, 0, 2},   {ConsumableType::Lantern, 1, 0, 2147483647},
    };
    for (const Case& c : cases) {
        AddConsumable(c.Type, c.Added);
        RemoveConsumable(c.Type, c.Removed);
        EXPECT_EQ(HeldAmount(c.Type), c.Left) << static_cast<int>(c.Type);
    }
}
