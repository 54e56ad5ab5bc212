/*
 * Registers what the shop needs at startup: its two configs, the booster offers, the buy button
 * and the two popups for buying a world.
 */
#include "game/economy/shop/register.h"

#include "app/startup/registry.h"
#include "game/economy/shop/booster_offer_popups.h"
#include "game/economy/shop/buy_button.h"
#include "game/economy/shop/shop_experiments_config.h"
#include "game/economy/shop/unlock_map_popups.h"
#include "game/model/products/shop_config.h"

void RegisterShop(Registry& registry) {
    // UpsellPopupConfig is registered under the name "Shop" as well.
    registry.AddConfig<ShopConfig>("Shop");
    registry.AddConfig<ShopExperimentsConfig>("Trovara");
    RegisterBoosterOffers(registry);
    registry.AddView<BuyButton>();
    registry.AddView<IapUnlockMapPopup>();
    registry.AddView<IapUnlockMapSuccessPopup>();
}
