#include "game/economy/inventory/inventory.h"

#include "app/data/persistent.h"
#include "base/core/enums.h"
#include "base/records/fields.h"
#include "ecs/contexts.h"
#include "game/model/products/consumable_data.h"

#include <algorithm>
#include <limits>

template <class F>
void Fields(F& f, InventoryEntry& e) {
    f("Id", e.Id);
    f("Count", e.Count);
}
template <class F>
void Fields(F& f, InventoryCategory& c) {
    f("Name", c.Name);
    f("Entries", c.Entries);
}
template <class F>
void Fields(F& f, InventoryData& i) {
    f("_categories", i.Categories);
}

static const Persistent<InventoryData> Saved{"Game.Trovara.Inventory"};

namespace {

InventoryData& Held() { return The<GameContext>().Get<Inventory>().Value; }

// Searches all categories, because a save may have the entry in any of them.
InventoryEntry* FindEntry(std::string_view id) {
    for (InventoryCategory& category : Held().Categories) {
        const auto entry = std::ranges::find(category.Entries, id, &InventoryEntry::Id);
        if (entry != category.Entries.end()) return &*entry;
    }
    return nullptr;
}

InventoryEntry& AddEntry(ConsumableType type) {
    const char* name = IsCurrencyType(type) ? "Currencies" : "Consumables";
    std::vector<InventoryCategory>& categories = Held().Categories;
    const auto found = std::ranges::find(categories, name, &InventoryCategory::Name);
    InventoryCategory& category = found != categories.end() ? *found : categories.emplace_back(name);
    return category.Entries.emplace_back(std::string(NameOf(type)));
}

void Change(ConsumableType type, int delta) {
    if (delta == 0) return;
    const int balance = HeldAmount(type) + delta;
    InventoryEntry* entry = FindEntry(NameOf(type));
    (entry ? *entry : AddEntry(type)).Count = balance;
    for (InventoryCategory& category : Held().Categories) {
        std::erase_if(category.Entries, [](const InventoryEntry& each) { return each.Count == 0; });
    }
    Saved.Set(Held());
    The<GameContext>().Create(InventoryConsumableChange{type, delta, balance});
}

}  // namespace

int HeldAmount(ConsumableType type) {
    const InventoryEntry* entry = FindEntry(NameOf(type));
    return entry ? std::max(entry->Count, 0) : 0;
}

void AddConsumable(ConsumableType type, int amount) {
    Change(type, std::clamp(amount, 0, std::numeric_limits<int>::max() - HeldAmount(type)));
}
void RemoveConsumable(ConsumableType type, int amount) { Change(type, -std::clamp(amount, 0, HeldAmount(type))); }

void InventoryUserDataSystem::Initialise() {
    The<GameContext>().Replace(Inventory{});
    The<UserData>().WhenLoaded(life, [] { The<GameContext>().Replace(Inventory{Saved.Get()}); });
}
