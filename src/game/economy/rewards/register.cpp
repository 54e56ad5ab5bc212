#include "game/economy/rewards/register.h"

#include "app/startup/registry.h"
#include "game/economy/rewards/reward_kinds.h"

void RegisterRewards(Registry& registry) {
    registry.AddAssetKind<CurrencyRewardData, RewardData>("reward-kinds/currencies");
    registry.AddAssetKind<BoosterRewardData, RewardData>("reward-kinds/boosters");
}
