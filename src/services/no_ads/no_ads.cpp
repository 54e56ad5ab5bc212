/*
 * Sells the removal of ads and, once bought, switches them off for good.
 */
#include "services/no_ads/no_ads.h"

#include "app/config/config.h"
#include "services/ads/ad_service.h"
#include "services/purchases/iap_service.h"
#include "ui/system_popups/purchase_popups.h"

bool OffersNoAds() { return !AreAdsDisabled() && Maybe<Billing>(); }

void BuyNoAds(std::string trigger) {
    The<IapService>().PurchaseProduct(*Config<IapConfig>().NoAds, {std::move(trigger)}).Forget();
}

void GrantNoAds(const IapItem& item) {
    SetAdsDisabledPermanently(true);
    // Ads are already off here, so the mode decides only whether the player is told.
    if (CanShowSuccessPopup(item.SuccessPopupMode)) ShowPurchaseSuccess("@NoAdsIap.Success");
}
