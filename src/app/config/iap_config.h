// What the app itself sells for money, and what is shown after purchases.
#pragma once

#include <cstdint>
#include <string>

#include "base/records/asset_ref.h"

class View;

// What an item on sale says of the popups after its purchase. The numbers are authored.
enum class PopupMode : std::uint8_t { UseIapConfig, Enabled, Disabled };

struct IapItem {
    std::string Id;    // in the store
    double Price = 0;  // in dollars, where a stand-in plays the store
    PopupMode SuccessPopupMode = PopupMode::UseIapConfig, FailPopupMode = PopupMode::UseIapConfig;
};

struct IapConfig {
    bool SpawnSuccessPopup = false;
    AssetRef<View> SuccessPopup;
    bool SpawnFailPopup = false;
    AssetRef<View> FailPopup;
    bool SpawnPurchaseCancelledPopup = false;  // instead of the other one, when the player thought better of it
    AssetRef<View> PurchaseCancelledPopup;
    IapItem NoAds;
};
template <class F>
void Fields(F& f, IapItem& i) {
    f("Id", i.Id), f("Price", i.Price);
    f("SuccessPopupMode", i.SuccessPopupMode), f("FailPopupMode", i.FailPopupMode);
}
template <class F>
void Fields(F& f, IapConfig& c) {
    f("SpawnSuccessPopup", c.SpawnSuccessPopup), f("SuccessPopup", c.SuccessPopup);
    f("SpawnFailPopup", c.SpawnFailPopup), f("FailPopup", c.FailPopup);
    f("SpawnPurchaseCancelledPopup", c.SpawnPurchaseCancelledPopup);
    f("PurchaseCancelledPopup", c.PurchaseCancelledPopup);
    f("NoAds", c.NoAds);
}
