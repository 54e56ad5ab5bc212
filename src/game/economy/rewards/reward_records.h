// What features watch to learn of grants. ShopFeature destroys the first two when it next runs.
#pragma once

#include "ecs/row.h"
#include "game/model/products/consumable_data.h"

struct ProductDisplayData;

struct ProductRewardReceived {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "ProductRewardReceived", .Events = {{On::Added, 160}}};
    ProductReward Value;
};

struct PurchaseSuccessData {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "PurchaseSuccessData"};
    const ProductData* Value = nullptr;
};

// On the entity of the success popup.
struct StorePurchaseSuccessPopupSetupData {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "StorePurchaseSuccessPopupSetupData"};
    std::string Name;  // the key of a text
    std::string Icon;
    const ::ProductDisplayData* ProductDisplayData = nullptr;
    std::vector<ProductReward> Rewards;
    std::string ProductStoreID;
    int CoinsChange = 0;  // coins that were won or paid, and that the popup's purse has yet to show

    static StorePurchaseSuccessPopupSetupData FromProduct(const ProductData& product);
};
