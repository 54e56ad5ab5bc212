// What is shown after purchases.
#pragma once

#include "base/asset_ref.h"

class View;

struct IapConfig {
    bool SpawnSuccessPopup = false;
    AssetRef<View> SuccessPopup;
    bool SpawnFailPopup = false;
    AssetRef<View> FailPopup;
    bool SpawnPurchaseCancelledPopup = false;  // instead of the other one, when the player thought better of it
    AssetRef<View> PurchaseCancelledPopup;
};
template <class F>
void Fields(F& f, IapConfig& c) {
    f("SpawnSuccessPopup", c.SpawnSuccessPopup), f("SuccessPopup", c.SuccessPopup);
    f("SpawnFailPopup", c.SpawnFailPopup), f("FailPopup", c.FailPopup);
    f("SpawnPurchaseCancelledPopup", c.SpawnPurchaseCancelledPopup);
    f("PurchaseCancelledPopup", c.PurchaseCancelledPopup);
}
