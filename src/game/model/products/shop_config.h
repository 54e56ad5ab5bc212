// The shop's prices, switches and product lists, in content/config/Shop.json.
#pragma once

#include <vector>

#include "base/records/asset_ref.h"
#include "game/model/products/consumable_data.h"

// ShopConfig only holds references to these two types, so declaring them is enough here. Code that
// reads the members of a referenced record has to include its full definition.
struct ProductListData;
struct StoreContentData;

// One cell of the booster shop.
struct BoosterShopProduct {
    // Matters only while Product is empty, so a cell that names a product can leave this at its
    // default.
    BoosterProductType ProductType = BoosterProductType::Custom;
    AssetRef<ProductData> Product;                            // used in place of ProductType if it is set
    // A cell that says nothing about it gets Small, so an owned no-ads product still has a
    // replacement.
    BoosterProductType Fallback = BoosterProductType::Small;  // replaces a no-ads product that the player owns
};

// One complete layout of the booster shop: its cells, its offer slot and its switches. Layouts
// share nothing, so a change meant for all of them has to be made in each.
struct BoosterShopContentVariant {
    bool ShowRvPopup = false;           // closing the shop without a purchase offers the booster for a video
    bool OverrideOfferProduct = false;  // the offer slot shows the first of OfferProductVariants
    bool ShowBestValueLogo = false;
    // The order counts: with OverrideOfferProduct set, the entry at the front is the one the offer
    // slot shows.
    std::vector<AssetRef<ProductData>> OfferProductVariants;
    std::vector<BoosterShopProduct> Products;
};

struct BoosterShopContentData {
    // A version selects its layout by position. Add a new layout at the end, since inserting or
    // removing one earlier would change what the later version numbers mean.
    std::vector<BoosterShopContentVariant> Variants;  // by BoosterShopVersion
};

// Pairs a discounted product with an install age in whole days. ShopConfig keeps a list of these,
// so different ages can have different products.
struct NoAdsBundleDiscount {
    int RequiredDaysSinceInstall = 0;
    AssetRef<ProductData> DiscountedProduct;
};

// Every setting appears twice, as a member here and as a line in the Fields function for this type
// at the end of the file. A member without such a line keeps its default, because Fields is what
// hands the members to a visitor by key.
struct ShopConfig {
    // What an empty booster offers, unless ShouldShowShopPageWhenOutOfBooster is set.
    AssetRef<View> BoosterCurrencyOfferPopupViewRef = {};  // if the player has enough coins
    // The player's coins decide between this popup and the one before it, so both need a view for
    // an empty booster to have an offer in either case.
    AssetRef<View> OutOfCurrencyOfferPopupRef = {};        // if the player has too few
    AssetRef<View> BoosterShopPopupRef = {};

    AssetRef<ProductListData> ProductList = {};
    // Position carries the meaning here too, so existing entries must keep their places.
    std::vector<AssetRef<StoreContentData>> StoreContentDataVersions = {};  // by StoreContentVersion
    AssetRef<BoosterShopContentData> BoosterShopContent = {};
    AssetRef<ProductData> PermanentNoAdsProductData = {};
    std::vector<AssetRef<ProductData>> RemoveAdsForXDaysProducts = {};
    // This is one reference to a list record, unlike RemoveAdsForXDaysProducts, which holds its
    // product references directly in the configuration.
    AssetRef<ProductListData> NoAdsBundleProducts = {};
    std::vector<NoAdsBundleDiscount> DiscountedNoAdsBundles = {};

    int RemoveAdsForXDaysVersion = 0;
    bool IsNoAdsForcedToBeOnTopOfStoreList = false;
    bool ShopBackgroundEnabled = false;
    int InitialCoinsAmount = 0;
    int LatePaymentCoins = 0;  // for a payment that arrives when its product is owned already, or its event has ended
    int ExistingUserInitialCoinAmount = 0;
    // The number is marked Remote in Fields but the list it selects from is not. An entry must
    // therefore exist in StoreContentDataVersions before a new number is set.
    int StoreContentVersion = 0;
    bool AreSeasonalEventsPackageOnTopOfStoreList = false;
    bool CloseCurrencyBoosterPopupAfterRv = false;
    bool UpsellPopupFeatureEnabled = false;
    int MaxUpsellPopupShownPerDay = 0;
    bool UseImprovedGetFreeBoosterPopup = false;
    bool RvOnBoosterButtonEnabled = false;
    bool RVOnBoosterNoAdsOnly = false;
    bool RVInShopEnabled = false;
    bool RVInShopNoAdsOnly = false;
    // This delay and the next are in seconds, whereas FreeCoinsRvResetInHours is in hours.
    int IdleSecondsUntilShowRvOnBoosterButton = 0;
    int SecondsUntilHideRvOnBoosterButton = 0;
    int NoAdsBundleExperimentVersion = 0;
    bool NoAdsBundleXmasReskinActive = false;
    bool NoAdsBundleDiscountEnabled = false;
    bool IsAlmostTherePopupExperimentActive = false;
    bool IsBoosterRvOfferActiveAfterAlmostTherePopup = false;
    bool IsDailyFreeCoinGiftRewardEnabled = false;
    int DailyFreeCoinGiftRewardAmount = 0;  // products name it by its key
    int LimitEnabledAfterTotalItemCollected = 0;
    int MaxAmountOfAvailableFreeCoinsRvWatch = 0;
    int FreeCoinsRvResetInHours = 0;
    // When this is set, the player's coins no longer decide what an empty booster leads to, as the
    // popups at the top of this struct are passed over.
    bool ShouldShowShopPageWhenOutOfBooster = false;

    // Read and shown, but without an effect.
    bool StoreFreeCoinsEnabled = false, RvOnBoosterButtonEnabledOnAdventureMode = false,
         CanPurchaseCompassWithCurrency = false, IsCoinPacksEnabled = false, IsEasterPacksEnabled = false,
         IsMediumDartsPackEnabled = false;
    // These members are still listed in Fields, where each carries WithoutEffect. Once one of them
    // is put to use, move it out of this group and drop that mark.
    int CurrencyCostMagnifyingGlass = 0, CurrencyCostCompass = 0, CurrencyCostHourglass = 0,
        IdleSecondsUntilShowRvOnBoosterButtonAdventureMode = 0, SecondsUntilHideRvOnBoosterButtonAdventureMode = 0,
        DisableCompassCurrencyPurchaseAfterCollectedItemCount = 0, StarterPackExperiment = 0;
};

// F is any visitor that can be called with a key and a member. The members are passed as non-const
// references, so the visitor can fill them in as well as read them.
template <class F>
void Fields(F& f, BoosterShopProduct& p) {
    f("ProductType", p.ProductType);
    f("Product", p.Product);
    f("Fallback", p.Fallback);
}
// The keys repeat the member names as strings, which the compiler does not compare. Renaming a
// member leaves its key, and so the content that uses it, unchanged.
template <class F>
void Fields(F& f, BoosterShopContentVariant& v) {
    f("ShowRvPopup", v.ShowRvPopup);
    f("OverrideOfferProduct", v.OverrideOfferProduct);
    f("ShowBestValueLogo", v.ShowBestValueLogo);
    f("OfferProductVariants", v.OfferProductVariants);
    f("Products", v.Products);
}
// The elements of Variants have their own Fields overload above, and so have the cells inside each
// variant, which lets a visitor work down from this record to a single cell.
template <class F>
void Fields(F& f, BoosterShopContentData& d) {
    f("Variants", d.Variants);
}
template <class F>
void Fields(F& f, NoAdsBundleDiscount& d) {
    f("RequiredDaysSinceInstall", d.RequiredDaysSinceInstall);
    f("DiscountedProduct", d.DiscountedProduct);
}
// Each call of f returns an object on which marks are chained, and a mark applies to that one
// setting. The asset references, IsNoAdsForcedToBeOnTopOfStoreList and LatePaymentCoins are the
// settings without Remote.
template <class F>
void Fields(F& f, ShopConfig& c) {
    f("BoosterCurrencyOfferPopupViewRef", c.BoosterCurrencyOfferPopupViewRef);
    f("OutOfCurrencyOfferPopupRef", c.OutOfCurrencyOfferPopupRef);
    f("BoosterShopPopupRef", c.BoosterShopPopupRef);
    f("ProductList", c.ProductList);
    f("StoreContentDataVersions", c.StoreContentDataVersions);
    f("BoosterShopContent", c.BoosterShopContent);
    f("PermanentNoAdsProductData", c.PermanentNoAdsProductData);
    f("RemoveAdsForXDaysProducts", c.RemoveAdsForXDaysProducts);
    f("NoAdsBundleProducts", c.NoAdsBundleProducts);
    f("DiscountedNoAdsBundles", c.DiscountedNoAdsBundles);
    f("RemoveAdsForXDaysVersion", c.RemoveAdsForXDaysVersion).Remote();
    f("IsNoAdsForcedToBeOnTopOfStoreList", c.IsNoAdsForcedToBeOnTopOfStoreList);
    f("ShopBackgroundEnabled", c.ShopBackgroundEnabled).Remote();
    // NotNegative is set on the three Remote coin amounts: this one, ExistingUserInitialCoinAmount
    // and DailyFreeCoinGiftRewardAmount.
    f("InitialCoinsAmount", c.InitialCoinsAmount).Remote().NotNegative();
    f("LatePaymentCoins", c.LatePaymentCoins);
    f("ExistingUserInitialCoinAmount", c.ExistingUserInitialCoinAmount).Remote().NotNegative();
    // WithoutEffect goes with the last group of members in ShopConfig, and the two places have to
    // agree.
    f("StoreFreeCoinsEnabled", c.StoreFreeCoinsEnabled).Remote().WithoutEffect();
    f("StoreContentVersion", c.StoreContentVersion).Remote();
    f("CurrencyCostMagnifyingGlass", c.CurrencyCostMagnifyingGlass).Remote().WithoutEffect();
    f("CurrencyCostCompass", c.CurrencyCostCompass).Remote().WithoutEffect();
    f("CurrencyCostHourglass", c.CurrencyCostHourglass).Remote().WithoutEffect();
    f("AreSeasonalEventsPackageOnTopOfStoreList", c.AreSeasonalEventsPackageOnTopOfStoreList).Remote();
    f("CloseCurrencyBoosterPopupAfterRv", c.CloseCurrencyBoosterPopupAfterRv).Remote();
    f("UpsellPopupFeatureEnabled", c.UpsellPopupFeatureEnabled).Remote();
    f("MaxUpsellPopupShownPerDay", c.MaxUpsellPopupShownPerDay).Remote();
    f("UseImprovedGetFreeBoosterPopup", c.UseImprovedGetFreeBoosterPopup).Remote();
    f("RvOnBoosterButtonEnabled", c.RvOnBoosterButtonEnabled).Remote();
    f("RVOnBoosterNoAdsOnly", c.RVOnBoosterNoAdsOnly).Remote();
    f("RVInShopEnabled", c.RVInShopEnabled).Remote();
    f("RVInShopNoAdsOnly", c.RVInShopNoAdsOnly).Remote();
    f("IdleSecondsUntilShowRvOnBoosterButton", c.IdleSecondsUntilShowRvOnBoosterButton).Remote();
    f("SecondsUntilHideRvOnBoosterButton", c.SecondsUntilHideRvOnBoosterButton).Remote();
    f("RvOnBoosterButtonEnabledOnAdventureMode", c.RvOnBoosterButtonEnabledOnAdventureMode).Remote().WithoutEffect();
    f("IdleSecondsUntilShowRvOnBoosterButtonAdventureMode", c.IdleSecondsUntilShowRvOnBoosterButtonAdventureMode)
        .Remote()
        .WithoutEffect();
    f("SecondsUntilHideRvOnBoosterButtonAdventureMode", c.SecondsUntilHideRvOnBoosterButtonAdventureMode)
        .Remote()
        .WithoutEffect();
    f("CanPurchaseCompassWithCurrency", c.CanPurchaseCompassWithCurrency).Remote().WithoutEffect();
    f("DisableCompassCurrencyPurchaseAfterCollectedItemCount", c.DisableCompassCurrencyPurchaseAfterCollectedItemCount)
        .Remote()
        .WithoutEffect();
    f("StarterPackExperiment", c.StarterPackExperiment).Remote().WithoutEffect();
    f("NoAdsBundleExperimentVersion", c.NoAdsBundleExperimentVersion).Remote();
    f("NoAdsBundleXmasReskinActive", c.NoAdsBundleXmasReskinActive).Remote();
    f("NoAdsBundleDiscountEnabled", c.NoAdsBundleDiscountEnabled).Remote();
    f("IsAlmostTherePopupExperimentActive", c.IsAlmostTherePopupExperimentActive).Remote();
    f("IsBoosterRvOfferActiveAfterAlmostTherePopup", c.IsBoosterRvOfferActiveAfterAlmostTherePopup).Remote();
    f("IsDailyFreeCoinGiftRewardEnabled", c.IsDailyFreeCoinGiftRewardEnabled).Remote();
    // Products refer to this amount by the key string, so changing the string means changing those
    // products too.
    f("DailyFreeCoinGiftRewardAmount", c.DailyFreeCoinGiftRewardAmount).Remote().NotNegative();
    f("LimitEnabledAfterTotalItemCollected", c.LimitEnabledAfterTotalItemCollected).Remote();
    f("MaxAmountOfAvailableFreeCoinsRvWatch", c.MaxAmountOfAvailableFreeCoinsRvWatch).Remote();
    f("FreeCoinsRvResetInHours", c.FreeCoinsRvResetInHours).Remote();
    f("ShouldShowShopPageWhenOutOfBooster", c.ShouldShowShopPageWhenOutOfBooster).Remote();
    f("IsCoinPacksEnabled", c.IsCoinPacksEnabled).Remote().WithoutEffect();
    f("IsEasterPacksEnabled", c.IsEasterPacksEnabled).Remote().WithoutEffect();
    f("IsMediumDartsPackEnabled", c.IsMediumDartsPackEnabled).Remote().WithoutEffect();
}
