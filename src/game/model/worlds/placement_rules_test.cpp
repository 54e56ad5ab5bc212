/*
 * Checks the placement rules by what must hold for their results, such as sizes, permutations and
 * items that stay, rather than by exact layouts. Some tests run over many seeds to meet different
 * group orders, while others start two generators from one seed to show that results repeat. The
 * helpers keep the cases short: a string stands for a list of items, one letter each.
 */
#include "game/model/worlds/placement_rules.h"

#include "base/math/random.h"
#include "game/model/levels/level_design.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <numeric>
#include <set>

namespace {

template <class T>
std::vector<std::size_t> Sizes(const std::vector<std::vector<T>>& lists) {
    std::vector<std::size_t> sizes;
    for (const auto& list : lists) sizes.push_back(list.size());
    return sizes;
}

// Items start out free to move; a test sets the flags it needs afterwards.
std::vector<Shuffled> Items(std::string_view ids) {
    std::vector<Shuffled> items;
    for (const char id : ids) items.push_back({.ItemId = std::string(1, id)});
    return items;
}

std::vector<int> InOrder(int count) {
    std::vector<int> numbers(count);
    std::iota(numbers.begin(), numbers.end(), 0);
    return numbers;
}

}  // namespace

TEST(PlacementRules, ALimitIsSpreadOverTheAreas) {
    struct Case {
        const char* Name;
        std::vector<int> Areas;
        int Limit;
        std::vector<std::size_t> Shown;
    };
    // In the second case two areas take 10 / 3 = 3 each and the last takes 10 - 6 = 4. In the last
    // case the shares of 45 and 88 are both cut to the 2 placements that exist.
    const Case cases[] = {
        {"all without one", {20, 5, 7}, 0, {20, 5, 7}},
        {"the last area has what is left over", {20, 20, 20}, 10, {3, 3, 4}},
        {"and what others could not take", {2, 20, 20}, 10, {2, 3, 5}},
        {"fewer than areas", {20, 20, 20}, 2, {1, 1, 0}},
        {"more than there are", {2, 2}, 90, {2, 2}},
    };
    for (const Case& c : cases) {
        RandomService random(7), again(7);
        const auto chosen = ChoosePlacements(c.Areas, c.Limit, random);
        EXPECT_EQ(Sizes(chosen), c.Shown) << c.Name;
        EXPECT_EQ(ChoosePlacements(c.Areas, c.Limit, again), chosen) << c.Name;
        for (std::size_t i = 0; i < chosen.size(); ++i) {
            // A set drops repeats, so equal sizes mean that no placement was chosen twice. Its
            // largest element is the highest index, which must lie inside the area.
            const std::set<int> different(chosen[i].begin(), chosen[i].end());
            EXPECT_EQ(different.size(), chosen[i].size()) << c.Name;
            EXPECT_TRUE(different.empty() || *different.rbegin() < c.Areas[i]) << c.Name;
        }
    }
}

TEST(PlacementRules, WhatCannotBeFoundStaysAsSceneryInWholeGroups) {
    // The groups hold 2, 3 and 3 items. With 5 to be found, 3 are surplus, so depending on the
    // seed either a group of 3 becomes scenery or the group of 2 does and one more item is left
    // out.
    const std::vector<std::string> items{"a", "b", "b", "a", "b", "c", "c", "c"};
    for (int seed = 0; seed < 30; ++seed) {
        RandomService random(seed);
        const std::vector<ItemFate> fates = ChooseFates(items, 5, random);
        EXPECT_EQ(std::ranges::count(fates, ItemFate::Hidden), 5);
        for (const char* id : {"a", "b", "c"}) {
            std::vector<ItemFate> group;
            for (std::size_t i = 0; i < items.size(); ++i) {
                if (items[i] == id) group.push_back(fates[i]);
            }
            const auto scenery = std::ranges::count(group, ItemFate::Scenery);
            EXPECT_TRUE(scenery == 0 || scenery == std::ssize(group)) << id << " with seed " << seed;
        }
    }
    RandomService random(1);
    // With as many interactable items as there are, nothing is surplus and all stay hidden.
    EXPECT_EQ(ChooseFates(items, 8, random), std::vector(8, ItemFate::Hidden));
}

TEST(PlacementRules, RunsOfOneKindFollowEachOther) {
    std::vector<CollectableItemInfo> placements(7);
    std::vector<CollectableItemInfo*> all;
    for (CollectableItemInfo& placement : placements) all.push_back(&placement);
    RandomService random(3);
    RandomizeGroups(all, {"a", "b"}, 2, 2, random);
    std::string ids;
    for (const CollectableItemInfo& placement : placements) ids += placement.Id;
    // Runs are exactly 2 long, so only the order of the two ids is open. The ids repeat in that
    // order, and the seventh placement cuts the fourth run to one.
    EXPECT_TRUE(ids == "aabbaab" || ids == "bbaabba") << ids;
}

TEST(PlacementRules, ShufflingKeepsWhatMustStay) {
    std::vector<Shuffled> items = Items("aabbccdd");
    // Leaves 0, 2, 4, 5 and 7 free to move.
    items[1].StaysInPlace = items[6].StaysInPlace = true;
    items[3].IsMasked = true;

    RandomService random(11), again(11);
    const std::vector<int> places = ShufflePlaces(items, false, random);
    EXPECT_EQ(ShufflePlaces(items, false, again), places);
    EXPECT_TRUE(std::ranges::is_permutation(places, InOrder(8)));
    // Depends on the seed, since a shuffle can by chance leave everything in place.
    EXPECT_NE(places, InOrder(8));
    EXPECT_EQ((std::vector{places[1], places[3], places[6]}), (std::vector{1, 3, 6}));

    // Moving all overrides `StaysInPlace` but not the mask, so only item 3 is sure to keep its
    // place.
    const std::vector<int> all = ShufflePlaces(items, true, random);
    EXPECT_EQ(all[3], 3);
    EXPECT_NE((std::vector{all[1], all[6]}), (std::vector{1, 6}));

    for (Shuffled& item : items) item.StaysInPlace = true;
    RandomService untouched(5), used(5);
    EXPECT_EQ(ShufflePlaces(items, false, used), InOrder(8));
    // Both generators must still be at the same point. A draw for an empty shuffle would shift
    // whatever is drawn later from the same seed.
    EXPECT_EQ(used.Int(), untouched.Int());  // nothing was drawn
}

TEST(PlacementRules, PairsChangePlacesGroupAgainstGroup) {
    for (int seed = 0; seed < 20; ++seed) {
        // Two groups, of 2 and 4, always meet each other. Two swaps take place, and the other two
        // of the larger group stay.
        const std::vector<Shuffled> items = Items("ppbbbb");
        RandomService random(seed);
        const std::vector<int> places = ShufflePairs(items, random);
        // Both of the small group go where two of the larger one lay, and these come here.
        EXPECT_GE(std::min(places[0], places[1]), 2) << seed;
        EXPECT_EQ(std::ranges::count_if(places.begin() + 2, places.end(), [](int place) { return place < 2; }), 2);
        EXPECT_TRUE(std::ranges::is_permutation(places, InOrder(6)));
    }
}
