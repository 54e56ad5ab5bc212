/*
 * Counts the items of the edited map and groups its collectables. Some results come from the
 * loaded areas or the spawners, others from the content data of all playable areas, so they can
 * differ while an area is not loaded. Nothing is stored between calls.
 */
#include "editor/counts.h"

#include "editor/level_editor.h"
#include "game/model/items/item_data.h"
#include "game/model/worlds/world_data.h"

static int ShuffledCount(const BatchContentData& batch) {
    return static_cast<int>(std::ranges::count(batch.Collectables, false, &CollectableItemInfo::SkipShuffle));
}

// Joins the current batches of the loaded areas into one before grouping, so the groups are formed
// across areas. Areas without a batch add nothing.
std::vector<CollectableGroupInfo> GetMapGroups(const LevelEditor& editor) {
    BatchContentData joined;
    for (const auto& area : editor.LoadedAreas()) {
        if (area->Batch()) std::ranges::copy(area->Batch()->Collectables, std::back_inserter(joined.Collectables));
    }
    return GroupsOf(joined);
}

int GetItemCount(const LevelEditor& editor, const ItemData& item) {
    return static_cast<int>(editor.GetSpawnersByItemId(item.Id).size());
}

int GetGenericItemCount(const LevelEditor& editor) {
    return static_cast<int>(editor.GetSpawnersByItemId(GenericItemId).size());
}

int GetMapItemsCount(const LevelEditor& editor) {
    int count = 0;
    for (const AreaData* data : editor.GetPlayableAreas()) {
        count += ItemsCount(editor.GetAreaContentData(data->Id));
    }
    return count;
}

int GetShuffledItemsCount(const LevelEditor& editor) {
    int count = 0;
    for (const AreaData* data : editor.GetPlayableAreas()) {
        if (const LevelEditorArea* area = editor.GetEditorArea(data->Id)) {
            // A loaded area counts only its current batch, or 0 without one.
            count += area->Batch() ? ShuffledCount(*area->Batch()) : 0;
        } else {
            // An area that is not loaded has no current batch to go by, so all its batches count:
            // two with 3 and 4 shuffled items add 7.
            for (const BatchContentData& batch : editor.GetAreaContentData(data->Id).Batches)
                count += ShuffledCount(batch);
        }
    }
    return count;
}
