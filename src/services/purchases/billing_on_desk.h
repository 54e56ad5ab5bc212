// A simulated store for the desktop, in which no money moves. The player answers its sheet, "TestCheckout", unless a
// script has chosen an answer for Party::Store. Its transactions are kept in a file apart from the game's saved values,
// so they survive when those are deleted.
#pragma once

#include <map>
#include <optional>
#include <vector>

#include "app/config/iap_config.h"
#include "engine/canvas/canvas.h"
#include "services/purchases/billing.h"

class Registry;

enum class DeskTransactionState : std::uint8_t { Pending, Paid, Finished };

struct DeskTransaction {
    std::string Id, Product;
    DeskTransactionState State = DeskTransactionState::Pending;
};

class BillingOnDesk : public Billing {
public:
    BillingOnDesk();

    void AddProduct(const IapItem& item) override;
    Task<StoreConnection> Connect(Scope& scope) override;
    const StoreProduct* FindProduct(std::string_view id) const override;
    Task<StoreOrder> Purchase(Scope& scope, std::string productId) override;
    void Acknowledge(std::string_view transactionId) override;
    bool Owns(std::string_view productId) const override;
    Task<bool> Restore(Scope& scope) override;

    const std::vector<DeskTransaction>& Transactions() const { return transactions; }  // the oldest first

private:
    struct Listing {
        StoreProduct Product;
        std::string Name;  // the key of a text
        bool IsConsumable = true;
    };

    std::optional<PurchaseFailureReason> ReasonToRefuse(std::string_view productId) const;
    Task<StoreOrder> Checkout(Scope& scope, std::string productId);
    Task<> PayLater(Scope& scope, std::size_t index);
    void Pay(std::size_t index);
    void Save() const;

    std::map<std::string, Listing, std::less<>> catalogue;
    std::vector<DeskTransaction> transactions;
    std::optional<Canvas> canvas;  // made for the first purchase
    bool isSheetOpen = false;
    Scope life{"test store"};
};

void RegisterTestCheckout(Registry& registry);
