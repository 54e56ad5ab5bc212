/*
 * Registers the store's content types, views and popups, together with a script command, a
 * printout and a debug page. The command opens the shop popup of one booster or ticket, and the
 * printout gathers the state of billing, purchase history, free coins, upsells and no-ads into one
 * JSON text. Both ask the same services that the popups use, and keep no state of their own.
 */
#include "game/economy/store/register.h"

#include <nlohmann/json.hpp>

#include "app/assets/assets.h"
#include "app/config/config.h"
#include "app/startup/registry.h"
#include "base/core/enums.h"
#include "ecs/contexts.h"
#include "engine/script/script_player.h"
#include "game/economy/booster_offers/booster_offer.h"
#include "game/economy/coins/coins_service.h"
#include "game/economy/no_ads/no_ads_service.h"
#include "game/economy/products/free_coins_limit.h"
#include "game/economy/purchases/iap_history.h"
#include "game/economy/store/shop_popups.h"
#include "game/economy/store/store_cards.h"
#include "game/economy/store/store_content.h"
#include "game/economy/store/store_view.h"
#include "game/model/products/boosters.h"
#include "services/ads/ad_service.h"
#include "services/purchases/billing_on_desk.h"
#include "services/purchases/iap_service.h"
#include "ui/texts/durations.h"

// The key is tried as a booster first and as a ticket second, so if both had the same key, the
// booster would win. A key that is neither ends in Fail, with the key in the message.
static bool OpenShop(ScriptCall& call) {
    const std::string& key = call.Word(0, "the booster or ticket");
    if (const BoosterData* booster = Assets<BoosterData>().Find(key)) {
        OfferBooster(*booster, ProductOf(*booster, BoosterProductType::Small));
    } else if (const ConsumableCurrencyData* tickets = Assets<ConsumableCurrencyData>().Find(key)) {
        ShowTicketsShopPopup(*tickets);
    } else {
        Fail("there is no booster or ticket '{}'", key);
    }
    return true;
}

static std::string PrintStore() {
    using Json = nlohmann::json;
    const IapService& store = The<IapService>();
    // A cast to a reference throws std::bad_cast if the type does not fit, so the printout works
    // only while the billing is a BillingOnDesk.
    const auto& desk = dynamic_cast<const BillingOnDesk&>(The<Billing>());
    Json products = Json::object(), transactions = Json::array(), history = Json::array();
    for (const AssetRef<IapItem>& item : Config<IapConfig>().Items) {
        // The store is asked for prices only once it is initialised; until then each product shows
        // UnknownPrice.
        const std::string price = store.IsInitialized() ? store.GetProductPrice(*item) : std::string(UnknownPrice);
        products[item->StoreId()] = {{"price", price}, {"owned", desk.Owns(item->StoreId())}};
    }
    for (const DeskTransaction& each : desk.Transactions()) {
        transactions.push_back({{"id", each.Id}, {"product", each.Product}, {"state", LowerCase(NameOf(each.State))}});
    }
    // A player without a purchase record gets an empty array, so "history" is there in any case.
    if (const auto* bought = Game().Find<IapHistoryUserData>()) {
        for (const PurchasedIapHistoryData& purchase : bought->Purchases) history.push_back(purchase.StoreId);
    }
    // No time left is printed as zero and not left out.
    const TimeSpan left = NoAdsService::TimeLeftWithoutAds().value_or(TimeSpan{});
    // nlohmann::json sorts the keys of an object, so they come out alphabetically and not in the
    // order written here. dump() without an indent gives a single line.
    return Json{{"ready", store.IsInitialized()},
                {"products", products},
                {"transactions", transactions},
                {"history", history},
                {"listed", ListedProductIds()},
                {"freeCoins",
                 {{"watched", ShopService::GetTotalFreeCoinsRvWatched()},
                  {"canWatch", ShopService::CanWatchFreeCoinsRv()},
                  {"giftReady", IsDailyFreeCoinGiftReadyOnStore()}}},
                {"upsellsToday", StoreService::GetShownUpsellPopupToday()},
                {"noAds",
                 {{"active", AreAdsDisabled()},
                  {"permanent", NoAdsService::IsPermanentNoAdsActiveOnUserdata()},
                  {"secondsLeft", SecondsRoundedUp(left)}}}}
        .dump();
}

void RegisterStore(Registry& registry) {
    using Section = StoreContentSectionData;
    using Condition = ProductDisplayConditionData;
    registry.AddAsset<StoreContentData>("store/layouts");
    registry.AddAsset<Section>("store/sections");
    // The two special sections are registered as kinds of Section, each with a folder of its own.
    // Layouts refer to all of them through AssetRef<StoreContentSectionData>.
    registry.AddAssetKind<StoreContentSectionDataStarterPack, Section>("store/starter-pack-sections");
    registry.AddAssetKind<StoreContentSectionDataSummerPack, Section>("store/summer-sections");
    // The display conditions have only special kinds here: unlike Section, the base gets no
    // folder. The folder of a record therefore decides which rule it follows.
    registry.AddAssetKind<CollectionLimitedDisplayConditionData, Condition>("store/conditions/finds");
    registry.AddAssetKind<NoAdsBundleDisplayConditionData, Condition>("store/conditions/no-ads-bundles");
    registry.AddAssetKind<RemoveAdsForXDaysDisplayConditionData, Condition>("store/conditions/timed-no-ads");
    registry.AddAssetKind<TimeLimitedEventDisplayConditionData, Condition>("store/conditions/events");
    registry.AddAssetKind<TimeLimitedEventVariantsDataDisplayConditionData, Condition>("store/conditions/seasons");
    registry.AddAssetKind<TimeLimitedOfferDisplayCondition, Condition>("store/conditions/offers");
    RegisterStoreCards(registry);
    RegisterStoreView(registry);
    RegisterShopPopups(registry);
    registry.AddCommand("open-shop", OpenShop);
    registry.AddPrint("store", PrintStore);
    registry.AddDebugPage(ShopCheats);
}
