// Access to the configured boosters.
#pragma once

#include <string>

enum class BoosterProductType;
enum class ConsumableType;
enum class ProductBuyMethod;
struct BoosterData;
struct ProductData;

const BoosterData* FindBooster(ConsumableType type);  // null where it is not configured
std::string FilledDescription(const BoosterData& booster);

// Returns null if the booster is not currently sold this way. An unknown version falls back to the first.
const ProductData* ProductOf(const BoosterData& booster, BoosterProductType type, int version = 0);
const ProductData* ProductOf(const BoosterData& booster, BoosterProductType type, ProductBuyMethod method);
