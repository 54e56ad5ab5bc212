// What the player sees of a purchase.
//
//     TransactionResult result;
//     {
//         const Purchasing covers;
//         result = co_await store.Purchase(item);
//     }
//     if (!result.Success) ShowPurchaseFailed(result.Message, item.FailPopupMode);
#pragma once

#include <string>

#include "app/config/iap_config.h"
#include "ui/loading/async_loading.h"

// Covers the game; the player may give up waiting. Coming back from the store's questions is no new session.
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

// Texts that begin with @ are keys; empty ones say that all is well.
void ShowPurchaseSuccess(std::string message = {}, std::string title = {});

// The reason as the store gives it: "user_cancelled", "payment_declined"; empty when nobody knows. Nothing is shown
// where the item or the configuration does not want it, or such a popup is open already.
void ShowPurchaseFailed(const std::string& reason, PopupMode ofItem = PopupMode::UseIapConfig);

void ShowRestorationEnd(bool succeeded);
