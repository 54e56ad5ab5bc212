/*
 * Checks the predicate helpers through their results and their exact state text. A condition that
 * counts its calls shows where evaluation stops, and the string checks pin the brackets and line
 * ends.
 */
#include "base/core/predicate.h"

#include <gtest/gtest.h>

TEST(Predicates, AConjunctionStopsAtTheFirstRefusal) {
    int asked = 0;
    // Satisfied on each call, so the count tells how many entries were asked: the inverted one
    // refuses before the third.
    const Predicate counting{"Counting", [&] { return ++asked > 0; }};
    EXPECT_TRUE(AreAllPredicatesSatisfied({}));
    EXPECT_FALSE(AreAllPredicatesSatisfied(std::vector{counting, InvertPredicate(AlwaysPredicate()), counting}));
    EXPECT_EQ(asked, 1);

    const BasicPredicate<int> positive{"Positive", [](int n) { return n > 0; }};
    const BasicPredicate<int> even{"Even", [](int n) { return n % 2 == 0; }};
    const BasicPredicate<int> both = AndPredicate(std::vector{positive, even});
    EXPECT_TRUE(both.IsSatisfied(2));
    EXPECT_FALSE(both.IsSatisfied(3));
    // Even but not positive, so the first condition decides.
    EXPECT_FALSE(both.IsSatisfied(-2));
}

TEST(Predicates, TellTheirState) {
    EXPECT_EQ(GetPredicateSateString(AndPredicate(std::vector{AlwaysPredicate()})), "AndPredicate: True");
    EXPECT_EQ(GetPredicateSateString(InvertPredicate(AlwaysPredicate())),
              "InvertPredicate: False [AlwaysPredicate: True [Always satisfied]]");
    // A conjunction of nothing is satisfied.
    EXPECT_EQ(GetPredicatesSateString(std::vector{AndPredicate(std::vector<Predicate>()), AlwaysPredicate()}),
              "AndPredicate: True\nAlwaysPredicate: True [Always satisfied]\n");
}
