// Stands in for the store where players pay: it sells as Party::Store replies, and nobody pays. Its receipts lie
// beside the game's values, which may be deleted.
#pragma once

#include "services/purchases/iap_service.h"

class BillingOnDesk : public Billing {
public:
    Task<bool> Connect(Scope& scope) override;
    Task<TransactionResult> Buy(Scope& scope, IapItem item) override;
    Task<bool> Restore(Scope& scope) override;
    bool Owns(const IapItem& item) const override;
    std::string PriceOf(const IapItem& item) const override;
};
