// The interface of the platform's store. If none is provided, nothing is for sale.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "base/tasks/signal.h"
#include "base/tasks/task.h"

struct IapItem;

// An entry of the store's catalogue.
struct StoreProduct {
    std::string Id;
    std::string PriceText;  // formatted for the player
    double Price = 0;       // in the store's currency
    std::string CurrencyCode;
};

enum class PurchaseFailureReason : std::uint8_t {
    PurchasingUnavailable,
    ExistingPurchasePending,
    ProductUnavailable,
    SignatureInvalid,
    UserCancelled,
    PaymentDeclined,
    DuplicateTransaction,
    Unknown,
};

// The store's answer to a request to buy.
struct StoreOrder {
    std::string TransactionId = {};  // empty if the store did not take the order
    PurchaseFailureReason FailureReason = PurchaseFailureReason::Unknown;
    std::string FailureDetails = {};
};

struct PaidTransaction {
    std::string Id, ProductId;
    bool WasFinished = false;  // acknowledged before, and delivered again because purchases are being restored
};

struct StoreConnection {
    bool Success = false;
    std::string FailureReason = {}, Message = {};
};

class Billing {
public:
    virtual ~Billing() = default;

    virtual void AddProduct(const IapItem& item) = 0;  // before or after connecting
    virtual Task<StoreConnection> Connect(Scope& scope) = 0;
    virtual const StoreProduct* FindProduct(std::string_view id) const = 0;

    // Shows the store's own sheet. An order that the store took is reported by Paid: at once, later, or in a later run.
    virtual Task<StoreOrder> Purchase(Scope& scope, std::string productId) = 0;
    // Raised again at every connection until the transaction is acknowledged.
    Signal<const PaidTransaction&> Paid;
    virtual void Acknowledge(std::string_view transactionId) = 0;

    // Whether the store has a finished payment for this non-consumable, which the save may have lost.
    virtual bool Owns(std::string_view productId) const = 0;
    // Reports the owned non-consumables by Paid, under their first transaction ids.
    virtual Task<bool> Restore(Scope& scope) = 0;
};
