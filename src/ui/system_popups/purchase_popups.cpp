/*
 * Chooses which popup tells the player how a purchase or a restoration ended, and with which
 * texts. While a Purchasing object lives, IsPurchaseInSight is true and ShowLatePurchase stays
 * silent, since that purchase is reported where it was made. Failures pass through OpenOnce, which
 * drops a message while its popup is open.
 */
#include "ui/system_popups/purchase_popups.h"

#include "app/config/config.h"
#include "app/hub/app_paused_service.h"
#include "ui/modals/modal_queries.h"
#include "ui/system_popups/system_popups.h"
#include "ui/texts/localization.h"
#include "ui/views/create_view.h"

Purchasing::Purchasing() { The<AppPausedService>().IsPurchasing = true; }
Purchasing::~Purchasing() { The<AppPausedService>().IsPurchasing = false; }

// The item's own mode wins: Enabled shows the popup even if the configuration is off, and only
// UseIapConfig asks the configuration.
static bool Applies(PopupMode ofItem, bool configured) {
    return ofItem == PopupMode::UseIapConfig ? configured : ofItem == PopupMode::Enabled;
}
bool CanShowSuccessPopup(PopupMode ofItem) { return Applies(ofItem, Config<IapConfig>().SpawnSuccessPopup); }
bool CanShowFailPopup(PopupMode ofItem) { return Applies(ofItem, Config<IapConfig>().SpawnFailPopup); }

template <class... Records>
static void OpenOnce(const AssetRef<View>& popup, Records... records) {
    if (!IsModalShowed(popup.Key)) CreateModalPopup(popup.Key, std::move(records)...);
}

static void OpenFailPopup(std::string message, std::string title) {
    OpenOnce(Config<IapConfig>().FailPopup,
             GenericPopupData{.Title = std::move(title), .Description = std::move(message)});
}

void ShowPurchaseSuccess(std::string message, std::string title) {
    // Opens without asking CanShowSuccessPopup, so a caller that respects the item's mode has to
    // check it first.
    CreateModalPopup(Config<IapConfig>().SuccessPopup.Key,
                     GenericPopupData{.Title = title.empty() ? "@Iap.Success.Title" : std::move(title),
                                      .Description = message.empty() ? "@Iap.Success.Message" : std::move(message)});
}

bool IsPurchaseInSight() { return The<AppPausedService>().IsPurchasing; }

void ShowLatePurchase(const IapItem& item) {
    // Several can arrive at once, when they are restored.
    if (IsPurchaseInSight() || IsModalShowed(Config<IapConfig>().SuccessPopup.Key)) return;
    ShowPurchaseSuccess({}, "@" + item.ItemName);
}

void ShowPurchaseFailed(const std::string& reason, PopupMode ofItem) {
    // Comes before the test for cancelling, so a disabled fail popup hides the cancelled popup as
    // well.
    if (!CanShowFailPopup(ofItem)) return;
    const IapConfig& config = Config<IapConfig>();
    // With the cancelled popup switched off, a cancelled purchase goes on to the fail popup below.
    if (reason == "user_cancelled" && config.SpawnPurchaseCancelledPopup)
        return OpenOnce(config.PurchaseCancelledPopup);

    // Some reasons have a message of their own.
    const std::string key = "Iap.Fail." + reason;
    // "payment_declined" looks for "Iap.Fail.payment_declined"; a reason without such a text gets
    // the general message.
    const bool hasText = The<LocalizationService>().Texts().Find(key);
    OpenFailPopup(hasText ? "@" + key : "@Iap.Fail.Message", "@Iap.Fail.Title");
}

void ShowRestorationEnd(bool succeeded) {
    if (succeeded) {
        ShowPurchaseSuccess("@Iap.Restored.Message", "@Iap.Restored.Title");
    } else {
        OpenFailPopup("@Iap.RestoreFailed.Message", "@Iap.RestoreFailed.Title");
    }
}
