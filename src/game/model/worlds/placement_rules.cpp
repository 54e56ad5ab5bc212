/*
 * Works out which placements of a design are used, what becomes of surplus items, and how items
 * change kinds or places. The functions work on indices, and equal ids are gathered into groups in
 * the order of their first appearance, so a shuffle of groups starts from a fixed order. The
 * number and order of random draws are part of the result: adding, removing or moving a draw
 * changes the layouts that saved seeds give.
 */
#include "game/model/worlds/placement_rules.h"

#include "base/containers/ordered_map.h"
#include "base/math/random.h"
#include "game/model/levels/level_design.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/worlds/map_loading_options.h"

#include <algorithm>
#include <numeric>

namespace {

using Group = std::vector<int>;

std::vector<int> Numbers(int count) {
    std::vector<int> numbers(count);
    std::iota(numbers.begin(), numbers.end(), 0);
    return numbers;
}

// By their first appearance.
std::vector<Group> GroupsOf(std::span<const std::string> itemIds) {
    OrderedMap<std::string, Group> byId;
    for (std::size_t i = 0; i < itemIds.size(); ++i) byId[itemIds[i]].push_back(static_cast<int>(i));
    std::vector<Group> groups;
    for (auto& [id, group] : byId) groups.push_back(std::move(group));
    return groups;
}

// The group must not be empty. The drawn item is erased so that it cannot be taken twice.
int TakeAny(Group& group, RandomService& random) {
    const auto taken = group.begin() + random.Int(0, static_cast<int>(group.size()));
    const int item = *taken;
    group.erase(taken);
    return item;
}

}  // namespace

// The mode's limit counts only if it is below the design's number of items, and then it goes
// before `ItemsAmount`. Otherwise a negative amount becomes 0, which means no limit.
int ItemsLimit(const GameModeData& mode, const MapLoadingOptions& options, int itemsInDesign) {
    if (mode.UseSpawnItemsLimit && mode.SpawnItemsLimit < itemsInDesign) return mode.SpawnItemsLimit;
    return std::max(options.ItemsAmount, 0);
}

std::vector<std::vector<int>> ChoosePlacements(std::span<const int> placementsInAreas, int limit,
                                               RandomService& random) {
    std::vector<std::vector<int>> chosen;
    const int areas = static_cast<int>(placementsInAreas.size());
    int placed = 0;
    for (int area = 0; area < areas; ++area) {
        std::vector<int> placements = Numbers(placementsInAreas[area]);
        // Areas of 2, 20 and 20 with a limit of 10 get shares of 3, 3 and 5: the first can fill
        // only 2, so 5 are placed before the last. What the last area cannot hold is not handed
        // back to the others. Without a limit nothing is drawn.
        if (limit > 0) {
            // The last area takes what the others could not. A limit below the number of areas gives each one, as long
            // as it lasts.
            const int share = area == areas - 1 ? limit - placed : limit < areas ? int{placed < limit} : limit / areas;
            // Shuffling before the cut makes the share a random choice without repeats.
            Shuffle(placements, random);
            placements.resize(std::min<std::size_t>(placements.size(), share));
        }
        placed += static_cast<int>(placements.size());
        chosen.push_back(std::move(placements));
    }
    return chosen;
}

// Groups of 2, 3 and 3 with 5 interactable leave a surplus of 3. If the group of 2 comes first, it
// becomes scenery and one item of the next group is left out; if a group of 3 comes first, it uses
// up the surplus alone.
std::vector<ItemFate> ChooseFates(std::span<const std::string> itemIds, int interactable, RandomService& random) {
    std::vector<ItemFate> fates(itemIds.size(), ItemFate::Hidden);
    int surplus = static_cast<int>(itemIds.size()) - interactable;
    if (surplus < 1) return fates;
    std::vector<Group> groups = GroupsOf(itemIds);
    Shuffle(groups, random);
    for (const Group& group : groups) {
        // Decided once per group, before the loop below lowers `surplus`, so no group is partly
        // scenery.
        const ItemFate fate = std::ssize(group) > surplus ? ItemFate::LeftOut : ItemFate::Scenery;
        for (const int item : group) {
            if (surplus == 0) return fates;
            fates[item] = fate;
            --surplus;
        }
    }
    return fates;
}

void RandomizeGroups(std::span<CollectableItemInfo*> placements, std::vector<std::string> itemIds, int minRun,
                     int maxRun, RandomService& random) {
    if (itemIds.empty()) return;
    Shuffle(itemIds, random);
    for (std::size_t item = 0, next = 0; next < placements.size(); ++item) {
        // At least 1, because with runs of 0 `next` would stand still and the loop might never
        // end.
        const int run = std::max(random.Int(minRun, maxRun + 1), 1);
        for (int i = 0; i < run && next < placements.size(); ++i) {
            placements[next++]->Id = itemIds[item % itemIds.size()];
        }
    }
}

std::vector<int> ShufflePlaces(std::span<const Shuffled> items, bool moveAll, RandomService& random) {
    std::vector<int> moving;
    for (int i = 0; i < std::ssize(items); ++i) {
        if (!items[i].IsMasked && (moveAll || !items[i].StaysInPlace)) moving.push_back(i);
    }
    std::vector<int> shuffled = moving, placeOf = Numbers(static_cast<int>(items.size()));
    Shuffle(shuffled, random);
    // The moving items share out only their own places, so the result stays a permutation. If 0, 2
    // and 3 move and are shuffled to 3, 0, 2, then item 3 goes to place 0, item 0 to 2 and item 2
    // to 3.
    for (std::size_t i = 0; i < moving.size(); ++i) placeOf[shuffled[i]] = moving[i];
    return placeOf;
}

std::vector<int> ShufflePairs(std::span<const Shuffled> items, RandomService& random) {
    OrderedMap<std::string, Group> byId;
    for (int i = 0; i < std::ssize(items); ++i) {
        if (!items[i].IsMasked && !items[i].StaysInPlace) byId[items[i].ItemId].push_back(i);
    }
    std::vector<const Group*> groups;
    for (const auto& [id, group] : byId) groups.push_back(&group);
    Shuffle(groups, random);

    // The first group swaps with the last, the second with the second to last, and so on.
    std::vector<int> placeOf = Numbers(static_cast<int>(items.size()));
    for (std::size_t i = 0; 2 * i < groups.size(); ++i) {
        // These are copies, because drawing empties them. With an odd number of groups the middle
        // one meets itself and swaps only among items of the same id.
        Group a = *groups[i], b = *groups[groups.size() - 1 - i];
        // The smaller group sets the number of swaps; the rest of the larger one stays where it
        // is.
        for (std::size_t left = std::min(a.size(), b.size()); left > 0; --left) {
            const int from = TakeAny(a, random), to = TakeAny(b, random);
            std::swap(placeOf[from], placeOf[to]);
        }
    }
    return placeOf;
}
