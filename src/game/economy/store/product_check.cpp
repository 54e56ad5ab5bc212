/*
 * Checks the store's content and adds a problem, with file and line, for each rule that a record
 * breaks. One overload of FaultsOf judges a product and the other a store layout; both return
 * plain texts, and the callers add the place. Rules that need more than one product, such as
 * unique store ids, are kept in CheckProducts. The configs are read through Config, so they must
 * be loaded before the checks run.
 */
#include "game/economy/store/product_check.h"

#include <algorithm>
#include <set>

#include "app/assets/asset_files.h"
#include "app/config/config.h"
#include "base/files/files.h"
#include "base/records/fields.h"
#include "game/economy/rewards/reward_check.h"
#include "game/economy/store/store_content.h"
#include "game/model/products/boosters.h"
#include "game/model/products/product_data.h"
#include "game/model/products/shop_config.h"

// Looks through every configured layout, not just the one in use, and then through the separate
// product list. Products are compared by address, so a reference counts only if it resolves to
// this very record.
static bool HasCard(const ProductData& product) {
    const ShopConfig& shop = Config<ShopConfig>();
    for (const AssetRef<StoreContentData>& layout : shop.StoreContentDataVersions) {
        if (!layout.Get()) continue;
        for (const AssetRef<StoreContentSectionData>& section : layout->Sections) {
            const auto isIt = [&](const StoreContentProductData& card) { return card.ProductData.Get() == &product; };
            if (section.Get() && std::ranges::any_of(section->Products, isIt)) return true;
        }
    }
    const ProductListData* list = shop.ProductList.Get();
    return list && std::ranges::count(list->Products, &product, &AssetRef<ProductData>::Get) > 0;
}

// Whether a product pays at least `times` as much of everything as the other one.
static bool PaysTimes(float times, const ProductData& product, const ProductData& other) {
    // Lines are matched one to one and not added up. With `times` 1.5, a line of 10 needs a single
    // line of at least 15 with the same key; two lines of 8 do not do. If the other product pays
    // nothing, the answer is true.
    return std::ranges::all_of(other.Rewards, [&](const ProductReward& line) {
        return std::ranges::any_of(product.Rewards, [&](const ProductReward& own) {
            return own.RewardData.Key == line.RewardData.Key && *own.Amount >= times * *line.Amount;
        });
    });
}

static std::vector<std::string> FaultsOf(const ProductData& product) {
    std::vector<std::string> faults;
    if (product.Id.empty()) faults.emplace_back("its Id is empty");
    // A one-by-one price of 0 leaves nothing to compare with, so the rule is skipped. With a price
    // of 100, a cost of 100 passes and 101 is a fault.
    if (const int price = PriceOneByOne(product); price > 0 && product.CurrencyCost > price) {
        faults.push_back(
            fmt::format("it costs {}, but its boosters cost only {} one by one", *product.CurrencyCost, price));
    }
    // The rules below concern products sold for money, so the others leave here with the faults
    // found so far.
    if (product.BuyMethod != ProductBuyMethod::Fiat) return faults;

    if (product.ItemName.empty()) faults.emplace_back("it is sold for money, so it needs an ItemName");
    if (product.Price <= 0) faults.emplace_back("it is sold for money, so it needs a Price");
    const auto listed = std::ranges::count(Config<IapConfig>().Items, &product, &AssetRef<IapItem>::Get);
    if (listed == 0) faults.emplace_back("it is sold for money, but is not among the Items of config/Iap.json");
    if (listed > 1) faults.emplace_back("it is repeated in the Items of config/Iap.json");
    if (HasCard(product) && !product.ProductDisplayData) {
        faults.emplace_back("the store shows a card of it, but it has no ProductDisplayData");
    }
    if (product.HasDiscount() && product.Price >= product.DiscountOriginalProduct->Price) {
        faults.push_back(fmt::format("it is not cheaper than its original '{}'", product.DiscountOriginalProduct.Key));
    }
    if (product.HasDiscount() && !PaysTimes(1, product, *product.DiscountOriginalProduct)) {
        faults.push_back(fmt::format("it pays less than its original '{}'", product.DiscountOriginalProduct.Key));
    }
    // The upsell's popup tells that the bigger pack gives more for the money.
    const ProductData* bigger = product.TryGetUpsellProductData();
    // The ratio of the prices is the factor that the rewards must reach: if this product costs 2
    // and the bigger one 6, each reward line must be at least three times as large.
    if (bigger && product.ContentType() == ProductContentType::Quantity &&
        !PaysTimes(bigger->Price / product.Price, *bigger, product)) {
        faults.push_back(fmt::format("its UpsellProductData '{}' gives less for the money", bigger->Id));
    }
    return faults;
}

void CheckProducts(const AssetFiles& assets, Problems& problems) {
    std::set<std::string> ids;
    assets.ForEachOf<IapItem>([&](const AssetFiles::Record& record, const IapItem& item) {
        // static_cast checks nothing at run time, so every IapItem record must really be a
        // ProductData.
        std::vector<std::string> faults = FaultsOf(static_cast<const ProductData&>(item));
        // An empty Id is reported by FaultsOf already and stays out of the set. Of two products
        // with the same store id, the one visited later gets the fault.
        if (!item.Id.empty() && !ids.insert(item.StoreId()).second) {
            faults.push_back(fmt::format("another product also has the id '{}'", item.StoreId()));
        }
        for (const std::string& fault : faults) {
            // The file is read again only when there is a fault to place; if that fails, the line
            // is sought in an empty text.
            const int line = LineOf(ReadFile(record.File).value_or(""), {record.Key});
            problems.Add(record.File, line, "product '{}': {}", record.Key, fault);
        }
    });
}

// A section is found by its Uuid. Another layout may have a section of its own with the same one.
static Faults FaultsOf(const StoreContentData& layout) {
    Faults faults;
    std::set<int> uuids;
    for (const AssetRef<StoreContentSectionData>& section : layout.Sections) {
        // A Uuid of 0 may repeat within a layout. Any other must be new to the set, so the second
        // holder is reported and not the first.
        if (section->Uuid == 0 || uuids.insert(section->Uuid).second) continue;
        faults.push_back(fmt::format("section '{}' has the Uuid {} of another one", section.Key, section->Uuid));
    }
    return faults;
}

void CheckStoreLayouts(const AssetFiles& assets, Problems& problems) {
    CheckEach<StoreContentData>(assets, problems, FaultsOf);
}

void CheckNoAds(const std::string& iapConfig, Problems& problems) {
    const std::string& inSettings = Config<IapConfig>().NoAds.Key;
    const std::string& inPopups = Config<ShopConfig>().PermanentNoAdsProductData.Key;
    // The keys are compared, not the products, so this works even if a key leads to no asset.
    if (inSettings == inPopups) return;
    problems.Add(iapConfig, LineOf(ReadFile(iapConfig).value_or(""), {"NoAds"}),
                 "the settings sell '{}', but the popups sell '{}', the PermanentNoAdsProductData of config/Shop.json",
                 inSettings, inPopups);
}
