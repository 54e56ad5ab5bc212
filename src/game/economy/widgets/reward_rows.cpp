/*
 * Turns rewards into the rows of icon and text that the reward cells show. RowsOf picks the
 * rewards that can be granted, and RowOf makes a plain row for each and then adjusts it to the
 * kind of reward. RewardViews passes the finished rows to its list.
 */
#include "game/economy/widgets/reward_rows.h"

#include "base/records/fields.h"
#include "game/economy/rewards/reward_kinds.h"
#include "game/model/products/currency_data.h"
#include "game/model/products/product_data.h"
#include "game/model/products/shop_config.h"
#include "ui/texts/localization.h"

constexpr int BadgeLayoutVersion = 3;  // of the store's content
constexpr float IconOnlyScale = 1.7f;  // of an icon without an amount
static const std::string AmountPrefix = "×";

// An amount of zero or less gives an empty text, which hides the label, and 3 gives "×3". Without
// a ShopConfig the old layout is used.
RewardRow RowOf(std::string icon, int amount) {
    const ShopConfig* shop = Maybe<const ShopConfig>();
    return {.Icon = std::move(icon),
            .Amount = amount > 0 ? AmountPrefix + std::to_string(amount) : "",
            .HasNewLayout = shop && shop->StoreContentVersion == BadgeLayoutVersion};
}

// The reward must have its RewardData, which is read unchecked; RowsOf makes sure of that for its
// callers.
RewardRow RowOf(const ProductReward& reward, RewardRowOptions options) {
    const RewardData& kind = *reward.RewardData;
    const bool isMultiplied = options.IsCoinMultiplier && reward.ChangeForCoinMultiplier;
    const int amount = isMultiplied ? reward.CoinMultiplierAmount : *reward.Amount;
    RewardRow row = RowOf(kind.GetIcon(), amount);
    // The first kind that matches decides. A reward without an amount loses its text and its icon
    // grows from 104 to 176.8, while one counted in days replaces "×7" with the localized "7
    // days".
    if (!kind.ShowsAmount()) {
        row.Amount.clear();
        row.IconSize *= IconOnlyScale;
    } else if (kind.IsInDays()) {
        row.Amount = Localized(amount == 1 ? "Reward.OneDay" : "Reward.Days", {{"days", std::to_string(amount)}});
    } else if (const auto* currency = RewardAs<CurrencyRewardData>(&kind); currency && amount > 0) {
        row.Amount = AmountPrefix + DisplayedAmount(*currency->CurrencyData, amount);
    } else if (const auto* ticket = RewardAs<ConsumableCurrencyRewardData>(&kind)) {
        const ConsumableCurrencyData& data = *ticket->CurrencyDataRef;
        row.IconSize *= data.IconScale;
        row.IsFree = options.ContentType == ProductContentType::Bundle && data.DisplayFreeLabelInBundles;
    }
    return row;
}

std::vector<RewardRow> RowsOf(std::span<const ProductReward> rewards, RewardRowOptions options) {
    std::vector<RewardRow> rows;
    for (const ProductReward& reward : rewards) {
        const RewardData* kind = reward.RewardData.Get();
        // Skipped rewards leave no gap, so a row's index may differ from that of its reward.
        if (kind && kind->CanGrant()) rows.push_back(RowOf(reward, options));
    }
    return rows;
}

void RewardViews::Show(std::vector<RewardRow> rows) { Cells.Show(std::move(rows)); }
void RewardViews::SpawnRewardViews(const ProductData& product) {
    Show(RowsOf(product.Rewards, {product.ContentType()}));
}
