/*
 * Chooses which popup answers a player who has run out of a booster. The shop page comes first if
 * the config asks for it. Otherwise an open booster offer blocks a second one, and the choice
 * depends on whether coins exist, whether the booster is sold for them and whether the player can
 * pay. The store is the fallback. The popup gets its booster and product as records on its entity.
 */
#include "game/economy/booster_offers/booster_offer.h"

#include "app/config/config.h"
#include "game/economy/coins/coins_service.h"
#include "game/model/products/boosters.h"
#include "game/model/products/consumable_data.h"
#include "game/model/products/product_data.h"
#include "game/model/products/shop_config.h"
#include "ui/modals/modal_queries.h"
#include "ui/views/create_view.h"

static GameEntity OpenStore() { return CreateGamePopup("StorePopup"); }

GameEntity OfferBooster(const BoosterData& booster, const ProductData* shopProduct) {
    const ShopConfig& shop = Config<ShopConfig>();
    const bool hasCoins = IsCurrencyEnabled();
    if (hasCoins && shop.ShouldShowShopPageWhenOutOfBooster) {
        Game().Replace(ShopRequestedFromBoosterButton{booster.Type});
        return OpenStore();
    }
    // The popup for too few coins is not asked about here, so it does not block another offer.
    if (IsModalShowed(shop.BoosterShopPopupRef.Key) || IsModalShowed(shop.BoosterCurrencyOfferPopupViewRef.Key)) {
        return {};
    }
    if (!hasCoins && shopProduct) {
        return CreateGamePopup(shop.BoosterShopPopupRef.Key, BoosterDataRecord{&booster},
                               ProductDataRecord{shopProduct});
    }
    const ProductData* product = hasCoins ? ProductOf(booster, BoosterProductType::Currency) : nullptr;
    if (!product) return OpenStore();
    // A balance equal to the price is enough: at a cost of 50, 50 coins open the normal offer and
    // 49 the one for too few.
    const bool canPay = MainCurrencyBalance() >= product->CurrencyCost;
    return CreateGamePopup((canPay ? shop.BoosterCurrencyOfferPopupViewRef : shop.OutOfCurrencyOfferPopupRef).Key,
                           BoosterDataRecord{&booster}, ProductDataRecord{product});
}

GameEntity GetFreeBoosterPopupViewService::ShowPopupView(const BoosterData& booster) {
    if (!ProductOf(booster, BoosterProductType::RV)) return {};
    return CreateGamePopup("GetFreeBoosterPopup", BoosterDataRecord{&booster});
}

void InitializeShopConfigSystem::Initialise() { Game().Set<ShopEnabled>(true); }
