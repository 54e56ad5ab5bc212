// Grants products.
#pragma once

#include <string>
#include <string_view>

#include "base/tasks/task.h"

struct ProductData;

const ProductData* TryGetProductData(std::string_view id);  // null unless it is enabled and in the shop's ProductList
bool CanShowSuccessPopup(const ProductData& product);

// The popup's purse plays the arrival of the product's coins, or the given change.
void ShowSuccessPopup(const ProductData& product);
void ShowSuccessPopup(const ProductData& product, int coinsChange);
bool IsNoAdsOrRemoveAdsForXDays(const ProductData& product);
bool IsAlreadyAcquiredNonConsumable(const ProductData& product);

// For a product that was paid for: grants the rewards of a consumable product, and raises PurchaseSuccessData. A
// CustomGrantProductData runs its own grant instead.
void Grant(const ProductData& product);
bool IsProductGranted(const ProductData& product);  // the player owns what it gives for good

// For a product that was won outside the store: grants its rewards and always shows the success popup.
void ClaimReward(const ProductData& product, std::string_view location);
Task<> ClaimRewardAndAwaitStorePurchaseSuccessPopupCompletition(Scope& scope, const ProductData& product,
                                                                std::string_view location);
