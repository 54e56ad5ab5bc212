/*
 * Picks the popup for a player who ran out of a booster: the store, an offer of the booster for
 * coins, or an offer of more coins, by the config and the balance.
 */
#include "game/economy/shop/booster_offer.h"

#include "app/config/config.h"
#include "game/economy/coins/coins_service.h"
#include "game/model/products/boosters.h"
#include "game/model/products/consumable_data.h"
#include "game/model/products/product_data.h"
#include "game/model/products/shop_config.h"
#include "ui/modals/modal_queries.h"
#include "ui/views/create_view.h"

static const char* const ShopPopup = "StorePopup";

GameEntity OfferBooster(const BoosterData& booster) {
    const ShopConfig& shop = Config<ShopConfig>();
    const bool hasCoins = IsCurrencyEnabled();
    if (hasCoins && shop.ShouldShowShopPageWhenOutOfBooster) {
        // StorePopupView takes this record to scroll to the boosters, so it is set before the
        // popup is created.
        The<GameContext>().Replace(ShopRequestedFromBoosterButton{booster.Type});
        return CreateGamePopup(ShopPopup);
    }
    if (IsModalShowed(shop.BoosterShopPopupRef.Key) || IsModalShowed(shop.BoosterCurrencyOfferPopupViewRef.Key)) {
        return {};
    }
    const ProductData* product = hasCoins ? ProductOf(booster, BoosterProductType::Currency) : nullptr;
    if (!product) return CreateGamePopup(ShopPopup);
    // A balance equal to the cost is enough: 100 coins buy a product for 100, while 99 lead to the
    // out-of-currency popup.
    const bool canPay = MainCurrencyBalance() >= product->CurrencyCost;
    return CreateGamePopup((canPay ? shop.BoosterCurrencyOfferPopupViewRef : shop.OutOfCurrencyOfferPopupRef).Key,
                           BoosterDataRecord{&booster}, ProductDataRecord{product});
}
