// The app's own in-app purchases, and the popups shown after a purchase.
#pragma once

#include <cstdint>
#include <string>

#include "base/records/asset_ref.h"

class View;

// Lets a product override whether a popup follows its purchase. Content files store the numeric values.
enum class PopupMode : std::uint8_t { UseIapConfig, Enabled, Disabled };

struct IapItem {
    std::string Id;    // the product id in the store
    double Price = 0;  // in dollars; used by the simulated store
    PopupMode SuccessPopupMode = PopupMode::UseIapConfig, FailPopupMode = PopupMode::UseIapConfig;
};

struct IapConfig {
    bool SpawnSuccessPopup = false;
    AssetRef<View> SuccessPopup;
    bool SpawnFailPopup = false;
    AssetRef<View> FailPopup;
    bool SpawnPurchaseCancelledPopup = false;  // replaces the fail popup when the player cancels
    AssetRef<View> PurchaseCancelledPopup;
    IapItem NoAds;
};
template <class F>
void Fields(F& f, IapItem& i) {
    f("Id", i.Id);
    f("Price", i.Price);
    f("SuccessPopupMode", i.SuccessPopupMode);
    f("FailPopupMode", i.FailPopupMode);
}
template <class F>
void Fields(F& f, IapConfig& c) {
    f("SpawnSuccessPopup", c.SpawnSuccessPopup);
    f("SuccessPopup", c.SuccessPopup);
    f("SpawnFailPopup", c.SpawnFailPopup);
    f("FailPopup", c.FailPopup);
    f("SpawnPurchaseCancelledPopup", c.SpawnPurchaseCancelledPopup);
    f("PurchaseCancelledPopup", c.PurchaseCancelledPopup);
    f("NoAds", c.NoAds);
}
