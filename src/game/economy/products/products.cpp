/*
 * Finds products in the shop's list, tells whether the player owns them, and grants them. Grant is
 * the path for paid products and ClaimReward the one for products won elsewhere; both give the
 * rewards first and then show the success popup with the change in coins. A CustomGrantProductData
 * is asked before any general rule, both for ownership and for the grant.
 */
#include "game/economy/products/products.h"

#include <algorithm>

#include "app/config/config.h"
#include "base/core/log.h"
#include "game/economy/coins/coins_service.h"
#include "game/economy/products/success_popup.h"
#include "game/economy/rewards/reward_records.h"
#include "game/economy/rewards/rewards.h"
#include "game/model/products/product_data.h"
#include "game/model/products/shop_config.h"
#include "services/ads/ad_service.h"
#include "ui/modals/modal_service.h"
#include "ui/system_popups/purchase_popups.h"
#include "ui/views/create_view.h"

static const Logger logger{"Products"};

void ShowSuccessPopup(const ProductData& product, int coinsChange) {
    auto setup = StorePurchaseSuccessPopupSetupData::FromProduct(product);
    setup.CoinsChange = coinsChange;
    CreateGamePopup("StorePurchaseSuccessPopup", std::move(setup));
}

static int CoinsWonWith(const ProductData& product) { return AmountOf(MainCurrency(), product.Rewards); }
void ShowSuccessPopup(const ProductData& product) { ShowSuccessPopup(product, CoinsWonWith(product)); }

static int CoinsPaidFor(const ProductData& product) {
    const bool costsCoins =
        product.BuyMethod == ProductBuyMethod::Currency && product.CurrencyData.Get() == &MainCurrency();
    // Zero for a product that is paid in another way or in another currency, so its popup shows
    // just the coins won.
    return costsCoins ? *product.CurrencyCost : 0;
}

StorePurchaseSuccessPopupSetupData StorePurchaseSuccessPopupSetupData::FromProduct(const ProductData& product) {
    return {product.ItemName, product.Icon.Key, product.ProductDisplayData.Get(), product.Rewards, product.Id};
}

const ProductData* TryGetProductData(std::string_view id) {
    const ProductListData* list = Config<ShopConfig>().ProductList.Get();
    if (!list) return nullptr;
    for (const AssetRef<ProductData>& product : list->Products) {
        // A disabled entry is passed over and the search goes on, so a later enabled one with the
        // same id is still found.
        if (product->Id == id && *product->IsEnabled) return product.Get();
    }
    return nullptr;
}

bool CanShowSuccessPopup(const ProductData& product) { return CanShowSuccessPopup(product.SuccessPopupMode); }

bool IsNoAdsOrRemoveAdsForXDays(const ProductData& product) {
    const ShopConfig& shop = Config<ShopConfig>();
    // Compares ids and not addresses, and skips empty references in the config.
    const auto isIt = [&](const AssetRef<ProductData>& other) { return other.Get() && other->Id == product.Id; };
    return isIt(shop.PermanentNoAdsProductData) || std::ranges::any_of(shop.RemoveAdsForXDaysProducts, isIt);
}

bool IsAlreadyAcquiredNonConsumable(const ProductData& product) {
    // This asks AreAdsDisabled, while IsProductGranted asks AreAdsDisabledPermanently, so the two
    // can answer differently for the same product.
    return IsNoAdsOrRemoveAdsForXDays(product) && AreAdsDisabled();
}

bool IsProductGranted(const ProductData& product) {
    if (const auto* custom = dynamic_cast<const CustomGrantProductData*>(&product)) return custom->IsProductGranted();
    if (IsNoAdsOrRemoveAdsForXDays(product)) return AreAdsDisabledPermanently();
    // A non-consumable product without its own rule is reported and then counts as not owned, like
    // a consumable one.
    if (product.ProductType == ProductType::NonConsumable) {
        logger.Error(
            "IsProductGranted: product {} id {} is Non consumable. Make sure to have IsProductGranted override "
            "based on userdata, do not call base",
            product.ItemName, product.Id);
    }
    return false;
}

void Grant(const ProductData& product) {
    // The custom grant ends the call, so neither the popup nor the PurchaseSuccessData below
    // follows from here.
    if (const auto* custom = dynamic_cast<const CustomGrantProductData*>(&product)) return custom->Grant();
    if (product.ProductType == ProductType::Consumable) {
        GrantRewards(product.Rewards, "store");
        // The purse shows the net change: a product that costs 30 coins and brings 100 shows 70,
        // and one that brings none shows -30.
        if (CanShowSuccessPopup(product)) ShowSuccessPopup(product, CoinsWonWith(product) - CoinsPaidFor(product));
    }
    Game().Create(PurchaseSuccessData{&product});
}

void ClaimReward(const ProductData& product, std::string_view location) {
    // No PurchaseSuccessData is created on this path, because nothing was bought.
    GrantRewards(product.Rewards, location);
    ShowSuccessPopup(product);
}

Task<> ClaimRewardAndAwaitStorePurchaseSuccessPopupCompletition(Scope& scope, const ProductData& product,
                                                                std::string_view location) {
    ClaimReward(product, location);
    return The<ModalService>().AwaitUntilPopupShowsAndHides<StorePurchaseSuccessPopupView>(scope);
}
