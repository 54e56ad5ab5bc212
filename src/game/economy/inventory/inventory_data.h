// The operations on the inventory's record, by the names of an entry and its category. They only change the record:
// inventory.h adds the saving, the events and the analytics.
#pragma once

#include <string_view>

struct InventoryData;

namespace inventory {

int GetAmount(const InventoryData& data, std::string_view id, std::string_view category);
bool Contains(const InventoryData& data, std::string_view id, std::string_view category);

// Refuses a negative amount. An entry that reaches zero is removed, but its category stays.
bool Set(InventoryData& data, std::string_view id, int amount, std::string_view category);

// These return the new count. Add returns -1 for an amount below 1, and AddOrRemove for 0.
int Add(InventoryData& data, std::string_view id, int amount, std::string_view category);
int Remove(InventoryData& data, std::string_view id, int amount, std::string_view category);
int AddOrRemove(InventoryData& data, std::string_view id, int amount, std::string_view category);

}  // namespace inventory
