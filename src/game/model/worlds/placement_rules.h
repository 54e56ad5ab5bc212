// How items are assigned to the placements of a level design. All randomness comes from the `random` parameter, so the
// same seed always gives the same layout.
#pragma once

#include <span>
#include <string>
#include <vector>

class RandomService;
struct CollectableItemInfo;
struct GameModeData;
struct MapLoadingOptions;

// The maximum number of items placed on the map; 0 means no limit.
int ItemsLimit(const GameModeData& mode, const MapLoadingOptions& options, int itemsInDesign);

// Returns the indices of the placements that each area uses, in creation order.
std::vector<std::vector<int>> ChoosePlacements(std::span<const int> placementsInAreas, int limit,
                                               RandomService& random);

// What happens to items beyond the number that can be found: whole groups stay as scenery, and the rest is left out.
enum class ItemFate { Hidden, Scenery, LeftOut };
std::vector<ItemFate> ChooseFates(std::span<const std::string> itemIds, int interactable, RandomService& random);

// Assigns other items to the placements, in runs of one kind that are `minRun` to `maxRun` long.
void RandomizeGroups(std::span<CollectableItemInfo*> placements, std::vector<std::string> itemIds, int minRun,
                     int maxRun, RandomService& random);

// The input of a shuffle. The functions below return, for each item, the index of the item whose place it takes (its
// own if it stays). Pairs swap places group by group.
struct Shuffled {
    std::string ItemId;
    bool StaysInPlace = false;  // set by SkipShuffle, for special items and for spawn points
    bool IsMasked = false;      // never moves
};
std::vector<int> ShufflePlaces(std::span<const Shuffled> items, bool moveAll, RandomService& random);
std::vector<int> ShufflePairs(std::span<const Shuffled> items, RandomService& random);
