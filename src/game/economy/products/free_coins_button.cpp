/*
 * Sets up the CurrencyClaimButtonView part so that it pays out the coins of a product for a
 * rewarded video. Setup checks the product, publishes the amount as text for the template and
 * hands the part its limits and callbacks. A claim then comes back through one callback, which
 * raises OnClaimed and may open the success popup.
 */
#include "game/economy/products/free_coins_button.h"

#include <algorithm>

#include "base/core/log.h"
#include "game/economy/coins/coins_service.h"
#include "game/economy/products/products.h"
#include "game/economy/rewards/reward_kinds.h"
#include "game/model/products/product_data.h"

static const Logger logger{"Coins"};

void TrovaraRvCurrencyClaimButtonView::Describe(Names& names) {
    TrovaraCurrencyEnabledView::Describe(names);
    names("AmountString", AmountString);
}

void TrovaraRvCurrencyClaimButtonView::Setup(const ProductData& product, const std::string& location,
                                             int allowedClaimsCount, std::function<void()> onPaid) {
    // A refused product leaves the text and the part as they were.
    if (product.BuyMethod != ProductBuyMethod::RewardedVideo)
        return logger.Warn("assigned Product is not an rv product");
    // The first currency reward decides the amount; later ones are ignored.
    const auto coins = std::ranges::find_if(product.Rewards, [](const ProductReward& line) {
        return IsRewardType<CurrencyRewardData>(line.RewardData.Get());
    });
    if (coins == product.Rewards.end()) return logger.Error("assigned product does not contain a currency reward");
    AmountString = std::to_string(*coins->Amount);
    // The callback refers to the product and does not copy it, so the product must live as long as
    // the button can be claimed. The change of 0 keeps the purse of the success popup hidden.
    const auto claimed = [this, &product] {
        OnClaimed.Raise();
        if (ShowConfirmationPopup) ShowSuccessPopup(product, 0);  // the coins fly from the button
    };
    Part<CurrencyClaimButtonView>()->Setup({.CurrencyData = &MainCurrency(),
                                            .Amount = static_cast<double>(*coins->Amount),
                                            .RequireRv = true,
                                            .AllowMultipleClaims = true,
                                            .AllowedClaimsCount = allowedClaimsCount,
                                            .TransactionRequest = CoinTransaction(location),
                                            .RvAdCallParameters = {"currency_claim", location, ""},
                                            .OnPaid = std::move(onPaid),
                                            .OnCurrencyClaimed = claimed});
}
