#include "game/economy/inventory/inventory.h"

#include "app/data/persistent.h"
#include "base/core/enums.h"
#include "base/records/fields.h"
#include "ecs/contexts.h"
#include "game/economy/tracking/trovara_tracking.h"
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

InventoryEntry& AddEntry(ConsumableType type) {
    const char* name = IsCurrencyType(type) ? "Currencies" : "Consumables";
    std::vector<InventoryCategory>& categories = Held().Categories;
    const auto found = std::ranges::find(categories, name, &InventoryCategory::Name);
    InventoryCategory& category = found != categories.end() ? *found : categories.emplace_back(name);
    return category.Entries.emplace_back(std::string(NameOf(type)));
}

void Change(ConsumableType type, int delta, std::string_view location) {
    if (delta == 0) return;
    const int balance = HeldAmount(type) + delta;
    InventoryEntry* entry = FindInventoryEntry(type);
    (entry ? *entry : AddEntry(type)).Count = balance;
    for (InventoryCategory& category : Held().Categories) {
        std::erase_if(category.Entries, [](const InventoryEntry& each) { return each.Count == 0; });
    }
    Saved.Set(Held());
    The<GameContext>().Create(InventoryConsumableChange{type, delta, balance});
    if (!Maybe<Tracking>()) return;
    (delta > 0 ? TrackTrovaraCurrencyReceive : TrackTrovaraCurrencySpend)(NameOf(type), std::abs(delta), balance,
                                                                          location);
}

}  // namespace

void AddConsumable(ConsumableType type, int amount, std::string_view location) {
    Change(type, std::clamp(amount, 0, std::numeric_limits<int>::max() - HeldAmount(type)), location);
}
void RemoveConsumable(ConsumableType type, int amount, std::string_view location) {
    Change(type, -std::clamp(amount, 0, HeldAmount(type)), location);
}

void InventoryUserDataSystem::Initialise() {
    The<GameContext>().Replace(Inventory{});
    The<UserData>().WhenLoaded(life, [] { The<GameContext>().Replace(Inventory{Saved.Get()}); });
}
