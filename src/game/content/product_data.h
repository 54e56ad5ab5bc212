// What can be bought with money.
#pragma once

#include "app/config/iap_config.h"

struct ProductData : IapItem {};

// Opens the world that names it.
struct MapProductData : ProductData {};

template <class F>
void Fields(F& f, ProductData& p) {
    Fields(f, static_cast<IapItem&>(p));
}
template <class F>
void Fields(F& f, MapProductData& p) {
    Fields(f, static_cast<ProductData&>(p));
}
