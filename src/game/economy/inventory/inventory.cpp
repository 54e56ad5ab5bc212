/*
 * Changes the player's inventory and tells the rest of the game. Each change goes through the
 * functions of inventory_data.h, then through Commit, which saves it and creates the change
 * events, and last to analytics. InventoryUserDataSystem must have run Initialise first, since the
 * functions work on the Inventory record it creates. The amounts passed on are those really added
 * or removed, which can be smaller than requested.
 */
#include "game/economy/inventory/inventory.h"

#include "app/data/persistent.h"
#include "base/core/enums.h"
#include "base/core/log.h"
#include "base/records/fields.h"
#include "ecs/contexts.h"
#include "game/economy/inventory/inventory_data.h"
#include "game/economy/tracking/trovara_tracking.h"
#include "game/model/products/consumable_data.h"

#include <algorithm>
#include <limits>

// The quoted names are the keys in the save, so renaming one would make existing saves unreadable
// under it.
template <class F>
void Fields(F& f, InventoryEntryData& e) {
    f("Id", e.Id);
    f("Count", e.Count);
}
template <class F>
void Fields(F& f, InventoryCategoryData& c) {
    f("Name", c.Name);
    f("Entries", c.Entries);
}
template <class F>
void Fields(F& f, InventoryData& i) {
    f("_categories", i.Categories);
}

static const Persistent<InventoryData> Saved{"Game.Trovara.Inventory"};

namespace {

const Logger logger{"Inventory"};

InventoryData& Held() { return Game().Get<Inventory>().Value; }

// A save may have the entry in another category than the type's own.
std::string CategoryOf(ConsumableType type) {
    // Using the entry's own category keeps one entry per type. If Compass is saved under
    // "Default", a change goes there and does not start a second entry under "Consumables".
    for (const InventoryCategoryData& category : Held().Categories) {
        if (inventory::Contains(Held(), NameOf(type), category.Name)) return category.Name;
    }
    return std::string(NameOf(GetCategory(type)));
}

// Saves at once, so that the change is in the same save as whatever paid for it.
void Commit(ConsumableType type, int delta) {
    // The record must already hold the new count, because both the save and NewBalance are read
    // from it.
    Saved.Set(Held());
    Game().Create(InventoryChange{});
    Game().Create(InventoryConsumableChange{type, delta, HeldAmount(type)});
}

void ChangeCount(ConsumableType type, int delta) {
    inventory::AddOrRemove(Held(), NameOf(type), delta, CategoryOf(type));
    Commit(type, delta);
}

void TrackReceived(ConsumableType type, int amount, std::string_view location) {
    if (Maybe<Tracking>()) TrackTrovaraCurrencyReceive(NameOf(type), amount, HeldAmount(type), location);
}
void TrackSpent(ConsumableType type, int amount, std::string_view location) {
    if (Maybe<Tracking>()) TrackTrovaraCurrencySpend(NameOf(type), amount, HeldAmount(type), location);
}

}  // namespace

void AddConsumable(ConsumableType type, int amount, std::string_view location) {
    if (!Game().Has<Inventory>()) return logger.Warn("Error Inventory is not initialized yet.");
    // Limits the sum to the largest int: with 2147483640 held, adding 10 gives 7. A negative
    // amount stays negative here and is ignored by the next check.
    const int added = std::min(amount, std::numeric_limits<int>::max() - HeldAmount(type));
    if (added < 1) return;
    ChangeCount(type, added);
    // Comes after ChangeCount, so that analytics gets the balance that includes the addition.
    TrackReceived(type, added, location);
}

void RemoveConsumable(ConsumableType type, int amount, std::string_view location) {
    // With 2 held, a request for 5 removes 2, and both the event and analytics report 2.
    const int removed = std::min(amount, HeldAmount(type));
    if (removed < 1) return;
    ChangeCount(type, -removed);
    TrackSpent(type, removed, location);
}

void SetConsumableAmount(ConsumableType type, int amount, std::string_view location) {
    if (!Game().Has<Inventory>()) return logger.Warn("Error Inventory is not initialized yet.");
    // Read before Set overwrites the count, or the difference would be 0.
    const int before = HeldAmount(type);
    if (!inventory::Set(Held(), NameOf(type), amount, CategoryOf(type))) return;
    const int difference = amount - before;
    // Setting the amount already held still saves and sends events, with a Delta of 0, but
    // analytics hears nothing.
    Commit(type, difference);
    if (difference > 0) TrackReceived(type, difference, location);
    if (difference < 0) TrackSpent(type, difference, location);  // analytics expects this spend to be negative
}

Predicate HasAnyNonLockedConsumableAmountPredicate(std::vector<ConsumableType> types) {
    // The predicate owns its list, because it is evaluated after this function has returned. An
    // empty list is never satisfied.
    return {"HasAnyNonLockedConsumableAmountPredicate", [types = std::move(types)] {
                return std::ranges::any_of(
                    types, [](ConsumableType type) { return IsUnlocked(type) && HasAnyConsumableAmount(type); });
            }};
}

void InventoryUserDataSystem::Initialise() {
    // Gives readers an empty inventory until the user data is loaded and the saved one replaces
    // it.
    Game().Replace(Inventory{});
    The<UserData>().WhenLoaded(life, [] { Game().Replace(Inventory{Saved.Get()}); });
}
