// An amount that is drawn: one ticket or, more seldom, five.
#pragma once

#include <vector>

#include "base/math/random.h"

struct WeightedChance {
    int Amount = 0;
    int WeightChancePercentage = 0;  // beside the others; they need not add up to 100
};

struct WeightedRandomAmount {
    std::vector<WeightedChance> RandomWeightedChances;

    int Draw(RandomService& random) const {
        return PickByWeight(RandomWeightedChances, &WeightedChance::WeightChancePercentage, random).Amount;
    }
};

template <class F>
void Fields(F& f, WeightedChance& c) {
    f("Amount", c.Amount), f("WeightChancePercentage", c.WeightChancePercentage);
}
template <class F>
void Fields(F& f, WeightedRandomAmount& a) {
    f("RandomWeightedChances", a.RandomWeightedChances);
}
