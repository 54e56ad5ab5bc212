// What the player sees of a purchase.
#pragma once

#include <string>

#include "app/config/iap_config.h"
#include "ui/loading/async_loading.h"

// Covers the game with a cancellable overlay, and keeps the return from the store from starting a new session.
class Purchasing {
public:
    Purchasing();
    ~Purchasing();
    Purchasing(const Purchasing&) = delete;
    Purchasing& operator=(const Purchasing&) = delete;

private:
    const LoadingOverlay overlay{{.IsCancelable = true}};
};

bool CanShowSuccessPopup(PopupMode ofItem);
bool CanShowFailPopup(PopupMode ofItem);

// Texts that begin with @ are localization keys. Empty ones are replaced by the default success texts.
void ShowPurchaseSuccess(std::string message = {}, std::string title = {});

// Whether the player waits for a purchase. A payment that arrives at another time is late and needs words of its own.
bool IsPurchaseInSight();
// For a product whose grant is seen only where it is bought. One popup is enough for several.
void ShowLatePurchase(const IapItem& item);

// `reason` is the store's code, such as "user_cancelled" or "payment_declined", or empty if unknown. Nothing is shown
// if the item or the configuration disables the popup, or if it is already open.
void ShowPurchaseFailed(const std::string& reason, PopupMode ofItem = PopupMode::UseIapConfig);

void ShowRestorationEnd(bool succeeded);
