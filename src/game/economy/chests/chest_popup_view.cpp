/*
 * Leads a chest from closed to claimed, one stage at a time. It opens at once or after a video,
 * then offers a claim, a double claim for a video, or the coin multiplier. The stage decides which
 * panels show and which calls count: each step first moves to its next stage, so a repeated tap
 * finds the wrong stage and does nothing. Every way out ends in Finish.
 */
#include "game/economy/chests/chest_popup_view.h"

#include "engine/tween/tween.h"
#include "game/economy/coin_multiplier/coin_multiplier_view.h"
#include "game/economy/coins/coins_service.h"
#include "game/economy/currencies/balance_label_view.h"
#include "game/economy/flights/flying_elements_service.h"
#include "game/economy/rewards/reward_kinds.h"
#include "game/economy/widgets/chest_view.h"
#include "services/ads/ad_service.h"

constexpr double ClosesAfterSeconds = 1.5;

// The multiplier works on the first reward only, so coins further down the list do not count.
static bool BeginsWithCoins(const ChestRewardData& chest) {
    if (chest.Rewards.empty()) return false;
    const auto* currency = RewardAs<CurrencyRewardData>(chest.Rewards.front().RewardData.Get());
    return currency && currency->CurrencyData.Get() == &MainCurrency();
}

void ChestPopupView::Describe(Names& names) {
    names("OpenPanel", OpenPanel)("ClaimPanel", ClaimPanel)("CanClaim", CanClaim)("DoubleClaimPanel", DoubleClaimPanel);
    names("HasMultiplier", HasMultiplier);
    names("OpenWithVideo", &ChestPopupView::OnOpenButtonClicked);
    names("DoubleClaim", &ChestPopupView::OnDoubleClaimButtonClicked);
}

void ChestPopupView::Setup(ChestRewardData rewardData, bool openWithRv, std::string trackingLocation,
                           bool offersDoubleClaim) {
    chest = std::move(rewardData);
    location = std::move(trackingLocation);
    isDoubleClaimEnabled = offersDoubleClaim;
    // Decided once, before the rows are built, because they look different with a multiplier. The
    // cheap checks come first, and the chest must begin with the main currency.
    usesCoinMultiplier = offersDoubleClaim && FindPart<InteractiveCoinMultiplierView>() && BeginsWithCoins(chest) &&
                         IsCoinMultiplierEnabledFor(SideMode::ProgressChest) && IsCoinMultiplierAvailable();
    HasMultiplier = false;
    Part<ChestView>()->Setup(RowsOf(chest.Rewards, {.IsCoinMultiplier = usesCoinMultiplier}), *chest.ChestDisplayData);
    SetStage(Stage::WaitingToOpen);
    // A chest that needs no video skips the waiting stage at once.
    if (!openWithRv) OpenChest();
}

void ChestPopupView::SetStage(Stage next) {
    stage = next;
    if (stage == Stage::Closed) return;  // the popup keeps its size while it leaves
    OpenPanel = stage == Stage::WaitingToOpen;
    // With a multiplier this panel stays hidden, and the double claim with it, since the
    // multiplier brings its own buttons.
    ClaimPanel = stage != Stage::WaitingToOpen && !usesCoinMultiplier;
    CanClaim = stage == Stage::ClaimOffer;
    DoubleClaimPanel = isDoubleClaimEnabled && *ClaimPanel;
}

void ChestPopupView::OnOpenButtonClicked() {
    if (stage != Stage::WaitingToOpen) return;
    SetStage(Stage::Opening);
    // The task is bound to the link of the popup, so it does not go on to open a chest whose popup
    // has gone.
    WatchAndOpen(WhileLinked).Forget();
}

Task<> ChestPopupView::WatchAndOpen(Scope& scope) {
    const AdCallParameters where{"chest", location, ""};
    if (co_await The<AdService>().ShowRewardedVideo(scope, where)) {
        OpenChest();
    } else {
        // If the video is not rewarded, the popup closes and the chest gives nothing.
        Finish();
    }
}

void ChestPopupView::OpenChest() {
    SetStage(Stage::Opening);
    Part<ChestView>()->Open([this] { ShowClaimButtons(); });
}

void ChestPopupView::ShowClaimButtons() {
    SetStage(Stage::ClaimOffer);
    if (!usesCoinMultiplier) return;
    HasMultiplier = true;
    // There is a first reward here, because the multiplier is only used if the chest begins with
    // coins.
    const ProductReward& coins = chest.Rewards.front();
    Part<InteractiveCoinMultiplierView>()->Setup(
        WhileLinked, {.Host = CoinMultiplierHost::Chest,
                      .BaseReward = coins.ChangeForCoinMultiplier ? coins.CoinMultiplierAmount : *coins.Amount,
                      .OnPaying = [this] { return ClaimAllButCoins(); },
                      .OnSuccess = [this] { Finish(); },
                      .OnCancel = [this] { Finish(); }});
}

// Called when the multiplier pays. It grants everything after the first reward and leaves the
// coins to the multiplier, so a chest with coins and two boosters grants the two boosters here.
// The popup may be gone by then, so the flights are shown only while it is linked.
bool ChestPopupView::ClaimAllButCoins() {
    SetStage(Stage::Granted);
    const std::vector<ProductReward> others(chest.Rewards.begin() + 1, chest.Rewards.end());
    GrantRewards(others, location);
    OnClaimed();
    if (LinkedEntity()) SpawnFlyingElementsFromCenter(others);
    return true;
}

// Grants all rewards once. The stage changes before the grant, so a second tap or a call of Close
// in the meantime adds nothing.
void ChestPopupView::Claim(int multiplier) {
    if (stage != Stage::ClaimOffer) return;
    SetStage(Stage::Granted);
    chest.AddRewardsToInventoryFromPosition(location, OriginAt(Part<ChestView>()->Root()), multiplier);
    OnClaimed();
    SpawnFlyingElementsFromCenter(chest.Rewards);
    // Runs on real time, so the popup also closes while game time is paused.
    The<Tweens>().After(WhileLinked, ClosesAfterSeconds, [this] { Finish(); }).On(Time::Real);
}

void ChestPopupView::ClaimForVideo(int multiplier) {
    if (stage != Stage::ClaimOffer) return;
    SetStage(Stage::WatchingToClaim);
    WatchAndClaim(WhileLinked, multiplier).Forget();
}

Task<> ChestPopupView::WatchAndClaim(Scope& scope, int multiplier) {
    const AdCallParameters where{"chest", location, "double_claim"};
    const bool isRewarded = co_await The<AdService>().ShowRewardedVideo(scope, where);
    // Claim accepts only this stage, so it has to be restored first. If the video was not
    // rewarded, the player is back at the offer and can still take the single claim.
    SetStage(Stage::ClaimOffer);
    if (isRewarded) Claim(multiplier);
}

// What closing means depends on the stage. An unopened chest is left without a reward, and an open
// one is claimed once, or its multiplier is cancelled. While the chest opens, a video runs or the
// rewards fly, the call is ignored. Finish changes the stage to Closed, so the second check does
// not also claim.
void ChestPopupView::Close() {
    if (stage == Stage::WaitingToOpen) Finish();
    if (stage == Stage::ClaimOffer) usesCoinMultiplier ? Part<InteractiveCoinMultiplierView>()->Cancel() : Claim(1);
}

void ChestPopupView::Finish() {
    SetStage(Stage::Closed);
    // Calls the base class by name, because the Close of this class does nothing in the Closed
    // stage and the popup would stay.
    ModalStageView::Close();
    OnClosed();
}
