/*
 * Calculates discounts from the prices that the store lists. Both functions look products up
 * through InStore, which gives null while the store is not initialised, so an early call ends like
 * one for an unknown product.
 */
#include "game/economy/products/prices.h"

#include <cmath>

#include "base/text/price.h"
#include "game/model/products/product_data.h"
#include "services/purchases/iap_service.h"

static const StoreProduct* InStore(const ProductData& product) {
    const IapService& store = The<IapService>();
    return store.IsInitialized() ? store.GetProduct(product) : nullptr;
}

std::string GetProductPriceStringBeforeDiscount(const ProductData& product, float normalizedDiscount) {
    if (normalizedDiscount <= 0 || normalizedDiscount >= 1) return {};
    const StoreProduct* listed = InStore(product);
    if (!listed) return std::string(UnknownPrice);
    // The listed price is the reduced one: 2.99 with a discount of 0.4 gives 4.983, shown as 4.98.
    const float price = static_cast<float>(listed->Price) / (1 - normalizedDiscount);
    const std::string text = PriceText(std::nearbyint(price * 100.0) / 100, listed->CurrencyCode);
    return text.empty() ? std::string(UnknownPrice) : text;
}

std::optional<int> DiscountPercent(const ProductData& original, const ProductData& discounted) {
    const StoreProduct *before = InStore(original), *now = InStore(discounted);
    if (!before || !now) return std::nullopt;
    // Rounding to whole cents first keeps binary fractions out of the division: 499 and 299 give
    // 20000 / 499, which is cut to 40.
    const long centsBefore = std::lround(before->Price * 100), centsNow = std::lround(now->Price * 100);
    if (centsBefore <= 0 || centsNow >= centsBefore) return std::nullopt;
    return static_cast<int>((centsBefore - centsNow) * 100 / centsBefore);
}
