// Access to the configured boosters.
#pragma once

#include <span>
#include <string>

enum class BoosterProductType;
enum class ConsumableType;
enum class ProductBuyMethod;
struct BoosterData;
struct ProductData;

std::span<const ConsumableType> GetBoosterTypes();
const BoosterData* FindBooster(ConsumableType type);           // null where it is not configured
std::string GetFilledDescription(const BoosterData& booster);  // in the player's language

// Returns null if the booster is not currently sold this way. An unknown version falls back to the first.
const ProductData* ProductOf(const BoosterData& booster, BoosterProductType type, int version = 0);
const ProductData* ProductOf(const BoosterData& booster, BoosterProductType type, ProductBuyMethod method);

// What the boosters of a product cost in coins if they are bought one by one; 0 if it holds anything else.
int PriceOneByOne(const ProductData& product);

bool CanBeBoughtWithRv(const BoosterData& booster);
