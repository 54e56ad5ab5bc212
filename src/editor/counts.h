// Counts of the placements on the map, for the editor's bars.
#pragma once

#include <vector>

class LevelEditor;
struct CollectableGroupInfo;
struct ItemData;

// In the batch on screen:
std::vector<CollectableGroupInfo> GetMapGroups(const LevelEditor& editor);
int GetItemCount(const LevelEditor& editor, const ItemData& item);
int GetGenericItemCount(const LevelEditor& editor);

// In all zones:
int GetMapItemsCount(const LevelEditor& editor);
int GetShuffledItemsCount(const LevelEditor& editor);  // of the zones on screen, only in the batch on screen
