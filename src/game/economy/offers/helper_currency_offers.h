// A bundle of boosters for coins, offered to a player who is stuck and can afford it: at most once in a run, and then
// again only after some sessions.
#pragma once

#include <optional>

#include "base/records/asset_ref.h"
#include "ecs/feature.h"

class Problems;
class Registry;
struct ProductData;

// content/config/HelperCurrencyOffers.json. The bundle refers to its price and its amounts by their keys.
struct HelperCurrencyOffersConfig {
    bool IsEnabled = false;
    int EnableAfterCollectedCount = 0;
    int PopupSessionInterval = 0;
    float UserStuckAppearSeconds = 0;
    int OriginalCurrencyCost = 0;  // the price with which the discount is compared
    int DiscountedCurrencyCost = 0, CompassAmount = 0, MagnifierAmount = 0, HourglassAmount = 0;
    AssetRef<ProductData> HelperOfferProductData;
};

namespace HelperCurrencyOffersService {

bool IsAvailable();
void ShowPopup();  // also saves the session in which it was seen

// Rounded up in single precision, so 70 of 100 gives 31. Nothing if there is no discount.
std::optional<int> DiscountPercent(int price, int originalPrice);

}  // namespace HelperCurrencyOffersService

class HelperCurrencyOffersFeature : public Feature {
public:
    HelperCurrencyOffersFeature();
};

void RegisterHelperCurrencyOffers(Registry& registry);
// For the content check; `file` is that of the configuration.
void CheckHelperCurrencyOffers(const std::string& file, Problems& problems);

template <class F>
void Fields(F& f, HelperCurrencyOffersConfig& c) {
    f("IsEnabled", c.IsEnabled).Remote();
    f("EnableAfterCollectedCount", c.EnableAfterCollectedCount).Remote();
    f("PopupSessionInterval", c.PopupSessionInterval).Remote();
    f("UserStuckAppearSeconds", c.UserStuckAppearSeconds).Remote();
    f("OriginalCurrencyCost", c.OriginalCurrencyCost).Remote().NotNegative();
    f("DiscountedCurrencyCost", c.DiscountedCurrencyCost).Remote().NotNegative();
    f("CompassAmount", c.CompassAmount).Remote().NotNegative();
    f("MagnifierAmount", c.MagnifierAmount).Remote().NotNegative();
    f("HourglassAmount", c.HourglassAmount).Remote().NotNegative();
    f("HelperOfferProductData", c.HelperOfferProductData);
}
