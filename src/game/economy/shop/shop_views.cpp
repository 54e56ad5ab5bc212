/*
 * Gives the interface the buy button and the two world popups, which RegisterShop adds to the
 * registry too.
 */
#include "game/economy/shop/shop_views.h"

#include "engine/canvas/interface.h"
#include "game/economy/shop/buy_button.h"
#include "game/economy/shop/unlock_map_popups.h"

void AddShopViews(Interface& interface) {
    interface.AddClass<BuyButton>();
    interface.AddClass<IapUnlockMapPopup>();
    interface.AddClass<IapUnlockMapSuccessPopup>();
}
