// The authored layouts of the store, and the conditions under which it lists a product. They are in content/store.
#pragma once

#include <string>
#include <vector>

#include "base/math/curve.h"
#include "ecs/row.h"
#include "game/model/products/product_data.h"

struct TimeLimitedEventVariantsData;
struct TimeLimitedOfferData;

// Sections that the code looks for by their Uuid.
constexpr int NoAdsProductUuid = 3, CoinsSectionUuid = 4;

// The seasons whose packs are on sale. The events feature keeps it up to date; without it there is no season.
struct SeasonsOnSale {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "SeasonsOnSale", .Unique = true};
    std::vector<const TimeLimitedEventData*> Events;  // in their active time span, or with their bundles forced on
    std::vector<const TimeLimitedEventVariantsData*> Variants;  // the lists that contain one of those events
    std::string ActiveSeasonalEventId;
};

struct StoreContentProductData {
    AssetRef<::ProductData> ProductData;
    AssetRef<View> CustomProductTemplate;  // replaces the section's DefaultProductTemplate
};

struct StoreContentSectionData {
    virtual ~StoreContentSectionData() = default;
    virtual bool IsShown() const;  // it is enabled, and is not the no-ads section of a player without ads

    BoolRcValueReference IsEnabled = true;
    int Uuid = 0;
    std::string SectionName;  // the key of a text; without one the section has no title
    AssetRef<Picture> SectionIcon;
    AssetRef<View> CustomSectionTemplate, DefaultProductTemplate;
    std::vector<StoreContentProductData> Products;

    // An empty gradient leaves the colours to the theme and to the product's display data.
    Gradient SectionColor, ProductsBgColor, ProductsFooterColor;
    std::string ProductsNameColor = "white";  // a colour of the theme, or #RRGGBB
    float ProductFooterGradientAngle = 180;
};

// These two ignore IsEnabled.
struct StoreContentSectionDataStarterPack : StoreContentSectionData {
    bool IsShown() const override;
};
struct StoreContentSectionDataSummerPack : StoreContentSectionData {
    bool IsShown() const override;
};

struct StoreContentData {
    int StoreContentPaddingTop = 50;
    AssetRef<View> SectionTemplate;
    std::vector<AssetRef<StoreContentSectionData>> Sections;
    bool HasCustomSpacing = false;
    float CustomSpacing = 0;
};

enum class CollectionLimitType { AvailableAfter, AvailableBefore };

struct CollectionLimitedDisplayConditionData : ProductDisplayConditionData {
    ::CollectionLimitType CollectionLimitType = ::CollectionLimitType::AvailableAfter;
    IntRcValueReference CollectionLimit = 0;  // finds in all maps; a negative limit always lists the product
    bool IsDisplayed() const override;
};

struct NoAdsBundleDisplayConditionData : ProductDisplayConditionData {
    AssetRef<ProductData> NoAdsBundleProductData;
    bool IsDisplayed() const override;
};

struct RemoveAdsForXDaysDisplayConditionData : ProductDisplayConditionData {
    AssetRef<::ProductData> ProductData;
    bool IsDisplayed() const override;
};

struct TimeLimitedEventDisplayConditionData : ProductDisplayConditionData {
    AssetRef<TimeLimitedEventData> EventData;
    bool IsDisplayed() const override;
    bool IsSeasonalEvent() const override { return true; }
};

struct TimeLimitedEventVariantsDataDisplayConditionData : ProductDisplayConditionData {
    AssetRef<TimeLimitedEventVariantsData> VariantsData;
    bool IsDisplayed() const override;
    bool IsSeasonalEvent() const override { return true; }
};

struct TimeLimitedOfferDisplayCondition : ProductDisplayConditionData {
    AssetRef<TimeLimitedOfferData> Data;
    bool IsDisplayed() const override;
};

template <class F>
void Fields(F& f, StoreContentProductData& p) {
    f("ProductData", p.ProductData);
    f("CustomProductTemplate", p.CustomProductTemplate);
}
template <class F>
void Fields(F& f, StoreContentSectionData& s) {
    f("IsEnabled", s.IsEnabled);
    f("Uuid", s.Uuid);
    f("SectionName", s.SectionName);
    f("SectionIcon", s.SectionIcon);
    f("SectionColor", s.SectionColor);
    f("CustomSectionTemplate", s.CustomSectionTemplate);
    f("ProductsBgColor", s.ProductsBgColor);
    f("ProductsFooterColor", s.ProductsFooterColor);
    f("ProductsNameColor", s.ProductsNameColor);
    f("ProductFooterGradientAngle", s.ProductFooterGradientAngle);
    f("DefaultProductTemplate", s.DefaultProductTemplate);
    f("Products", s.Products);
}
template <class F>
void Fields(F& f, StoreContentData& c) {
    f("StoreContentPaddingTop", c.StoreContentPaddingTop);
    f("SectionTemplate", c.SectionTemplate);
    f("Sections", c.Sections);
    f("HasCustomSpacing", c.HasCustomSpacing);
    f("CustomSpacing", c.CustomSpacing);
}
template <class F>
void Fields(F& f, CollectionLimitedDisplayConditionData& c) {
    f("CollectionLimitType", c.CollectionLimitType);
    f("CollectionLimit", c.CollectionLimit);
}
template <class F>
void Fields(F& f, NoAdsBundleDisplayConditionData& c) {
    f("NoAdsBundleProductData", c.NoAdsBundleProductData);
}
template <class F>
void Fields(F& f, RemoveAdsForXDaysDisplayConditionData& c) {
    f("ProductData", c.ProductData);
}
template <class F>
void Fields(F& f, TimeLimitedEventDisplayConditionData& c) {
    f("EventData", c.EventData);
}
template <class F>
void Fields(F& f, TimeLimitedEventVariantsDataDisplayConditionData& c) {
    f("VariantsData", c.VariantsData);
}
template <class F>
void Fields(F& f, TimeLimitedOfferDisplayCondition& c) {
    f("Data", c.Data);
}
