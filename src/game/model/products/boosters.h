// The boosters as they are configured.
#pragma once

#include <string>

enum class BoosterProductType;
enum class ConsumableType;
enum class ProductBuyMethod;
struct BoosterData;
struct ProductData;

const BoosterData* FindBooster(ConsumableType type);  // null where it is not configured
std::string FilledDescription(const BoosterData& booster);

// Null where it is not sold so, or not now. A version that is not there is the first one.
const ProductData* ProductOf(const BoosterData& booster, BoosterProductType type, int version = 0);
const ProductData* ProductOf(const BoosterData& booster, BoosterProductType type, ProductBuyMethod method);
