#include "services/purchases/iap_service.h"

#include <utility>

#include "app/config/config.h"
#include "app/hub/app_paused_service.h"
#include "app/startup/loader.h"
#include "base/core/log.h"
#include "services/ads/ad_service.h"
#include "services/lifetime_value/lifetime_value.h"
#include "services/purchases/billing_on_desk.h"
#include "ui/system_popups/purchase_popups.h"

static const Logger logger{"IapService"};

Task<bool> IapService::Initialize() {
    Billing* const billing = Maybe<Billing>();
    if (!isConnected && billing && co_await billing->Connect(Life) && !std::exchange(isConnected, true)) {
        Initialized.Raise();
    }
    co_return isConnected;
}

std::string IapService::GetProductPrice(const IapItem& item) const {
    const Billing* const billing = Maybe<Billing>();
    return billing ? billing->PriceOf(item) : "";
}

Task<TransactionResult> IapService::Buy(IapItem item) {
    if (!co_await Initialize()) co_return {.Message = "store_initialization_failed"};
    co_return co_await The<Billing>().Buy(Life, std::move(item));
}

Task<TransactionResult> IapService::PurchaseProduct(IapItem item, std::string trigger) {
    logger.Info("'{}' is asked for in {}", item.Id, trigger);
    // A previous purchase may still be running after the player cancelled its overlay.
    TransactionResult result{.Message = "existing_purchase_pending"};
    if (!The<AppPausedService>().IsPurchasing) {
        const Purchasing covers;
        result = co_await Buy(item);
    }
    if (result.Success) {
        if (LtvService* ltv = Maybe<LtvService>()) {
            ltv->IncreaseIapLtv(static_cast<float>(item.Price));
            TrackLtv(ltv->AdLtv(), ltv->IapLtv());
        }
        Purchased.Raise(item);
    } else {
        logger.Info("'{}' was not bought: {}", item.Id, result.Message);
        ShowPurchaseFailed(result.Message, item.FailPopupMode);
    }
    co_return result;
}

Task<> IapService::RestorePurchases() {
    bool isRestored = false;
    {
        const LoadingOverlay covers;
        isRestored = co_await Initialize() && co_await The<Billing>().Restore(Life);
    }
    logger.Info("Purchases were {}restored", isRestored ? "" : "not ");
    const IapItem& noAds = Config<IapConfig>().NoAds;
    if (isRestored && The<Billing>().Owns(noAds)) Purchased.Raise(noAds);
    ShowRestorationEnd(isRestored);
}

static void Give(const IapItem& item) {
    if (item.Id != Config<IapConfig>().NoAds.Id) return;
    SetAdsDisabled(true);
    if (CanShowSuccessPopup(item.SuccessPopupMode)) ShowPurchaseSuccess("@NoAdsIap.Success");
}

void CreateIapService(Loading& loading) {
    loading.Make<BillingOnDesk, Billing>();
    The<IapService>().Purchased.Connect(loading.Life, Give);
}

Task<> InitIapService(Loading&) { co_await The<IapService>().Initialize(); }
