#include "game/economy/products/products.h"

#include "app/config/config.h"
#include "game/economy/products/success_popup.h"
#include "game/economy/rewards/reward_records.h"
#include "game/economy/rewards/rewards.h"
#include "game/model/products/product_data.h"
#include "game/model/products/shop_config.h"
#include "ui/modals/modal_service.h"
#include "ui/views/create_view.h"

static void ShowSuccessPopup(const ProductData& product) {
    CreateGamePopup("StorePurchaseSuccessPopup", StorePurchaseSuccessPopupSetupData::FromProduct(product));
}

StorePurchaseSuccessPopupSetupData StorePurchaseSuccessPopupSetupData::FromProduct(const ProductData& product) {
    return {product.ItemName, product.Icon.Key, product.Rewards, product.Id};
}

const ProductData* TryGetProductData(std::string_view id) {
    const ProductListData* list = Config<ShopConfig>().ProductList.Get();
    if (!list) return nullptr;
    for (const AssetRef<ProductData>& product : list->Products) {
        if (product->Id == id) return product.Get();
    }
    return nullptr;
}

bool CanShowSuccessPopup(const ProductData& product) {
    if (product.SuccessPopupMode == PopupMode::UseIapConfig) return Config<IapConfig>().SpawnSuccessPopup;
    return product.SuccessPopupMode == PopupMode::Enabled;
}

void Grant(const ProductData& product) {
    if (product.ProductType == ProductType::Consumable) {
        GrantRewards(product.Rewards, "store");
        if (CanShowSuccessPopup(product)) ShowSuccessPopup(product);
    }
    The<GameContext>().Create(PurchaseSuccessData{&product});
}

void ClaimReward(const ProductData& product, std::string_view location) {
    GrantRewards(product.Rewards, location);
    ShowSuccessPopup(product);
}

Task<> ClaimRewardAndAwaitSuccessPopup(Scope& scope, const ProductData& product, std::string_view location) {
    ClaimReward(product, location);
    return The<ModalService>().AwaitUntilPopupShowsAndHides<StorePurchaseSuccessPopupView>(scope);
}
