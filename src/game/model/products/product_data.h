// What the shop sells.
#pragma once

#include "app/config/iap_config.h"
#include "game/model/products/consumable_data.h"

struct CurrencyData;

enum class ProductBuyMethod { Fiat, RewardedVideo, Currency };
enum class ProductType { Consumable, NonConsumable, Subscription };

struct ProductData : IapItem {
    BaseRcValueReference<bool> IsEnabled = true;
    ProductBuyMethod BuyMethod = ProductBuyMethod::Fiat;
    BaseRcValueReference<int> CurrencyCost = 0;
    AssetRef<::CurrencyData> CurrencyData = {};  // what CurrencyCost is paid in
    ::ProductType ProductType = ::ProductType::Consumable;
    std::string ItemName = {};  // the key of a text
    AssetRef<Picture> Icon = {};
    std::vector<ProductReward> Rewards = {};  // granted in this order
};

struct ProductListData {
    std::vector<AssetRef<ProductData>> Products;
};

// The product that unlocks the world whose UnlockProduct refers to it.
struct MapProductData : ProductData {};

template <class F>
void Fields(F& f, ProductData& p) {
    Fields(f, static_cast<IapItem&>(p));
    f("IsEnabled", p.IsEnabled);
    f("BuyMethod", p.BuyMethod);
    f("CurrencyCost", p.CurrencyCost);
    f("CurrencyData", p.CurrencyData);
    f("ProductType", p.ProductType);
    f("ItemName", p.ItemName);
    f("Icon", p.Icon);
    f("Rewards", p.Rewards);
}
template <class F>
void Fields(F& f, ProductListData& l) {
    f("Products", l.Products);
}
template <class F>
void Fields(F& f, MapProductData& p) {
    Fields(f, static_cast<ProductData&>(p));
}
