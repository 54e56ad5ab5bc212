// Grants products.
#pragma once

#include <string>
#include <string_view>

#include "base/tasks/task.h"

struct ProductData;

const ProductData* TryGetProductData(std::string_view id);  // null unless it is in the shop's ProductList
bool CanShowSuccessPopup(const ProductData& product);

// For a product that was paid for: grants the rewards of a consumable product, and raises PurchaseSuccessData.
void Grant(const ProductData& product);

// For a product that was won outside the store: grants its rewards and always shows the success popup.
void ClaimReward(const ProductData& product, std::string_view location);
Task<> ClaimRewardAndAwaitSuccessPopup(Scope& scope, const ProductData& product, std::string_view location);
