// Stands in for the store where players pay: it sells as Party::Store replies, and nobody pays.
#pragma once

#include "services/purchases/iap_service.h"

class BillingOnDesk : public Billing {
public:
    Task<bool> Connect(Scope& scope) override;
    Task<TransactionResult> Buy(Scope& scope, IapItem item) override;
    std::string PriceOf(const IapItem& item) const override;
};
