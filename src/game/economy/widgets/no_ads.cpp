/*
 * Offers the purchase only while ads are on and a Billing exists, and starts it without waiting,
 * so callers get no result.
 */
#include "game/economy/widgets/no_ads.h"

#include "app/config/config.h"
#include "services/ads/ad_service.h"
#include "services/purchases/iap_service.h"

bool OffersNoAds() { return !AreAdsDisabled() && Maybe<Billing>(); }

void BuyNoAds(std::string trigger) {
    The<IapService>().PurchaseProduct(*Config<IapConfig>().NoAds, {std::move(trigger)}).Forget();
}
