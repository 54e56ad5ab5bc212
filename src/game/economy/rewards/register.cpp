/*
 * Ties each kind of reward to its content folder and lets a script grant one by its key. All kinds
 * are registered under RewardData, so a record can refer to a reward without knowing its kind. The
 * command searches the same seven kinds, so a new kind belongs in both lists.
 */
#include "game/economy/rewards/register.h"

#include "app/assets/assets.h"
#include "app/startup/registry.h"
#include "engine/script/script_player.h"
#include "game/economy/rewards/reward_kinds.h"
#include "game/economy/rewards/rewards.h"

namespace {

// Looks the key up in each kind in the order given, and the first match wins. The casts bring the
// results to their common base, and a null stays null.
template <class... Kinds>
const RewardData* FindRewardKind(const std::string& key) {
    for (const RewardData* kind : {static_cast<const RewardData*>(Assets<Kinds>().Find(key))...}) {
        if (kind) return kind;
    }
    Fail("there is no kind of reward '{}'", key);
}

bool Reward(ScriptCall& call) {
    const std::string& key = call.Word(0, "the kind of reward");
    const RewardData* kind =
        FindRewardKind<CurrencyRewardData, BoosterRewardData, ConsumableCurrencyRewardData, NonConsumableRewardData,
                       MapRewardData, AllMapsAccessRewardData, RewardDataVariant>(key);
    // Goes through AddToInventory and not straight to Grant, because several kinds pay nothing
    // themselves and take effect through the record it creates.
    AddToInventory({.RewardData = {key, kind}, .Amount = static_cast<int>(call.Number(1, "how many"))}, "cheats");
    return true;
}

}  // namespace

void RegisterRewards(Registry& registry) {
    registry.AddAssetKind<CurrencyRewardData, RewardData>("reward-kinds/currencies");
    registry.AddAssetKind<BoosterRewardData, RewardData>("reward-kinds/boosters");
    registry.AddAssetKind<ConsumableCurrencyRewardData, RewardData>("reward-kinds/consumable-currencies");
    registry.AddAssetKind<NonConsumableRewardData, RewardData>("reward-kinds/non-consumables");
    registry.AddAssetKind<MapRewardData, RewardData>("reward-kinds/maps");
    registry.AddAssetKind<AllMapsAccessRewardData, RewardData>("reward-kinds/all-maps");
    registry.AddAssetKind<RewardDataVariant, RewardData>("reward-kinds/variants");
    registry.AddCommand("reward", Reward);
}
