// The purchase service that the game uses as The<IapService>(). It adds the loading overlay, the failure popups,
// tracking and the lifetime value to each purchase.
#pragma once

#include <optional>

#include "services/purchases/iap_service.h"
#include "services/purchases/iap_tracking.h"

class FendralIapService : public IapService {
public:
    ~FendralIapService() override { Life.End(); }

    // While the overlay of another purchase is up, the request ends at once without a popup: it is a double tap.
    Task<TransactionResult> PurchaseProduct(const IapItem& item, PurchaseTrigger trigger) override;
    Task<> RestorePurchases() { return Restore(Life); }  // grants the owned non-consumables that this save lacks

    std::string GetIsoCurrencyCode() const;                        // empty until the store is initialised
    double GetProductPriceInUsDollars(const IapItem& item) const;  // in the store's currency, which is not converted

    IapTrackingService IapTracking;

private:
    void OnPurchaseSucceed(const PurchaseResult& result) override;
    void OnPurchaseFailed(const PurchaseResult& result) override;

    Task<TransactionResult> PurchaseBehindOverlay(Scope& scope, const IapItem& item, PurchaseTrigger trigger);
    Task<TransactionResult> Order(const IapItem& item, PurchaseTrigger trigger);
    Task<> Restore(Scope& scope);
    PurchaseEndTrackingData EndData(const PurchaseResult& result) const;

    // Of the latest request.
    std::string funnelId;
    std::optional<PurchaseTrigger> latestTrigger;

    Provide<IapService> here{*this};
};

// Start-up loaders.
class Loading;
void CreateIapService(Loading& loading);  // creates the store and registers the items of IapConfig
void InitIapService(Loading& loading);    // connects in the background, and tries again until that succeeds
