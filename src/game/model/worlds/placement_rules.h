// How items are dealt to the places of a level design. All chance comes from the source that is handed in: with the
// same seed a map is laid out the same for ever.
#pragma once

#include <span>
#include <string>
#include <vector>

class RandomService;
struct CollectableItemInfo;
struct GameModeData;
struct MapLoadingOptions;

// At most so many items are placed on the map; 0 is no limit.
int ItemsLimit(const GameModeData& mode, const MapLoadingOptions& options, int itemsInDesign);

// Which of its placements each area shows, as places in its list, in the order in which they are made.
std::vector<std::vector<int>> ChoosePlacements(std::span<const int> placementsInAreas, int limit,
                                               RandomService& random);

// What becomes of the items beyond those that can be found: whole groups stay as scenery, the rest is left out.
enum class ItemFate { Hidden, Scenery, LeftOut };
std::vector<ItemFate> ChooseFates(std::span<const std::string> itemIds, int interactable, RandomService& random);

// Gives the placements other items: runs of one kind, so long, kind after kind.
void RandomizeGroups(std::span<CollectableItemInfo*> placements, std::vector<std::string> itemIds, int minRun,
                     int maxRun, RandomService& random);

// For each item, whose place it takes; its own where it does not move. Pairs are exchanged group against group.
struct Shuffled {
    std::string ItemId;
    bool StaysInPlace = false;  // drawn there, special, or no item to find
    bool IsMasked = false;      // never moves
};
std::vector<int> ShufflePlaces(std::span<const Shuffled> items, bool moveAll, RandomService& random);
std::vector<int> ShufflePairs(std::span<const Shuffled> items, RandomService& random);
