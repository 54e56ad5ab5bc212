/*
 * Gives scripts and the debug menu their hold on purchases. A script starts a purchase with one
 * command and can arm a kill at one of its stages with another, which hooks into the signals that
 * the billing and the purchase service send on the way. The debug page shows and raises the
 * lifetime value.
 */
#include "game/economy/purchases/register.h"

#include "app/debug/debug_page.h"
#include "app/startup/registry.h"
#include "base/core/log.h"
#include "engine/script/script_player.h"
#include "services/lifetime_value/lifetime_value.h"
#include "services/purchases/billing_on_desk.h"
#include "services/purchases/iap_service.h"

namespace {

const Logger logger{"Purchases"};

// Starts the purchase and returns without waiting for it, so the next lines of the script can
// answer the checkout. An unknown id fails the script.
bool Buy(ScriptCall& call) {
    const std::string& id = call.Word(0, "the product's id");
    const IapItem* item = The<IapService>().FindItem(id);
    if (!item) Fail<ScriptError>("no product with the id '{}' is sold for money", id);
    The<IapService>().PurchaseProduct(*item, {"script"}).Forget();
    return true;
}

// Only arms the kill; it strikes when the signal is next sent, so the command must run before the
// purchase passes that point.
bool KillAt(ScriptCall& call) {
    const std::string& point = call.Word(0, "the point of the purchase");
    IapService& store = The<IapService>();
    // Takes any arguments, so that one handler fits all three signals.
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

void AddAdLtv(float amount) {
    The<LtvService>().IncreaseAdLtv(amount);
    logger.Info("LtvCheats: New LTV is {}", The<LtvService>().AdLtv());
}

DebugPage LtvCheats() {
    // Without the service there is nothing to show, and the page stays empty.
    if (!Maybe<LtvService>()) return {};
    // The value is the sum of the ad and purchase parts, while the buttons that add raise the ad
    // part alone.
    return {"Ltv",
            {{.Name = "Ltv", .Value = [] { return The<LtvService>().AdLtv() + The<LtvService>().IapLtv(); }},
             {"Add25Cents", [] { AddAdLtv(0.25f); }},
             {"Add1Usd", [] { AddAdLtv(1); }},
             {"ResetLtv", [] {}}}};  // without effect: the lifetime values only grow
}

}  // namespace

void RegisterPurchases(Registry& registry) {
    RegisterTestCheckout(registry);
    registry.AddCommand("buy", Buy);
    registry.AddCommand("kill-at", KillAt);
    registry.AddDebugPage(LtvCheats);
}
