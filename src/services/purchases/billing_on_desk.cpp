#include "services/purchases/billing_on_desk.h"

#include "base/price.h"
#include "engine/device/device.h"

// Nobody refuses to show a price list.
Task<bool> BillingOnDesk::Connect(Scope&) {
    const bool isReached = The<Device>().Network != NetworkKind::None;
    The<Journal>().Write("Store: {}", isReached ? "connected" : "offline");
    co_return isReached;
}

Task<TransactionResult> BillingOnDesk::Buy(Scope& scope, IapItem item) {
    const bool isBought = co_await The<Device>().Ask(scope, Party::Store, fmt::format("'{}'", item.Id));
    const bool isReached = The<Device>().Network != NetworkKind::None;
    co_return {.Success = isBought, .Message = isBought ? "" : isReached ? "user_cancelled" : "purchasing_unavailable"};
}

std::string BillingOnDesk::PriceOf(const IapItem& item) const { return PriceText(item.Price, "USD"); }
