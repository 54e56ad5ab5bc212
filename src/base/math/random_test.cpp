/*
 * Checks RandomService and the helpers that draw from it: fixed sequences for six seeds, the ends
 * of the ranges, the failures on empty or reversed input, and how often weighted picks fall on an
 * index. The generators start from fixed seeds, so a failure repeats exactly. A generator is
 * shared by successive checks, so adding, removing or moving a call can change the numbers that
 * later checks see.
 */
#include "base/math/random.h"

#include "base/core/error.h"

#include <gtest/gtest.h>

#include <limits>
#include <map>

// Players' saved maps were made from these numbers: they must never change.
TEST(Random, DrawsTheSameNumbersForEver) {
    struct Case {
        int Seed;
        int First, Second, Third, Thousandth;
    };
    constexpr int Least = std::numeric_limits<int>::min(), Most = std::numeric_limits<int>::max();
    const Case cases[] = {
        {0, 1976681210, 551155468, 2145952487, 1641577533},    {1, 787814235, 446536433, 2047446447, 2045398963},
        {42, 1436392141, 452123292, 156182454, 1422208417},    {-5, 327313629, 28060293, 1653422287, 1513201036},
        {Most, 1308314890, 1716466716, 1788652530, 825488420}, {Least, 349698218, 1821085751, 1887158570, 421666990},
    };
    for (const Case& c : cases) {
        RandomService random(c.Seed);
        EXPECT_EQ(random.Int(), c.First) << c.Seed;
        EXPECT_EQ(random.Int(), c.Second) << c.Seed;
        EXPECT_EQ(random.Int(), c.Third) << c.Seed;
        // Three numbers are already drawn, so this discards 996 more and the next draw is the
        // thousandth.
        for (int i = 4; i < 1000; ++i) random.Int();
        EXPECT_EQ(random.Int(), c.Thousandth) << c.Seed;
    }

    RandomService random(7);
    std::vector<int> list = {1, 2, 3, 4, 5, 6, 7, 8};
    Shuffle(list, random);
    EXPECT_EQ(list, (std::vector<int>{8, 2, 4, 3, 6, 5, 7, 1}));
    EXPECT_EQ(TakeRandom(list, 3, random), (std::vector<int>{8, 1, 5}));
    EXPECT_EQ(random.Text(8), "ABh5tUg5");
    // The span from Least to Most does not fit in an int, so this covers the widest possible
    // range.
    EXPECT_EQ(random.Int(Least, Most), -1971901649);
    EXPECT_FLOAT_EQ(random.Float(-1, 1), 0.918306f);
}

TEST(Random, StaysInItsLimits) {
    RandomService random(3);
    EXPECT_EQ(random.Int(5, 5), 5);
    EXPECT_THROW(random.Int(5, 4), ArgumentError);
    EXPECT_EQ(random.Text(0), "");
    std::vector<int> nothing;
    EXPECT_THROW(random.Element(nothing), OutOfRange);
    EXPECT_THROW(TakeRandom(nothing, 1, random), OutOfRange);
    EXPECT_EQ(TakeRandom<int>({9}, 3, random), std::vector<int>{9});

    std::map<int, int> signs, numbers;
    for (int i = 0; i < 1000; ++i) {
        ++signs[random.Sign()];
        ++numbers[random.Int(-1, 2)];
        ASSERT_LE(Length(random.PointInCircle()), 1.0001f);
        ASSERT_LE(TakeRandom<int>({1, 2, 3}, 5, random).size(), 3u);
    }
    EXPECT_EQ(signs.size(), 2u);
    EXPECT_EQ(numbers.begin()->first, -1);
    EXPECT_EQ(numbers.rbegin()->first, 1);
}

template <class Weight>
static void PickOften(std::vector<Weight> weights) {
    RandomService random(3);
    int picks[5] = {};
    // PickByWeight returns a reference into weights, so subtracting the address of the first
    // element gives the index.
    for (int i = 0; i < 100'000; ++i) ++picks[&PickByWeight(weights, std::identity(), random) - &weights[0]];
    EXPECT_EQ(picks[0] + picks[2] + picks[4], 0);
    // A weight of 1 in 100 gives 1000 picks out of 100,000; the standard deviation is about 31, so
    // 150 leaves ample room.
    EXPECT_NEAR(picks[3], 1000, 150);

    weights = {0, 0};
    EXPECT_EQ(&PickByWeight(weights, std::identity(), random), &weights[0]);
    weights.clear();
    EXPECT_THROW(PickByWeight(weights, std::identity(), random), OutOfRange);
}
TEST(Random, PicksAsOftenAsTheWeightsSay) {
    PickOften<int>({0, 99, 0, 1, 0});
    PickOften<float>({0, 0.99f, 0, 0.01f, 0});
}
