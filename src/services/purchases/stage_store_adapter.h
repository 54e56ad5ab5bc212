// Stands between IapService and the platform's store. It keeps the paid transactions until the game takes them.
#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "services/purchases/billing.h"

// What the store reports for one transaction.
struct PurchaseResult {
    StoreProduct Product;
    std::string TransactionId = {};
    std::string Message = {};  // "success", or the reason of the failure in snake case
    std::string FailureDetails = {};
    PurchaseFailureReason FailureReason = PurchaseFailureReason::Unknown;
    bool IsRestorePurchase = false;  // no request of this run asked for it
    bool WasFinished = false;        // see PaidTransaction
};

struct AdapterInitializationResult {
    bool Success = false;
    std::string Message = {};
};

class StageStoreAdapter {
public:
    void RegisterProduct(const IapItem& item);
    Task<AdapterInitializationResult> Initialize(Scope& scope);

    const StoreProduct* GetProductWithId(std::string_view productId) const;  // null until the store is initialised

    // The result has a transaction id if the store took the order. It may not be paid yet.
    Task<PurchaseResult> PurchaseItem(Scope& scope, StoreProduct product);

    bool HasPaidTransactions() const { return !paid.empty(); }
    std::vector<PaidTransaction> TakePaidTransactions(
        const std::optional<std::string>& productId = {});  // all, or one product's

private:
    std::vector<PaidTransaction> paid;
    Connection payments;
    bool isInitialized = false;
};
