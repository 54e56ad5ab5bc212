// In-app purchases:
//
//   The<IapService>().PurchaseProduct(Config<IapConfig>().NoAds, "settings_menu").Forget();
//
// Grant the goods in a listener of Purchased, because the caller may no longer exist when the purchase completes.
#pragma once

#include <string>

#include "app/config/iap_config.h"
#include "base/tasks/signal.h"
#include "base/tasks/task.h"

struct TransactionResult {
    bool Success = false;
    std::string Message;  // the reason of a failure: "user_cancelled", "store_initialization_failed"
};

// The interface of the platform's store. If none is provided, nothing is for sale.
class Billing {
public:
    virtual ~Billing() = default;
    virtual Task<bool> Connect(Scope& scope) = 0;  // must be called first
    virtual Task<TransactionResult> Buy(Scope& scope, IapItem item) = 0;
    virtual Task<bool> Restore(Scope& scope) = 0;  // fetches the player's purchases from all devices
    virtual bool Owns(const IapItem& item) const = 0;
    virtual std::string PriceOf(const IapItem& item) const = 0;  // formatted for the player's locale
};

class IapService {
public:
    Task<bool> Initialize();
    bool IsInitialized() const { return isConnected; }
    Signal<> Initialized;  // prices are available from then on

    std::string GetProductPrice(const IapItem& item) const;

    // Runs one purchase at a time behind a loading overlay, and shows a popup if it fails. `trigger` names the place in
    // the game that started it.
    Task<TransactionResult> PurchaseProduct(IapItem item, std::string trigger);
    Task<> RestorePurchases();  // grants the non-consumable purchases again
    Signal<const IapItem&> Purchased;

    Scope Life{"purchases"};

private:
    Task<TransactionResult> Buy(IapItem item);

    bool isConnected = false;
};

// Start-up loaders.
class Loading;
void CreateIapService(Loading& loading);  // creates the store
Task<> InitIapService(Loading& loading);
