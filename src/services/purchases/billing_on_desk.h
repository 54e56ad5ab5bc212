// A simulated store for the desktop. Party::Store decides the result of a purchase. Receipts are kept apart from the
// game's saved values, so they survive when those are deleted.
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
