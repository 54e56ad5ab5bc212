/*
 * Checks that counts are saved under category and item names, and that a new system reads them
 * back from the saved text.
 */
#include "game/boosters/inventory.h"

#include "ecs/contexts.h"
#include "game/content/consumable_data.h"
#include "game/content/test_worlds.h"

class InventoryTest : public TestWorlds {};

TEST_F(InventoryTest, IsSavedByCategoriesAndNames) {
    Contexts contexts;
    data->Load();
    InventoryUserDataSystem system;
    system.Initialise();
    AddConsumable(ConsumableType::Compass, 3);
    AddConsumable(ConsumableType::Spring_Ticket, 1);
    AddConsumable(ConsumableType::Darts, 2);
    // A negative amount is raised to 0, so there are still 2 darts.
    AddConsumable(ConsumableType::Darts, -1);
    RemoveConsumable(ConsumableType::Compass, 1);
    // Asks for more than the 2 that are held, which empties the entry and drops it from the text.
    RemoveConsumable(ConsumableType::Darts, 5);
    EXPECT_EQ(data->GetText("Game.Trovara.Inventory"),
              R"({"_categories":[{"Name":"Default","Entries":[]},)"
              R"({"Name":"Consumables","Entries":[{"Id":"Compass","Count":2}]},)"
              R"({"Name":"Currencies","Entries":[{"Id":"Spring_Ticket","Count":1}]}]})");

    // Clears only the component, so the counts found below must come from the saved data.
    contexts.Game.Replace(Inventory{});
    EXPECT_EQ(HeldAmount(ConsumableType::Compass), 0);
    InventoryUserDataSystem again;
    again.Initialise();
    EXPECT_EQ(HeldAmount(ConsumableType::Compass), 2);
    EXPECT_EQ(HeldAmount(ConsumableType::Darts), 0);
}
