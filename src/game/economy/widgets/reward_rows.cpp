#include "game/economy/widgets/reward_rows.h"

#include "game/model/products/consumable_data.h"

std::vector<RewardRow> RowsOf(std::span<const ProductReward> rewards) {
    std::vector<RewardRow> rows;
    for (const ProductReward& reward : rewards) {
        const RewardData* kind = reward.RewardData.Get();
        if (kind && kind->CanGrant()) rows.push_back({kind->GetIcon(), reward.Amount});
    }
    return rows;
}
