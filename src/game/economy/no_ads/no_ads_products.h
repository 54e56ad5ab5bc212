// The products that remove ads, and the reward line of a period without ads.
#pragma once

#include "game/model/products/product_data.h"

struct NoAdsProductData : CustomGrantProductData {
    void Grant() const override;
    bool IsProductGranted() const override;
};

// Removes ads for good and pays its rewards. The first of them stands for the removal.
struct ProductNoAdsBundleData : NoAdsProductData {
    void Grant() const override;
};

// An ordinary product, one of whose lines is a RemoveAdsForXDaysRewardData.
struct RemoveAdsForXDaysProductData : ProductData {};

struct RemoveAdsForXDaysData {
    std::string Id;
    AssetRef<Picture> IconRef;
    std::string ProductName, Description;
};

// Pays nothing itself: the period starts on ProductRewardReceived, and the amount is its number of days.
struct RemoveAdsForXDaysRewardData : RewardData {
    RemoveAdsForXDaysData Data;

    std::string GetName() const override { return Data.ProductName; }
    std::string GetIcon() const override { return Data.IconRef.Key; }
    void Grant(int, std::string_view) const override {}
    bool CanGrant() const override { return !Data.Id.empty(); }
    bool IsInDays() const override { return true; }
};

// Lists the plain permanent product.
struct NoAdsDisplayConditionData : ProductDisplayConditionData {
    bool IsDisplayed() const override;
};

template <class F>
void Fields(F& f, NoAdsProductData& p) {
    Fields(f, static_cast<ProductData&>(p));
}
template <class F>
void Fields(F& f, ProductNoAdsBundleData& p) {
    Fields(f, static_cast<ProductData&>(p));
}
template <class F>
void Fields(F& f, RemoveAdsForXDaysProductData& p) {
    Fields(f, static_cast<ProductData&>(p));
}
template <class F>
void Fields(F& f, RemoveAdsForXDaysData& d) {
    f("Id", d.Id);
    f("IconRef", d.IconRef);
    f("ProductName", d.ProductName);
    f("Description", d.Description);
}
template <class F>
void Fields(F& f, RemoveAdsForXDaysRewardData& r) {
    f("Data", r.Data);
}
template <class F>
void Fields(F&, NoAdsDisplayConditionData&) {}
