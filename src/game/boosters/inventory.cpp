/*
 * Keeps the player's consumables and currencies as counts by name, grouped in categories, and
 * saves them as one record. Additions and removals both end in Change, which updates the entry,
 * saves the whole inventory and announces the new balance with an entity. Initialise has to come
 * first: it puts an empty inventory in the context, which is replaced when the user data has
 * loaded.
 */
#include "game/boosters/inventory.h"

#include "app/data/persistent.h"
#include "base/enums.h"
#include "base/fields.h"
#include "ecs/contexts.h"
#include "game/content/consumable_data.h"

#include <algorithm>

template <class F>
void Fields(F& f, InventoryEntry& e) {
    f("Id", e.Id), f("Count", e.Count);
}
template <class F>
void Fields(F& f, InventoryCategory& c) {
    f("Name", c.Name), f("Entries", c.Entries);
}
template <class F>
void Fields(F& f, InventoryData& i) {
    f("_categories", i.Categories);
}

static const Persistent<InventoryData> Saved{"Game.Trovara.Inventory"};

namespace {

// A missing category is appended, which may move the others in memory, so don't keep a reference
// from an earlier call.
std::vector<InventoryEntry>& EntriesFor(InventoryData& inventory, ConsumableType type) {
    const char* name = IsCurrencyType(type) ? "Currencies" : "Consumables";
    const auto found = std::ranges::find(inventory.Categories, name, &InventoryCategory::Name);
    return found != inventory.Categories.end() ? found->Entries : inventory.Categories.emplace_back(name).Entries;
}

void Change(ConsumableType type, int delta) {
    if (delta == 0) return;
    GameContext& game = The<GameContext>();
    InventoryData& inventory = game.Get<Inventory>().Value;
    std::vector<InventoryEntry>& entries = EntriesFor(inventory, type);
    const std::string id(NameOf(type));
    auto entry = std::ranges::find(entries, id, &InventoryEntry::Id);
    if (entry == entries.end()) entry = entries.insert(entry, {id});
    const int balance = entry->Count += delta;
    // Zero counts are not stored. The balance was copied above because `entry` is invalid from
    // here on.
    if (balance == 0) entries.erase(entry);
    Saved.Set(inventory);
    game.Create(InventoryConsumableChange{type, delta, balance});
}

}  // namespace

int HeldAmount(ConsumableType type) {
    const std::string_view id = NameOf(type);
    for (const InventoryCategory& category : The<GameContext>().Get<Inventory>().Value.Categories) {
        for (const InventoryEntry& entry : category.Entries) {
            if (entry.Id == id) return entry.Count;
        }
    }
    return 0;
}

void AddConsumable(ConsumableType type, int amount) { Change(type, std::max(amount, 0)); }
// Takes no more than is held: with 2 held, a request for 5 becomes a change of -2. A negative
// request becomes 0 and saves nothing.
void RemoveConsumable(ConsumableType type, int amount) { Change(type, -std::clamp(amount, 0, HeldAmount(type))); }

void InventoryUserDataSystem::Initialise() {
    The<GameContext>().Replace(Inventory{});
    The<UserData>().WhenLoaded(life, [] { The<GameContext>().Replace(Inventory{Saved.Get()}); });
}
