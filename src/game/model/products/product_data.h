// What the shop sells or gives away. The operations that pay are in game/economy/products/products.h.
#pragma once

#include "app/config/iap_config.h"
#include "game/model/products/consumable_data.h"

struct CurrencyData;

enum class ProductBuyMethod { Fiat, RewardedVideo, Currency };
enum class ProductContentType { None, NoAds, Quantity, Pack, Bundle, StarterPack, RemoveAdsForXDays, NoAdsBundle };

// The look of a product's card and of its success popup.
struct ProductDisplayData {
    ProductContentType Type = ProductContentType::None;
    Color TypeLabelColor, BannerTopColor, BannerBottomColor;
    bool HasCustomBackgroundColor = false;
    Color BackgroundColorTop, BackgroundColorBottom;
    bool HasCustomBackground = false;
    AssetRef<Picture> BigBackgroundRef, SmallBackgroundRef;
    bool UseProductImageInsteadOfRewardsOnShopItemView = false;
    bool OverrideRewardIcon = false;
    AssetRef<Picture> RewardIconOverrideRef;
};

// Decides whether the store lists a product. Each feature registers its conditions as kinds of this class.
class ProductDisplayConditionData {
public:
    virtual ~ProductDisplayConditionData() = default;
    virtual bool IsDisplayed() const = 0;
    virtual bool IsSeasonalEvent() const { return false; }
};

struct ProductData : IapItem {
    virtual ~ProductData() = default;

    std::string Description, AdditionalInfo;  // keys of texts; they may be empty
    BaseRcValueReference<bool> IsEnabled = true;
    AssetRef<Picture> Icon;
    AssetRef<::ProductDisplayData> ProductDisplayData;
    AssetRef<ProductDisplayConditionData> DisplayConditionData;  // without one it is always listed

    ProductBuyMethod BuyMethod = ProductBuyMethod::Fiat;
    AssetRef<::CurrencyData> CurrencyData;  // what CurrencyCost is paid in
    BaseRcValueReference<int> CurrencyCost = 0;
    std::vector<ProductReward> Rewards;  // granted in this order

    bool MostPopular = false, OneTimeOnly = false, EnableNewIcon = false;  // tags on its card
    AssetRef<ProductData> DiscountOriginalProduct;                         // the same product at its full price
    bool SupportUpsellPopup = false;
    AssetRef<ProductData> UpsellProductData;
    float ShopIconSizeMultiplier = 1;

    bool MatchesAnyId(std::string_view id) const { return Id == id; }
    bool HasDiscount() const { return DiscountOriginalProduct.Get() != nullptr; }
    bool HasUpsellProductData() const { return TryGetUpsellProductData() != nullptr; }
    const ProductData* TryGetUpsellProductData() const {
        return SupportUpsellPopup ? UpsellProductData.Get() : nullptr;
    }
    bool IsProductSeasonalEvent() const {
        return DisplayConditionData.Get() && DisplayConditionData->IsSeasonalEvent();
    }
    ProductContentType ContentType() const {
        return ProductDisplayData.Get() ? ProductDisplayData->Type : ProductContentType::None;
    }
};

struct DiscountedProductData : ProductData {
    float PercentageOff = 0.7f;
};

// The base of products that replace the ordinary grant, such as a world or the removal of ads. Register a derived class
// with AddAssetKind<Derived, ProductData>.
struct CustomGrantProductData : ProductData {
    virtual void Grant() const = 0;
    virtual bool IsProductGranted() const = 0;  // from the saved data
};

struct ProductListData {
    std::vector<AssetRef<ProductData>> Products;
};

template <class F>
void Fields(F& f, ProductDisplayData& d) {
    f("Type", d.Type);
    f("TypeLabelColor", d.TypeLabelColor);
    f("BannerTopColor", d.BannerTopColor);
    f("BannerBottomColor", d.BannerBottomColor);
    f("HasCustomBackgroundColor", d.HasCustomBackgroundColor);
    f("BackgroundColorTop", d.BackgroundColorTop);
    f("BackgroundColorBottom", d.BackgroundColorBottom);
    f("HasCustomBackground", d.HasCustomBackground);
    f("BigBackgroundRef", d.BigBackgroundRef);
    f("SmallBackgroundRef", d.SmallBackgroundRef);
    f("UseProductImageInsteadOfRewardsOnShopItemView", d.UseProductImageInsteadOfRewardsOnShopItemView);
    f("OverrideRewardIcon", d.OverrideRewardIcon);
    f("RewardIconOverrideRef", d.RewardIconOverrideRef);
}
template <class F>
void Fields(F& f, ProductData& p) {
    Fields(f, static_cast<IapItem&>(p));
    f("IsEnabled", p.IsEnabled);
    f("Icon", p.Icon);
    f("ProductDisplayData", p.ProductDisplayData);
    f("DisplayConditionData", p.DisplayConditionData);
    f("Description", p.Description);
    f("BuyMethod", p.BuyMethod);
    f("CurrencyData", p.CurrencyData);
    f("CurrencyCost", p.CurrencyCost);
    f("Rewards", p.Rewards);
    f("MostPopular", p.MostPopular);
    f("OneTimeOnly", p.OneTimeOnly);
    f("DiscountOriginalProduct", p.DiscountOriginalProduct);
    f("SupportUpsellPopup", p.SupportUpsellPopup);
    f("UpsellProductData", p.UpsellProductData);
    f("EnableNewIcon", p.EnableNewIcon);
    f("AdditionalInfo", p.AdditionalInfo);
    f("ShopIconSizeMultiplier", p.ShopIconSizeMultiplier);
}
template <class F>
void Fields(F& f, DiscountedProductData& p) {
    Fields(f, static_cast<ProductData&>(p));
    f("PercentageOff", p.PercentageOff);
}
template <class F>
void Fields(F& f, ProductListData& l) {
    f("Products", l.Products);
}
