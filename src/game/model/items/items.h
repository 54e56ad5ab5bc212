// Items and their lists.
#pragma once

#include <string>
#include <string_view>
#include <vector>

struct ItemData;
struct ItemListData;

std::string TextKey(const ItemData& item);
std::string_view TrackingId(const ItemData& item);

// With those of its lists, but not of their lists. A filter names one of these; all where none has that name.
std::vector<const ItemData*> AllItems(const ItemListData& list, std::string_view filter = {});
const ItemData* FindItem(const ItemListData& list, std::string_view id);  // null where there is none
std::string_view FilterOf(const ItemListData& list, const ItemData& item);
