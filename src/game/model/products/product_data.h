// What the shop sells.
#pragma once

#include "app/config/iap_config.h"

enum class ProductBuyMethod { Fiat, RewardedVideo, Currency };

struct ProductData : IapItem {
    bool IsEnabled = true;
    ProductBuyMethod BuyMethod = ProductBuyMethod::Fiat;
    int CurrencyCost = 0;
};

// The product that unlocks the world whose UnlockProduct refers to it.
struct MapProductData : ProductData {};

template <class F>
void Fields(F& f, ProductData& p) {
    Fields(f, static_cast<IapItem&>(p));
    f("IsEnabled", p.IsEnabled);
    f("BuyMethod", p.BuyMethod);
    f("CurrencyCost", p.CurrencyCost);
}
template <class F>
void Fields(F& f, MapProductData& p) {
    Fields(f, static_cast<ProductData&>(p));
}
