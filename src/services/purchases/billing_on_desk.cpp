#include "services/purchases/billing_on_desk.h"

#include "base/text/price.h"
#include "engine/device/device.h"
#include "engine/store/store.h"

static std::string Receipt(const IapItem& item) { return "receipts/" + item.Id; }

// Connecting fails only when the device is offline.
Task<bool> BillingOnDesk::Connect(Scope&) {
    const bool isReached = The<Device>().Network != NetworkKind::None;
    The<Journal>().Write("Store: {}", isReached ? "connected" : "offline");
    co_return isReached;
}

Task<TransactionResult> BillingOnDesk::Buy(Scope& scope, IapItem item) {
    const bool isBought = co_await The<Device>().Ask(scope, Party::Store, fmt::format("'{}'", item.Id));
    const bool isReached = The<Device>().Network != NetworkKind::None;
    if (isBought) The<Store>().WriteFile(Receipt(item), PriceOf(item));
    co_return {.Success = isBought, .Message = isBought ? "" : isReached ? "user_cancelled" : "purchasing_unavailable"};
}

Task<bool> BillingOnDesk::Restore(Scope& scope) {
    return The<Device>().Ask(scope, Party::Store, "what the player owns");
}

bool BillingOnDesk::Owns(const IapItem& item) const { return The<Store>().ReadFile(Receipt(item)).has_value(); }

std::string BillingOnDesk::PriceOf(const IapItem& item) const { return PriceText(item.Price, "USD"); }
