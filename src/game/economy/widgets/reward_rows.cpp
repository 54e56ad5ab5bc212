#include "game/economy/widgets/reward_rows.h"

#include "game/model/products/consumable_data.h"

std::vector<RewardRow> RowsOf(std::span<const ProductReward> rewards) {
    std::vector<RewardRow> rows;
    for (const ProductReward& reward : rewards) rows.push_back({reward.RewardData->Icon.Key, reward.Amount});
    return rows;
}
