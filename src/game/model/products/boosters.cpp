/*
 * Looks up boosters in the current TrovaraConfig and works out how each is described, sold and
 * priced. FindBooster turns a type into its record, and the ProductOf overloads turn a record into
 * an enabled product or null. PriceOneByOne and CanBeBoughtWithRv build on these, so a product
 * that is switched off also drops out of prices and video offers.
 */
#include "game/model/products/boosters.h"

#include <algorithm>

#include "app/config/config.h"
#include "base/containers/lists.h"
#include "base/text/text.h"
#include "game/model/config/compass_config.h"
#include "game/model/config/darts_config.h"
#include "game/model/config/trovara_config.h"
#include "game/model/products/consumable_data.h"
#include "game/model/products/product_data.h"
#include "ui/texts/localization.h"

std::span<const ConsumableType> GetBoosterTypes() {
    using enum ConsumableType;
    // Static, because the returned span points into this array after the function has ended.
    static constexpr ConsumableType Types[] = {Compass, Hourglass, MagnifyingGlass, Darts, Lantern};
    return Types;
}

const BoosterData* FindBooster(ConsumableType type) {
    const AssetRef<ConsumableListData>& all = Config<TrovaraConfig>().AllBoosters;
    if (!all) return nullptr;
    // If a type is listed twice, the first record wins.
    for (const AssetRef<BoosterData>& booster : all->Consumables) {
        if (booster->Type == type) return booster.Get();
    }
    return nullptr;
}

std::string GetFilledDescription(const BoosterData& booster) {
    if (booster.Type == ConsumableType::Darts) {
        return FormatText(Localized(booster.Description), {Config<DartsConfig>().DartsTargetsCount});
    }
    if (booster.Type == ConsumableType::Compass) {
        return FormatText(Localized(booster.Description), {Config<CompassConfig>().CompassDuration});
    }
    return Localized(booster.Description);
}

const ProductData* ProductOf(const BoosterData& booster, BoosterProductType type, int version) {
    // Only the first entry of this type counts, even if it has no variants and a later entry does.
    const auto product = std::ranges::find(booster.Products, type, &BoosterProduct::Type);
    if (product == booster.Products.end() || product->ProductVariants.empty()) return nullptr;
    const AssetRef<ProductData>* wanted = At(product->ProductVariants, version);
    const ProductData* found = (wanted ? *wanted : product->ProductVariants.front()).Get();
    // Checked after the fallback: a wanted version that is disabled gives null, not another
    // version.
    return found->IsEnabled ? found : nullptr;
}

// Unlike the overload above, this one searches all entries of the type and skips disabled
// variants.
const ProductData* ProductOf(const BoosterData& booster, BoosterProductType type, ProductBuyMethod method) {
    for (const BoosterProduct& product : booster.Products) {
        if (product.Type != type) continue;
        for (const AssetRef<ProductData>& variant : product.ProductVariants) {
            if (variant->IsEnabled && variant->BuyMethod == method) return variant.Get();
        }
    }
    return nullptr;
}

int PriceOneByOne(const ProductData& product) {
    int price = 0;
    for (const ProductReward& line : product.Rewards) {
        const BoosterData* booster = line.RewardData ? FindBooster(line.RewardData->Type()) : nullptr;
        const ProductData* single = booster ? ProductOf(*booster, BoosterProductType::Currency) : nullptr;
        // One line without a coin price voids the whole sum. Otherwise, two boosters at 100 and
        // one at 150 give 350.
        if (!single) return 0;
        price += line.Amount * single->CurrencyCost;
    }
    return price;
}

bool CanBeBoughtWithRv(const BoosterData& booster) {
    if (booster.Type == ConsumableType::Darts && !Config<DartsConfig>().BuyDartsWithRv) return false;
    return ProductOf(booster, BoosterProductType::RV) != nullptr;
}
