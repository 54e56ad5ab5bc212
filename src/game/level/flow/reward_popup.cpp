/*
 * Presents rewards that are already paid, so the flights of coins here are only for show. Both
 * popups hold the coins back from the displayed balance first and release them by a flight. The
 * chest popup waits for the player to open it and can be closed only after that, while the quest
 * popup starts its flight as soon as it is shown.
 */
#include "game/level/flow/reward_popup.h"

#include "engine/canvas/canvas.h"
#include "engine/tween/tween.h"
#include "game/economy/coins/coin_views.h"
#include "game/economy/coins/coins_service.h"
#include "game/economy/currencies/currencies_service.h"
#include "game/economy/flights/flying_elements_service.h"
#include "game/economy/rewards/rewards.h"
#include "game/economy/widgets/chest_view.h"
#include "game/level/flow/confetti.h"
#include "game/level/hud/mode_colors.h"
#include "game/map/map_service.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/products/consumable_data.h"
#include "game/model/progression/game_mode_rules.h"
#include "game/model/worlds/world_data.h"
#include "ui/effects/effect_view.h"
#include "ui/sound/sounds.h"

// The rewards have appeared by then.
static constexpr double CoinsFlyAfterSeconds = 0.9;

void GameModeRewardPopup::Describe(Names& names) {
    names("IsOpen", IsOpen)("CanClaim", CanClaim)("OpenChest", &GameModeRewardPopup::OpenChest);
}

void GameModeRewardPopup::OnOpened() {
    const GameModeData& mode = *GetCurrentMode();
    const GameModeRewardData* reward = mode.Reward.Get();
    // A mode without a filled reward has no chest to show, so the popup closes at once.
    if (!reward || !reward->IsFilled()) return Close();
    Part<GameModeLabel>()->Setup(mode, "@" + TextKey(mode));
    Part<ChestView>()->Setup(RowsOf(reward->Rewards), *reward->ChestDisplay);

    // The coins are paid already, but the purse shows them only when they land.
    coins = AmountOf(MainCurrency(), reward->Rewards);
    Part<TrovaraCurrencyBalanceLabelView>()->HoldBack(coins);
}

void GameModeRewardPopup::OpenChest() {
    // A second tap must not start the flight of the coins again.
    if (*IsOpen) return;
    IsOpen = true;
    ChestView& chest = *Part<ChestView>();
    chest.Open([this] { OfferToClaim(); });
    const Widget inside = chest.Find("Chest");
    // The widget is captured by value, because the burst runs after this method has returned.
    const auto burst = [inside] {
        BurstConfetti(inside.Owner()->OwnCanvas().ToScreen(inside.Centre())).Set<EffectOfPopup>(true);
    };
    // The confetti waits until the lid is up. It runs in real time, so a paused game does not hold
    // it back.
    The<Tweens>().After(WhileLinked, ChestView::LidSeconds, burst).On(Time::Real);
    if (coins > 0)
        The<CurrenciesService>().SimulateCollectCurrency(coins, MainCurrency(), OriginAt(inside, CoinsFlyAfterSeconds));
}

// Only now, so that a double tap on the chest does not close the popup.
void GameModeRewardPopup::OfferToClaim() {
    CanClaim = true;
    PlayAnimation("Offer");
}

// Going back first opens the chest, so the reward is not skipped. While the chest is still opening
// it does nothing, and it closes the popup once CanClaim is set.
void GameModeRewardPopup::GoBack() {
    if (!*IsOpen) OpenChest();
    if (*CanClaim) Close();
}

void QuestRewardPopup::ShowRewards(std::span<const ProductReward> paid) {
    // Only a view of the caller's rewards is kept, and Close reads it again.
    rewards = paid;
    Part<RewardViews>()->Show(RowsOf(rewards));
    coinsToFly = AmountOf(MainCurrency(), rewards);
    Part<TrovaraCurrencyBalanceLabelView>()->HoldBack(coinsToFly);
    CreateAppAudio("reward");
}

void QuestRewardPopup::OnShown() {
    // The amount is set to zero as it is read, so the coins fly once even if the popup is shown
    // again.
    const int coins = std::exchange(coinsToFly, 0);
    if (coins == 0) return;
    The<CurrenciesService>().SimulateCollectCurrency(coins, MainCurrency(), OriginAt(Part<RewardViews>()->Root()));
}

void QuestRewardPopup::Close() {
    // The rewards are emptied as they are handed over, so a repeated call has none left to send.
    SpawnFlyingElementsFromCenter(std::exchange(rewards, {}));
    OnAcknowledged();
    MapPopup::Close();
}
