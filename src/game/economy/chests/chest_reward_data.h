// A chest and what it holds, as a field of authored records.
#pragma once

#include "game/economy/rewards/rewards.h"
#include "game/model/products/consumable_data.h"

struct ChestRewardData {
    AssetRef<::ChestDisplayData> ChestDisplayData;
    std::vector<ProductReward> Rewards;

    void AddRewardsToInventory(std::string_view location, int multiplier = 1) const {
        GrantRewards(Rewards, location, multiplier);
    }
    // Currencies fly into their purse from `from`.
    void AddRewardsToInventoryFromPosition(std::string_view location, std::optional<FlyingCurrencyOrigin> from,
                                           int multiplier = 1) const {
        GrantRewards(Rewards, location, multiplier, from, "progress_chest");
    }
};

template <class F>
void Fields(F& f, ChestRewardData& c) {
    f("ChestDisplayData", c.ChestDisplayData);
    f("Rewards", c.Rewards);
}
