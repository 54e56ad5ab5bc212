// Queries about items and item lists.
#pragma once

#include <string>
#include <string_view>
#include <vector>

struct ItemData;
struct ItemListData;

std::string TextKey(const ItemData& item);
std::string_view TrackingId(const ItemData& item);

// Includes the items of directly nested lists, but not of deeper ones. `filter` selects one nested list; an unknown
// name selects all.
std::vector<const ItemData*> AllItems(const ItemListData& list, std::string_view filter = {});
const ItemData* FindItem(const ItemListData& list, std::string_view id);  // null where there is none
std::string_view FilterOf(const ItemListData& list, const ItemData& item);
