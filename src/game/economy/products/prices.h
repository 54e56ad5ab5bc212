// What a product costs in the store, compared with what it would cost without its discount.
#pragma once

#include <optional>
#include <string>

struct ProductData;

// "$9.98" for a price of 4.99 and a discount of 0.5. It is UnknownPrice if the store lacks the product or its currency
// cannot be formatted, and empty if the discount leaves no price to show.
std::string GetProductPriceStringBeforeDiscount(const ProductData& product, float normalizedDiscount);

// The whole percent that is saved, cut off: 40 for 4.99 and 2.99. Nothing if a price is unknown or nothing is saved.
std::optional<int> DiscountPercent(const ProductData& original, const ProductData& discounted);
