// One possible amount of a weighted random draw, such as one ticket or, more rarely, five.
#pragma once

#include <optional>
#include <vector>

#include "base/math/random.h"
#include "game/model/products/consumable_data.h"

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

// A reward line with a random amount. The amount is drawn at the first use and kept until it is cleared.
struct ProductRewardRandomWeighted {
    AssetRef<::RewardData> RewardData;
    WeightedRandomAmount WeightedRandomAmounts;

    int CalculateWeightedRandomAmount(RandomService& random) const {
        if (!amount) amount = WeightedRandomAmounts.Draw(random);
        return *amount;
    }
    ProductReward GetProductReward(RandomService& random) const {
        return {RewardData, CalculateWeightedRandomAmount(random)};
    }
    void ClearPreviousCalculateWeightedRandomAmount() const { amount.reset(); }

private:
    mutable std::optional<int> amount;  // mutable because authored records are const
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
template <class F>
void Fields(F& f, ProductRewardRandomWeighted& r) {
    f("RewardData", r.RewardData);
    f("WeightedRandomAmounts", r.WeightedRandomAmounts);
}
