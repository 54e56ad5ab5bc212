// What the authored packs of the special and the time-limited offers have in common.
#pragma once

#include <algorithm>
#include <utility>

#include "app/config/rc_value_reference.h"
#include "game/economy/offers/offer_views.h"
#include "game/model/products/product_data.h"

struct AudioClip;

struct OfferPackData {
    AssetRef<Picture> HeaderImage;
    std::string PackName = "Amazing Pack", PackDescription = "Get this pack to be happy!";  // keys of texts
    AssetRef<AudioClip> StartSound;
    float PercentageOff = 0.7f;  // only shown; the price is the product's
    AssetRef<ProductData> Product;

    bool IsExperimentsActive = false;
    IntRcValueReference ExperimentControlValue = 0;  // n selects the n-th variant, and 0 selects Product
    std::vector<AssetRef<DiscountedProductData>> Variants;

    const ProductData* GetProductData() const {
        const int variant = IsExperimentsActive ? *ExperimentControlValue : 0;
        return variant > 0 && std::cmp_less_equal(variant, Variants.size()) ? Variants[variant - 1].Get()
                                                                            : Product.Get();
    }

    // Also true for a variant that is not selected now: it may have been when the player ordered it.
    bool Sells(const IapItem& item) const {
        const auto isItem = [&](const auto& product) { return product.Get() == &item; };
        return isItem(Product) || std::ranges::any_of(Variants, isItem);
    }

    OfferPresentation Presentation() const {
        const ProductData* sold = GetProductData();
        const auto* discounted = dynamic_cast<const DiscountedProductData*>(sold);
        return {.Product = sold,
                .HeaderImage = HeaderImage.Key,
                .PackName = PackName,
                .Description = "@" + PackDescription,
                .PercentageOff = discounted ? discounted->PercentageOff : PercentageOff};
    }
};

template <class F>
void Fields(F& f, OfferPackData& p) {
    f("HeaderImage", p.HeaderImage);
    f("PackName", p.PackName);
    f("PackDescription", p.PackDescription);
    f("StartSound", p.StartSound);
    f("PercentageOff", p.PercentageOff);
    f("Product", p.Product);
    f("IsExperimentsActive", p.IsExperimentsActive);
    f("ExperimentControlValue", p.ExperimentControlValue);
    f("Variants", p.Variants);
}
