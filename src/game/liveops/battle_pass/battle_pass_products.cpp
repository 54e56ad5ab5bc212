/*
 * Decides what happens when a battle pass product has been paid for. Grant finds the pass by the
 * store id and asks the product whether the pass can still use it. If so, GrantTo applies the
 * effect at once; if not, a saved counter for that product goes up. GrantKeptPurchases later draws
 * on these counters for a pass that has started, with the same test of use.
 */
#include "game/liveops/battle_pass/battle_pass_products.h"

#include <concepts>

#include "app/data/persistent.h"
#include "app/startup/registry.h"
#include "base/core/log.h"
#include "base/records/fields.h"
#include "game/liveops/battle_pass/battle_pass_levels.h"
#include "game/liveops/battle_pass/battle_pass_rewards.h"
#include "game/liveops/battle_pass/battle_pass_screens.h"
#include "game/liveops/battle_pass/battle_pass_season.h"
#include "game/liveops/battle_pass/battle_pass_tracking.h"
#include "ui/system_popups/purchase_popups.h"

using namespace BattlePassService;

// The four products have no fields beyond those of ProductData, so one template serves them all. A
// product that gains a field needs more than this.
template <class F, std::derived_from<BattlePassProduct> Product>
void Fields(F& f, Product& product) {
    Fields(f, static_cast<ProductData&>(product));
}

namespace {

const Logger logger{"BattlePass"};

// How often a product was paid for and not yet granted. {0} is its id.
const Persistent<int> KeptPurchases{"Game.Trovara.BattlePass.KeptPurchases.{0}"};

// After the end date the track no longer opens, although the pass may still be active.
bool IsTrackOpen(BattlePassEntity pass) { return SecondsUntilEndDate(pass) > 0; }

}  // namespace

void BattlePassProduct::Grant() const {
    const BattlePassEntity pass = FindBattlePassByIapId(StoreId());
    if (!pass) return logger.Error("Can't find battle pass by IAP id: {}", StoreId());
    // Tested on arrival and not when the popup opened, since the payment may come after the season
    // has ended or the product has lost its use.
    if (pass.Has<BattlePassActive>() && IsOfUseTo(pass)) return GrantTo(pass);
    KeptPurchases[Id].Set(KeptPurchases[Id].Get() + 1);
    ShowPurchaseSuccess("@BattlePass.Kept", "@BattlePass.IapSuccessPopup.Title");
}

// Goes through the products in the order of the theme. With two golden tickets kept, the first
// pass takes one and the counter stays at 1 for a later season.
void GrantKeptPurchases(BattlePassEntity startedPass) {
    for (const ProductData* each : ThemeOf(startedPass).Products()) {
        // Asked again before each product, because a grant earlier in the loop may have claimed
        // everything.
        if (AreAllRewardsClaimed(startedPass)) return;  // the other purchases would be wasted on this season
        const auto* product = dynamic_cast<const BattlePassProduct*>(each);
        const int kept = KeptPurchases[each->Id].Get();
        if (!product || kept < 1 || !product->IsOfUseTo(startedPass)) continue;
        // One for each season, so that a second one is not wasted.
        KeptPurchases[each->Id].Set(kept - 1);
        product->GrantTo(startedPass);
    }
}

// Rewards that are merely claimable do not count, as the player can have them without paying.
bool BattlePassGetAllRewardsIapProduct::IsOfUseTo(BattlePassEntity activePass) const {
    return HasLockedRewards(activePass);
}

void BattlePassGetAllRewardsIapProduct::GrantTo(BattlePassEntity pass) const {
    TryShowGetAllRewardsIapSuccessPopup(pass);
    for (const BattlePassEntity reward : GetAllNonEmptyRewards(IdOf(pass))) {
        // Skips what was claimed before, so that no reward is given twice.
        if (!IsRewardClaimed(reward)) CollectReward(reward, {.IsClaimedAll = true});
    }
    // Read before the level is replaced, because the loop needs the old value. From level 3 of 10
    // it reports the indices 3 to 9, one for each level skipped.
    const int oldLevel = LevelOf(pass);
    pass.Replace(BattlePassLevel{LevelCountOf(pass)});
    for (int index = oldLevel; index < LevelCountOf(pass); ++index) TrackRewardStageOnNewLevelUnlock(pass, index, true);
    pass.Set<BattlePassGetAllRewardsIapPurchased>(true);
}

bool BattlePassTokensBoosterIapProduct::IsOfUseTo(BattlePassEntity activePass) const {
    // A booster helps only while tokens can still be collected and a level is left to reach.
    return IsTrackOpen(activePass) && !IsLastLevelUnlocked(activePass);
}

void BattlePassTokensBoosterIapProduct::GrantTo(BattlePassEntity pass) const {
    StartTokensBooster(pass);
    ShowLatePurchase(*this);
}

// After the end it still unlocks the levels that were reached. They are then given like the others.
bool BattlePassGoldenTicketIap::IsOfUseTo(BattlePassEntity activePass) const {
    // After the end date a pass at level 0 has reached nothing that the ticket could unlock,
    // whereas level 1 is enough.
    return !IsGoldenTicketPurchased(activePass) && !AreAllRewardsClaimed(activePass) &&
           (IsTrackOpen(activePass) || LevelOf(activePass) > 0);
}

void BattlePassGoldenTicketIap::GrantTo(BattlePassEntity pass) const {
    pass.Set<BattlePassGoldenTicketIapPurchased>(true);
    UnlockPremiumRewardsTrack(pass);
    TryShowGoldenTicketPurchasedPopup(pass);
}

bool BattlePassExtraDurationIap::IsOfUseTo(BattlePassEntity activePass) const {
    // Does not ask whether the track is open, since more time is useful even after the end date.
    // It can be granted once for a pass.
    return !IsLastLevelUnlocked(activePass) && !IsExtraDurationPurchased(activePass);
}

void BattlePassExtraDurationIap::GrantTo(BattlePassEntity pass) const {
    ApplyExtraDuration(pass);
    pass.Set<BattlePassExtraDurationIapPurchased>(true);
    TryShowExtraDurationPurchasedPopup(pass);
}

void RegisterBattlePassProducts(Registry& registry) {
    registry.AddAssetKind<BattlePassGetAllRewardsIapProduct, ProductData>("battle-pass-products/all-rewards");
    registry.AddAssetKind<BattlePassTokensBoosterIapProduct, ProductData>("battle-pass-products/tokens-booster");
    registry.AddAssetKind<BattlePassGoldenTicketIap, ProductData>("battle-pass-products/golden-ticket");
    registry.AddAssetKind<BattlePassExtraDurationIap, ProductData>("battle-pass-products/extra-duration");
}
