/*
 * Adds the shop's configs and the booster popups to the registry. Both ShopConfig and the popups'
 * own config read from "Shop".
 */
#include "game/economy/booster_offers/register.h"

#include "app/startup/registry.h"
#include "game/economy/booster_offers/booster_offer_popups.h"
#include "game/economy/booster_offers/shop_experiments_config.h"
#include "game/model/products/shop_config.h"

void RegisterBoosterOffers(Registry& registry) {
    registry.AddConfig<ShopConfig>("Shop");
    registry.AddConfig<ShopExperimentsConfig>("Trovara");
    AddBoosterOfferPopups(registry);
}
