/*
 * Flattens item lists and looks items up in them. A list gives its own items first and then those
 * of its nested lists, with duplicates kept, so FindItem returns the first match in that order.
 */
#include "game/model/items/items.h"

#include "base/text/text.h"
#include "game/model/items/item_data.h"

#include <algorithm>

std::string TextKey(const ItemData& item) { return fmt::format("Trovara.Objects.{}.Name", item.LocName); }

// An override of nothing but white space counts as none. The view points into the item and must
// not outlive it.
std::string_view TrackingId(const ItemData& item) {
    return Trimmed(item.TrackingOverrideId).empty() ? item.Id : item.TrackingOverrideId;
}

std::vector<const ItemData*> AllItems(const ItemListData& list, std::string_view filter) {
    if (!filter.empty()) {
        const auto named = std::ranges::find(list.ItemLists, filter, &AssetRef<ItemListData>::Key);
        // Called without a filter, so the chosen list also brings in the items of its own nested
        // lists.
        if (named != list.ItemLists.end()) return AllItems(**named);
    }
    std::vector<const ItemData*> items;
    for (const AssetRef<ItemData>& item : list.Items) items.push_back(item.Get());
    for (const AssetRef<ItemListData>& part : list.ItemLists) {
        for (const AssetRef<ItemData>& item : part->Items) items.push_back(item.Get());
    }
    return items;
}

const ItemData* FindItem(const ItemListData& list, std::string_view id) {
    const std::vector<const ItemData*> items = AllItems(list);
    const auto found = std::ranges::find(items, id, &ItemData::Id);
    return found == items.end() ? nullptr : *found;
}

std::string_view FilterOf(const ItemListData& list, const ItemData& item) {
    for (const AssetRef<ItemListData>& part : list.ItemLists) {
        for (const AssetRef<ItemData>& listed : part->Items) {
            // Compares addresses, so an equal id is not enough. An item listed directly in `list`
            // gets an empty name, which AllItems takes as no filter.
            if (listed.Get() == &item) return part.Key;
        }
    }
    return {};
}
