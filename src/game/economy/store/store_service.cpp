/*
 * Decides which product cards the store shows, in which order, and when a bigger product may be
 * suggested. CurrentListing takes either the sections of the configured layout or one flat list;
 * both pass each product through IsListed, and the flat one is also reordered by the list
 * functions below. Listings hold plain pointers into the configuration data and own nothing.
 * Upsells are counted per device day: callers ask ShouldShowUpsellPopupForProduct, then add a
 * RequestShowUpsellPopup, which ShowUpsellPopupSystem answers by counting and opening the popup.
 */
#include "game/economy/store/store_service.h"

#include <algorithm>

#include "app/config/config.h"
#include "app/data/persistent.h"
#include "app/debug/debug_page.h"
#include "base/core/log.h"
#include "game/economy/booster_offers/booster_offer.h"
#include "game/economy/coins/coins_service.h"
#include "game/economy/no_ads/no_ads_products.h"
#include "game/economy/no_ads/no_ads_service.h"
#include "game/economy/offers/starter_pack.h"
#include "game/economy/products/free_coins_limit.h"
#include "game/economy/products/products.h"
#include "game/economy/store/store_content.h"
#include "game/map/device_time/device_time.h"
#include "game/model/products/boosters.h"
#include "game/model/products/shop_config.h"
#include "ui/views/create_view.h"

namespace {

const Logger logger{"Store"};

// The placeholder takes the day, so each day has its own stored counter and no reset is needed at
// midnight.
const Persistent<int> UpsellPopupShownAmountOnDay{"Game.Trovara.Shop.UpsellPopupShownAmount.{0}"};

// The key has the same form in every language: "01/31/2027 00:00:00".
Persistent<int> UpsellsToday() {
    const std::chrono::year_month_day day{std::chrono::floor<std::chrono::days>(DeviceDay())};
    // Month and day are padded to two digits: 2 January 2031 gives "01/02/2031 00:00:00". Changing
    // this form would lose the count already stored for the day.
    return UpsellPopupShownAmountOnDay[fmt::format("{:02}/{:02}/{:04} 00:00:00", static_cast<unsigned>(day.month()),
                                                   static_cast<unsigned>(day.day()), static_cast<int>(day.year()))];
}

bool RemovesAds(const ProductData* product) { return IsNoAdsOrRemoveAdsForXDays(*product); }

bool IsListed(const ProductData& product) {
    // Products of a section do not come through GetAllProducts, so the enabled flag has to be
    // checked here too.
    if (!*product.IsEnabled) return false;
    // A product without a display condition is shown at any time.
    if (product.DisplayConditionData && !product.DisplayConditionData->IsDisplayed()) return false;
    return !IsProductGranted(product);
}

std::vector<StoreListing> ListSections() {
    const StoreContentData* content = StoreService::GetStoreContentData();
    if (!content) {
        logger.Error("Store content data is null");
        return {};
    }
    std::vector<StoreListing> listing;
    for (const AssetRef<StoreContentSectionData>& section : content->Sections) {
        if (!section->IsShown()) continue;
        for (const auto& [product, customTemplate] : section->Products) {
            // Empty product slots are skipped silently, and a section whose products all drop out
            // leaves no entry, so it gets no header either.
            if (!product || !IsListed(*product)) continue;
            const AssetRef<View>& card = customTemplate ? customTemplate : section->DefaultProductTemplate;
            // The listing keeps only a view of the template's key, so the text must outlive it.
            listing.push_back({section.Get(), product.Get(), card.Key});
        }
    }
    return listing;
}

std::vector<StoreListing> ListFlat() {
    using namespace StoreService;
    const ShopConfig& shop = Config<ShopConfig>();
    Products products = GetAllProducts();
    // The order of these two steps matters: no-ads products are moved last, so with both settings
    // on they stand before the seasonal ones.
    if (shop.AreSeasonalEventsPackageOnTopOfStoreList) products = GetProductsWithSeasonalEventsPackagesAtTop(products);
    if (shop.IsNoAdsForcedToBeOnTopOfStoreList) products = GetAllProductsWithNoAdsFirstOnList(products);

    std::vector<StoreListing> listing;
    for (const ProductData* product : AddNoAdsBundleAfterNoAdsProduct(products)) {
        // The flat card sells only for money.
        if (product->BuyMethod != ProductBuyMethod::Fiat || !IsListed(*product)) continue;
        // Missing display data is only reported; the product can still be listed.
        if (!product->ProductDisplayData) logger.Error("ProductDisplayData is null for product: {}", product->Id);
        const ProductContentType type = product->ContentType();
        if (type == ProductContentType::None) continue;
        if (type == ProductContentType::StarterPack && !StarterPackTimeLeft()) continue;
        // Section stays null, and StoreView::Build tells a flat card by that.
        listing.push_back({.Product = product, .Template = "StoreItemView"});
    }
    return listing;
}

void OpenUpsellPopup(const ProductData* product) {
    // The UpsellPopUp mark is what ShouldShowUpsellPopupForProduct looks for, so no second upsell
    // is suggested while one exists.
    CreateGamePopup("UpsellShopPopup", ProductDataRecord{product}, UpsellPopUp{});
}

}  // namespace

namespace StoreService {

Products GetAllProducts() {
    Products products;
    const ProductListData* list = Config<ShopConfig>().ProductList.Get();
    if (!list) return products;
    for (const AssetRef<ProductData>& product : list->Products) {
        if (!product) logger.Error("Product is null");
        if (product && *product->IsEnabled) products.push_back(product.Get());
    }
    return products;
}

const StoreContentData* GetStoreContentData() {
    const ShopConfig& shop = Config<ShopConfig>();
    const auto& versions = shop.StoreContentDataVersions;
    if (versions.empty()) return nullptr;
    // With three layouts, versions 0 to 2 are used as they are, while 3 or -4 selects layout 0.
    // std::ssize keeps the comparison signed.
    const bool isKnown = shop.StoreContentVersion >= 0 && shop.StoreContentVersion < std::ssize(versions);
    return versions[isKnown ? shop.StoreContentVersion : 0].Get();
}

Products GetProductsWithSeasonalEventsPackagesAtTop(Products list) {
    // A stable partition keeps the configured order within both groups.
    std::ranges::stable_partition(list, &ProductData::IsProductSeasonalEvent);
    return list;
}

Products GetAllProductsWithNoAdsFirstOnList(Products list) {
    // The partition returns the end of the no-ads block, and only that block is reversed. {coins,
    // no_ads, chest, no_ads_7_days} first becomes {no_ads, no_ads_7_days, coins, chest}, then the
    // first two swap.
    std::reverse(list.begin(), std::stable_partition(list.begin(), list.end(), RemovesAds));
    return list;
}

Products AddNoAdsBundleAfterNoAdsProduct(Products list) {
    if (!NoAdsBundleService::IsNoAdsBundleExperimentsActive()) return list;
    // All bundles are gathered at the end first, so that the search below does not meet them.
    const auto bundles = std::stable_partition(list.begin(), list.end(), [](const ProductData* product) {
        return !dynamic_cast<const ProductNoAdsBundleData*>(product);
    });
    // The search runs backwards from the first bundle. base() points just past the product found,
    // or to the start of the list if there is none.
    const auto afterLastNoAds = std::find_if(std::make_reverse_iterator(bundles), list.rend(), RemovesAds).base();
    // For {no_ads, coins, bundle} this turns the range after no_ads, giving {no_ads, bundle,
    // coins}.
    std::rotate(afterLastNoAds, bundles, list.end());
    return list;
}

std::vector<StoreListing> CurrentListing() { return IsCurrencyEnabled() ? ListSections() : ListFlat(); }

bool ShouldShowUpsellPopupForProduct(const ProductData& product) {
    return Config<ShopConfig>().UpsellPopupFeatureEnabled && product.HasUpsellProductData() &&
           !UpsellPopupReachedMaxShownPerDay() && Game().Group(All<UpsellPopUp>()).IsEmpty();
}

bool UpsellPopupReachedMaxShownPerDay() {
    // A maximum of 1 allows one upsell a day; 0 allows none.
    return GetShownUpsellPopupToday() >= Config<ShopConfig>().MaxUpsellPopupShownPerDay;
}

int GetShownUpsellPopupToday() { return UpsellsToday().Get(); }
void IncreaseShownUpsellPopupToday() { UpsellsToday().Set(GetShownUpsellPopupToday() + 1); }
void ResetPopupReachedMaxShownPerDay() { UpsellsToday().Delete(); }

}  // namespace StoreService

bool ShopService::IsShopBackgroundEnabled() { return Config<ShopConfig>().ShopBackgroundEnabled; }

ShowUpsellPopupSystem::ShowUpsellPopupSystem()
    : Reactive(Added<RequestShowUpsellPopup>(), [](GameEntity request) {
          // Only requests are counted, and the limit is not checked again here, so it has to be
          // asked about before the request is added.
          StoreService::IncreaseShownUpsellPopupToday();
          OpenUpsellPopup(request.Get<RequestShowUpsellPopup>().ProductData);
          request.Set<Destroyed>(true);
      }) {}

DebugPage ShopCheats() {
    // This opens the popup directly, without using up one of the day's upsells.
    const auto showUpsell = [] { OpenUpsellPopup(Config<ShopConfig>().PermanentNoAdsProductData.Get()); };
    const auto offerMagnifier = [] {
        if (const BoosterData* booster = FindBooster(ConsumableType::MagnifyingGlass)) OfferBooster(*booster);
    };
    return {"Shop",
            {{"ResetUpsellPopupMaxPerDay", StoreService::ResetPopupReachedMaxShownPerDay},
             {.Name = "ShowUpsellPopup", .Run = showUpsell, .ClosesPanel = true},
             {"ResetFreeCoinsRvLimit", ShopService::ResetFreeCoinsRvLimit},
             {.Name = "ShowShopPopupViewWithMagnifyingGlass", .Run = offerMagnifier, .ClosesPanel = true}}};
}
