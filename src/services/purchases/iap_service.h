// What the player buys with money:
//
//     The<IapService>().PurchaseProduct(Config<IapConfig>().NoAds, "settings_menu").Forget();
//
// Whoever gives what was bought listens to Purchased: the one who asked may be gone by then.
#pragma once

#include <string>

#include "app/config/iap_config.h"
#include "base/tasks/signal.h"
#include "base/tasks/task.h"

struct TransactionResult {
    bool Success = false;
    std::string Message;  // why not: "user_cancelled", "store_initialization_failed"
};

// The outside party. Where it is absent nothing is for sale.
class Billing {
public:
    virtual ~Billing() = default;
    virtual Task<bool> Connect(Scope& scope) = 0;  // before anything else
    virtual Task<TransactionResult> Buy(Scope& scope, IapItem item) = 0;
    virtual Task<bool> Restore(Scope& scope) = 0;  // finds out what the player owns, also from another phone
    virtual bool Owns(const IapItem& item) const = 0;
    virtual std::string PriceOf(const IapItem& item) const = 0;  // as people there write it
};

class IapService {
public:
    Task<bool> Initialize();
    bool IsInitialized() const { return isConnected; }
    Signal<> Initialized;  // from then on it knows the prices

    std::string GetProductPrice(const IapItem& item) const;

    // One at a time. Covers the game meanwhile, and tells the player when it failed. The trigger is the place that
    // asked.
    Task<TransactionResult> PurchaseProduct(IapItem item, std::string trigger);
    Task<> RestorePurchases();  // gives once more what was bought for good
    Signal<const IapItem&> Purchased;

    Scope Life{"purchases"};

private:
    Task<TransactionResult> Buy(IapItem item);

    bool isConnected = false;
};

// The start-up's steps.
class Loading;
void CreateIapService(Loading& loading);  // the outside party
Task<> InitIapService(Loading& loading);
