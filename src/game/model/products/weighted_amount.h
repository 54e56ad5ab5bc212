// One possible amount of a weighted random draw, such as one ticket or, more rarely, five.
#pragma once

#include <vector>

#include "base/math/random.h"

struct WeightedChance {
    int Amount = 0;
    int WeightChancePercentage = 0;  // a relative weight; the sum need not be 100
};

struct WeightedRandomAmount {
    std::vector<WeightedChance> RandomWeightedChances;

    int Draw(RandomService& random) const {
        return PickByWeight(RandomWeightedChances, &WeightedChance::WeightChancePercentage, random).Amount;
    }
};

template <class F>
void Fields(F& f, WeightedChance& c) {
    f("Amount", c.Amount);
    f("WeightChancePercentage", c.WeightChancePercentage);
}
template <class F>
void Fields(F& f, WeightedRandomAmount& a) {
    f("RandomWeightedChances", a.RandomWeightedChances);
}
