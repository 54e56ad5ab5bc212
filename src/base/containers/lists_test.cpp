/*
 * Checks the index helpers, dealing, the merging of ordered maps and number sequences. One table
 * runs the same index through four helpers, so their answers outside the list can be compared side
 * by side. The empty list, the missing element and the shared key are covered as well.
 */
#include "base/containers/lists.h"

#include <gtest/gtest.h>

#include <vector>

#include "base/containers/ordered_map.h"

TEST(Lists, FindPlaces) {
    struct Case {
        int Index, Wrapped, Clamped, WithTail, Next;
    };
    const Case cases[] = {
        // in a list of 5 whose tail begins at 2
        {-3, 2, 0, 0, 0}, {-1, 4, 0, 2, 0}, {0, 0, 0, 0, 1}, {4, 4, 4, 4, 0},
        {5, 0, 4, 2, 0},  {7, 2, 4, 4, 0},  {8, 3, 4, 2, 0},
    };
    for (const Case& c : cases) {
        EXPECT_EQ(WrappedIndex(c.Index, 5), c.Wrapped) << c.Index;
        EXPECT_EQ(ClampedIndex(c.Index, 5), c.Clamped) << c.Index;
        EXPECT_EQ(IndexWithTail(c.Index, 5, 2), c.WithTail) << c.Index;
        // Next is checked only from 0 up; the 0 in the rows with a negative index is a filler.
        if (c.Index >= 0) EXPECT_EQ(NextIndex(c.Index, 5), c.Next) << c.Index;
    }
    // A tail that starts at the end has nothing to repeat, so the last index is given.
    EXPECT_EQ(IndexWithTail(9, 5, 5), 4);
    for (const int index : {-1, 0, 1}) {
        EXPECT_EQ(WrappedIndex(index, 0), -1);
        EXPECT_EQ(ClampedIndex(index, 0), -1);
        EXPECT_EQ(IndexWithTail(index, 0, 0), -1);
    }

    const std::vector<char> letters = {'a', 'b', 'c'};
    EXPECT_EQ(Neighbour(letters, 'b', 1), &letters[2]);
    EXPECT_EQ(Neighbour(letters, 'b', -1), &letters[0]);
    EXPECT_EQ(Neighbour(letters, 'b', 5), nullptr);
    EXPECT_EQ(Neighbour(letters, 'x', 1), nullptr);
}

TEST(Lists, AreDealtInTurn) {
    using Hands = std::vector<std::vector<char>>;
    const std::vector<char> letters = {'a', 'b', 'c'};
    // Five hands for three letters leave three, since empty hands are omitted.
    const std::pair<std::size_t, Hands> cases[] = {
        {1, {{'a', 'b', 'c'}}}, {2, {{'a', 'c'}, {'b'}}}, {5, {{'a'}, {'b'}, {'c'}}}, {0, {{'a'}, {'b'}, {'c'}}}};
    for (const auto& [hands, dealt] : cases) EXPECT_EQ(Dealt(letters, hands), dealt) << hands;
    // No elements means no hands, whatever number is asked for.
    EXPECT_EQ(Dealt<char>({}, 2), Hands());
}

TEST(Lists, CombineWhatDiffers) {
    OrderedMap<std::string, int> coins, boosters, more;
    coins["coins"] = 5;
    boosters["lantern"] = 1;
    boosters["compass"] = 2;
    more["compass"] = 3;
    std::string entries;
    // The first map's entries come first, then the second's as inserted: lantern stays before
    // compass, which sorting would reverse.
    for (const auto& [key, value] : Combined(coins, boosters)) entries += key + std::to_string(value) + " ";
    EXPECT_EQ(entries, "coins5 lantern1 compass2 ");
    EXPECT_THROW(Combined(boosters, more), DuplicateKey);
}

TEST(Lists, KnowSequences) {
    EXPECT_TRUE(IsInSequence(7, 1, 3));
    EXPECT_FALSE(IsInSequence(8, 1, 3));
    // The difference of -3 is a multiple of 3, but numbers below the start never match.
    EXPECT_FALSE(IsInSequence(-2, 1, 3));
    EXPECT_TRUE(IsInSequence(1, 1, 0));
    EXPECT_FALSE(IsInSequence(2, 1, 0));
    // The sign of the interval does not matter to the remainder: 4 % -1 is 0.
    EXPECT_TRUE(IsInSequence(5, 1, -1));
}
