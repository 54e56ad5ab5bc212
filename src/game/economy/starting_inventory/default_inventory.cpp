/*
 * Pays the starting inventory, one entry at a time, and remembers every paid entry in a saved
 * flag. The system waits for the user data, takes the configured inventory, if there is one, and
 * lets its entries decide for themselves whether to pay. The content check at the end warns of
 * entries that TryAdd would pass over because they hold darts.
 */
#include "game/economy/starting_inventory/default_inventory.h"

#include "app/config/config.h"
#include "app/data/persistent.h"
#include "app/startup/registry.h"
#include "base/core/log.h"
#include "game/economy/inventory/inventory.h"
#include "game/economy/rewards/reward_check.h"
#include "game/model/config/trovara_config.h"

static const Logger logger{"Inventory"};
static const Persistent<bool> WasAdded{"Game.Trovara.Inventory.DefaultEntry.{0}.Added"};

void DefaultInventoryEntryData::TryAdd() const {
    // The flag belongs to the Id, not to the reward: a second entry with the same Id is never
    // paid, and a changed Id pays again.
    if (WasAdded[Id].Get()) return;
    if (!RewardData.Get() || !RewardData->CanGrant()) {
        return logger.Error("starting inventory, entry '{}': it names no reward", Id);
    }
    if (RewardData->Type() == ConsumableType::Darts) return;  // the first darts come as a reward, which unlocks them
    RewardData->Grant(Amount, "initial_free");
    // Set after the grant only, so an entry that was refused above is tried again at the next
    // load.
    WasAdded[Id].Set(true);
}

void DefaultInventoryData::Apply() const {
    for (const DefaultInventoryEntryData& entry : DefaultEntries) entry.TryAdd();
}

void DefaultInventorySystem::Initialise() {
    The<UserData>().WhenLoaded(life, [] {
        if (const DefaultInventoryData* starting = Config<TrovaraConfig>().DefaultInventory.Get()) starting->Apply();
    });
}

InventoryFeature::InventoryFeature() : Feature("InventoryFeature") {
    Add<InventoryUserDataSystem>();
    Add<DefaultInventorySystem>();
}

void RegisterDefaultInventory(Registry& registry) { registry.AddAsset<DefaultInventoryData>("inventories"); }

static Faults FaultsOf(const DefaultInventoryData& starting) {
    Faults faults;
    for (const DefaultInventoryEntryData& entry : starting.DefaultEntries) {
        if (!entry.RewardData || entry.RewardData->Type() != ConsumableType::Darts) continue;
        faults.push_back(fmt::format("nobody gets '{}': the first darts come as a reward", entry.Id));
    }
    return faults;
}

void CheckDefaultInventory(const AssetFiles& assets, Problems& problems) { CheckEach(assets, problems, FaultsOf); }
