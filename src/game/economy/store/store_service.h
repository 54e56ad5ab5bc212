// What the store lists, and when it suggests a bigger product.
#pragma once

#include <string_view>
#include <vector>

#include "ecs/reactive.h"
#include "ecs/row.h"

struct DebugPage;
struct ProductData;
struct StoreContentData;
struct StoreContentSectionData;

struct RequestShowUpsellPopup {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "RequestShowUpsellPopup"};
    const ::ProductData* ProductData = nullptr;
};
struct UpsellPopUp {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "UpsellPopUp"};
};

// One card of the store.
struct StoreListing {
    const StoreContentSectionData* Section = nullptr;  // null in the flat layout
    const ProductData* Product = nullptr;
    std::string_view Template;

    friend bool operator==(const StoreListing&, const StoreListing&) = default;
};

namespace StoreService {

using Products = std::vector<const ProductData*>;

Products GetAllProducts();                      // the enabled ones of the shop's list
const StoreContentData* GetStoreContentData();  // an unknown version gives the first layout; null if there is none

Products GetProductsWithSeasonalEventsPackagesAtTop(Products list);
Products GetAllProductsWithNoAdsFirstOnList(Products list);  // they come first in reverse order
Products AddNoAdsBundleAfterNoAdsProduct(Products list);

// The cards that the store shows now: by sections, or as a flat list while coins are off.
std::vector<StoreListing> CurrentListing();

bool ShouldShowUpsellPopupForProduct(const ProductData& product);
bool UpsellPopupReachedMaxShownPerDay();
int GetShownUpsellPopupToday();
void IncreaseShownUpsellPopupToday();
void ResetPopupReachedMaxShownPerDay();

}  // namespace StoreService

namespace ShopService {
bool IsShopBackgroundEnabled();
}  // namespace ShopService

class ShowUpsellPopupSystem : public Reactive {
public:
    ShowUpsellPopupSystem();
};

DebugPage ShopCheats();
