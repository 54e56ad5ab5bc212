// The app's own in-app purchases, and the popups shown after a purchase.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "base/records/asset_ref.h"

class View;

// Lets a product override whether a popup follows its purchase. Content files store the numeric values.
enum class PopupMode : std::uint8_t { UseIapConfig, Enabled, Disabled };

enum class ProductType { Consumable, NonConsumable, Subscription };

// What the platform's store needs to know of a product. A game derives its products from it and grants them itself.
struct IapItem {
    using AssetRoot = IapItem;  // an AssetRef<IapItem> can name a product of any class

    std::string Id;
    double Price = 0;  // in dollars; used by the simulated store
    PopupMode SuccessPopupMode = PopupMode::UseIapConfig, FailPopupMode = PopupMode::UseIapConfig;
    ::ProductType ProductType = ::ProductType::Consumable;
    std::string ItemName = {};   // the key of a text
    std::string AndroidId = {};  // replaces Id in the store of Android

    // The desktop counts as Android.
    const std::string& StoreId() const { return AndroidId.empty() ? Id : AndroidId; }

    // Read and shown, but without an effect.
    std::string IosId = {};
};

struct IapConfig {
    bool SpawnSuccessPopup = false;
    AssetRef<View> SuccessPopup;
    bool SpawnFailPopup = false;
    AssetRef<View> FailPopup;
    bool SpawnPurchaseCancelledPopup = false;  // replaces the fail popup when the player cancels
    AssetRef<View> PurchaseCancelledPopup;
    AssetRef<IapItem> NoAds;
    std::vector<AssetRef<IapItem>> Items;  // everything that is sold for money
};
template <class F>
void Fields(F& f, IapItem& i) {
    f("Id", i.Id);
    f("Price", i.Price);
    f("SuccessPopupMode", i.SuccessPopupMode);
    f("FailPopupMode", i.FailPopupMode);
    f("ProductType", i.ProductType);
    f("ItemName", i.ItemName);
    f("AndroidId", i.AndroidId);
    f("IosId", i.IosId);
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
    f("Items", c.Items);
}
