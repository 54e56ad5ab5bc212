#include "game/economy/purchases/register.h"

#include <nlohmann/json.hpp>

#include "app/config/config.h"
#include "app/debug/debug_page.h"
#include "app/startup/registry.h"
#include "base/core/enums.h"
#include "base/core/log.h"
#include "ecs/contexts.h"
#include "engine/script/script_player.h"
#include "game/economy/no_ads/no_ads_service.h"
#include "game/economy/purchases/iap_history.h"
#include "services/ads/ad_service.h"
#include "services/lifetime_value/lifetime_value.h"
#include "services/purchases/billing_on_desk.h"
#include "services/purchases/iap_service.h"

namespace {

using Json = nlohmann::json;

const Logger logger{"Purchases"};

bool Buy(ScriptCall& call) {
    const std::string& id = call.Word(0, "the product's id");
    const IapItem* item = The<IapService>().FindItem(id);
    if (!item) Fail<ScriptError>("no product with the id '{}' is sold for money", id);
    The<IapService>().PurchaseProduct(*item, {"script"}).Forget();
    return true;
}

bool KillAt(ScriptCall& call) {
    const std::string& point = call.Word(0, "the point of the purchase");
    IapService& store = The<IapService>();
    const auto kill = [](const auto&...) { KillGame(); };
    if (point == "paid") {
        The<Billing>().Paid.Connect(store.Life, kill);
    } else if (point == "granted") {
        store.ItemGranted.Connect(store.Life, kill);
    } else if (point == "saved") {
        store.GrantSaved.Connect(store.Life, kill);
    } else {
        Fail<ScriptError>("the point must be one of paid, granted, saved, not '{}'", point);
    }
    return true;
}

std::string PrintStore() {
    const IapService& store = The<IapService>();
    const auto& desk = dynamic_cast<const BillingOnDesk&>(The<Billing>());
    Json products = Json::object(), transactions = Json::array(), history = Json::array();
    for (const AssetRef<IapItem>& item : Config<IapConfig>().Items) {
        const std::string price = store.IsInitialized() ? store.GetProductPrice(*item) : std::string(UnknownPrice);
        products[item->StoreId()] = {{"price", price}, {"owned", desk.Owns(item->StoreId())}};
    }
    for (const DeskTransaction& each : desk.Transactions()) {
        transactions.push_back({{"id", each.Id}, {"product", each.Product}, {"state", LowerCase(NameOf(each.State))}});
    }
    if (const auto* bought = The<GameContext>().Find<IapHistoryUserData>()) {
        for (const PurchasedIapHistoryData& purchase : bought->Purchases) history.push_back(purchase.StoreId);
    }
    const TimeSpan left = NoAdsService::TimeLeftWithoutAds().value_or(TimeSpan{});
    return Json{{"ready", store.IsInitialized()},
                {"products", products},
                {"transactions", transactions},
                {"history", history},
                {"noAds",
                 {{"active", AreAdsDisabled()},
                  {"permanent", NoAdsService::IsPermanentNoAdsActiveOnUserdata()},
                  {"secondsLeft", std::chrono::ceil<std::chrono::seconds>(left).count()}}}}
        .dump();
}

void AddAdLtv(float amount) {
    The<LtvService>().IncreaseAdLtv(amount);
    logger.Info("LtvCheats: New LTV is {}", The<LtvService>().AdLtv());
}

DebugPage LtvCheats() {
    if (!Maybe<LtvService>()) return {};
    return {"Ltv",
            {{.Name = "Ltv", .Value = [] { return The<LtvService>().AdLtv() + The<LtvService>().IapLtv(); }},
             {"Add25Cents", [] { AddAdLtv(0.25f); }},
             {"Add1Usd", [] { AddAdLtv(1); }}}};
}

}  // namespace

void RegisterPurchases(Registry& registry) {
    RegisterTestCheckout(registry);
    registry.AddCommand("buy", Buy);
    registry.AddCommand("kill-at", KillAt);
    registry.AddPrint("store", PrintStore);
    registry.AddDebugPage(LtvCheats);
}
