#include "game/level/flow/reward_popup.h"

#include "game/economy/coins/coin_views.h"
#include "game/economy/coins/coins_service.h"
#include "game/economy/currencies/currencies_service.h"
#include "game/economy/flights/flying_elements_service.h"
#include "game/economy/rewards/rewards.h"
#include "game/economy/widgets/chest_view.h"
#include "game/level/hud/mode_colors.h"
#include "game/map/map_service.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/products/consumable_data.h"
#include "game/model/progression/game_mode_rules.h"
#include "game/model/worlds/world_data.h"
#include "ui/sound/sounds.h"

void GameModeRewardPopup::OnLinked() {
    MapPopup::OnLinked();
    const MapData* map = CurrentMap();
    const GameModeRewardData* reward = map ? ModeOf(*map).Reward.Get() : nullptr;
    if (!reward || !reward->IsFilled()) return Close();
    Part<GameModeLabel>()->Setup(ModeOf(*map), "@" + TextKey(ModeOf(*map)));
    Part<ChestView>()->Setup(RowsOf(reward->Rewards), *reward->ChestDisplay);

    // The coins are paid already, but the purse shows them only when they land.
    coins = AmountOf(MainCurrency(), reward->Rewards);
    Part<TrovaraCurrencyBalanceLabelView>()->HoldBack(coins);
}

void GameModeRewardPopup::OpenChest() {
    Part<ChestView>()->Open();
    IsOpen = true;
    if (coins > 0)
        The<CurrenciesService>().SimulateCollectCurrency(coins, MainCurrency(), OriginAt(Part<ChestView>()->Root()));
}

void QuestRewardPopup::ShowRewards(std::span<const ProductReward> paid) {
    rewards = paid;
    Part<RewardViews>()->Show(RowsOf(rewards));
    coinsToFly = AmountOf(MainCurrency(), rewards);
    Part<TrovaraCurrencyBalanceLabelView>()->HoldBack(coinsToFly);
    CreateAppAudio("reward");
}

void QuestRewardPopup::OnShown() {
    const int coins = std::exchange(coinsToFly, 0);
    if (coins == 0) return;
    The<CurrenciesService>().SimulateCollectCurrency(coins, MainCurrency(), OriginAt(Part<RewardViews>()->Root()));
}

void QuestRewardPopup::Close() {
    SpawnFlyingElementsFromCenter(std::exchange(rewards, {}));
    OnAcknowledged();
    MapPopup::Close();
}
