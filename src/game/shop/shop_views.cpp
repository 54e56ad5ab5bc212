/*
 * Makes the shop's buy button and its map unlocking popups known to the interface as classes.
 */
#include "game/shop/shop_views.h"

#include "engine/canvas/interface.h"
#include "game/shop/buy_button.h"
#include "game/shop/unlock_map_popups.h"

void AddShopViews(Interface& interface) {
    interface.AddClass<BuyButton>();
    interface.AddClass<IapUnlockMapPopup>();
    interface.AddClass<IapUnlockMapSuccessPopup>();
}
