// What every player gets once, in content/inventories. An entry that is added later also reaches existing players.
#pragma once

#include "base/tasks/scope.h"
#include "ecs/feature.h"
#include "game/model/products/consumable_data.h"

class AssetFiles;
class Problems;
class Registry;

struct DefaultInventoryEntryData {
    std::string Id;  // names the saved flag that it was granted
    AssetRef<::RewardData> RewardData;
    BaseRcValueReference<int> Amount = 1;

    void TryAdd() const;
};

struct DefaultInventoryData {
    std::vector<DefaultInventoryEntryData> DefaultEntries;

    void Apply() const;
};

// Applies the starting inventory after every load. It must follow InventoryUserDataSystem.
class DefaultInventorySystem {
public:
    void Initialise();

private:
    Scope life{"starting inventory"};
};

class InventoryFeature : public Feature {
public:
    InventoryFeature();
};

void RegisterDefaultInventory(Registry& registry);
void CheckDefaultInventory(const AssetFiles& assets, Problems& problems);

template <class F>
void Fields(F& f, DefaultInventoryEntryData& e) {
    f("Id", e.Id);
    f("RewardData", e.RewardData);
    f("Amount", e.Amount);
}
template <class F>
void Fields(F& f, DefaultInventoryData& d) {
    f("DefaultEntries", d.DefaultEntries);
}
