/*
 * Looks up, replaces and counts the contents of a level design. Lookups go through the lists in
 * order, so the first entry with an id wins. The counts come in two kinds, over all batches or
 * over the first batch alone, and LevelDesignMetadata gathers the former per area and in total.
 * Nothing is cached, so a count follows the design as it is at the time of the call.
 */
#include "game/model/levels/level_design.h"

#include <algorithm>

// The pointer leads into Areas. Appending an area through SetAreaContent can move the elements and
// leave it dangling.
const AreaContentData* LevelContentData::Find(std::string_view areaId) const {
    const auto found = std::ranges::find(Areas, areaId, &AreaContentData::Id);
    return found == Areas.end() ? nullptr : &*found;
}

std::vector<CollectableGroupInfo> GroupsOf(const BatchContentData& batch) {
    std::vector<CollectableGroupInfo> groups;
    for (const CollectableItemInfo& item : batch.Collectables) {
        auto group = std::ranges::find(groups, item.Id, &CollectableGroupInfo::CollectableId);
        // The insertion may move the vector's storage, so the iterator is taken anew from insert
        // before it is used. Ball, Key, Ball gives Ball 2 and Key 1.
        if (group == groups.end()) group = groups.insert(group, {item.Id});
        ++group->CollectableCount;
    }
    return groups;
}

int ItemsCount(const AreaContentData& area) {
    int count = 0;
    for (const BatchContentData& batch : area.Batches) count += static_cast<int>(batch.Collectables.size());
    return count;
}

int ItemsCount(const LevelContentData& content) {
    int count = 0;
    for (const AreaContentData& area : content.Areas) count += ItemsCount(area);
    return count;
}

int PlayedItemsCount(const AreaContentData& area) {
    // An area can be given an empty list of batches, on which front() would be undefined.
    return area.Batches.empty() ? 0 : static_cast<int>(area.Batches.front().Collectables.size());
}

int PlayedItemsCount(const LevelContentData& content) {
    int count = 0;
    for (const AreaContentData& area : content.Areas) count += PlayedItemsCount(area);
    return count;
}

void LevelContentData::SetAreaContent(std::string_view areaId, AreaContentData content) {
    // The areaId argument wins over whatever Id the content brought along, so the stored area can
    // be found under the id the caller named.
    content.Id = areaId;
    const auto found = std::ranges::find(Areas, content.Id, &AreaContentData::Id);
    (found == Areas.end() ? Areas.emplace_back() : *found) = std::move(content);
}

LevelDesignMetadata LevelDesignMetadata::Generate(const LevelContentData& content) {
    LevelDesignMetadata metadata{.TotalItems = ItemsCount(content)};
    for (const AreaContentData& area : content.Areas) {
        int places = 0;
        // Pickup places are counted apart, since ItemsCount looks at Collectables only and
        // TotalItems therefore leaves them out.
        for (const BatchContentData& batch : area.Batches) places += static_cast<int>(batch.GenericCollectables.size());
        metadata.AreasMetadata.push_back({area.Id, ItemsCount(area), places});
    }
    return metadata;
}

const LevelDesignAreaMetadata* LevelDesignMetadata::FindAreaMetadataById(std::string_view areaId) const {
    const auto found = std::ranges::find(AreasMetadata, areaId, &LevelDesignAreaMetadata::AreaId);
    return found == AreasMetadata.end() ? nullptr : &*found;
}
