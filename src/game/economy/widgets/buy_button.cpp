/*
 * Turns a BuyCost into a price label and a tap into a payment by the matching route. Setup must
 * come first: without a price the button is disabled and Buy only logs an error. Refresh redraws
 * the label and the enabled state, and runs again when the button is enabled, the store becomes
 * ready or a currency balance changes. Free, video and currency purchases end in Succeed, which
 * blocks the button for a moment and raises Bought, while a store purchase raises Bought from its
 * own task.
 */
#include "game/economy/widgets/buy_button.h"

#include "base/core/log.h"
#include "game/economy/currencies/currencies_service.h"
#include "game/economy/inventory/inventory.h"
#include "game/map/tracking/level_tracking_info.h"
#include "game/model/products/product_data.h"
#include "services/ads/paid_video.h"
#include "services/purchases/iap_service.h"
#include "ui/views/create_view.h"

static const Logger logger{"BuyButton"};

// Blocks the button after a purchase, so that a double tap does not buy twice.
static constexpr double BlockedSeconds = 1.5;

void BuyButton::Describe(Names& names) {
    names("Look", Look)("Icon", Icon)("Price", Price)("IsVideo", IsVideo)("Buy", &BuyButton::Buy);
}

void BuyButton::OnLinked() {
    // The timer in Succeed that clears this flag is bound to WhileLinked, so a reused button
    // cannot count on it.
    isBlocked = false;  // the button of a pooled popup may have sold a moment ago
    Listeners.On<Added<InventoryConsumableChange>>(LinkedEntity(), [this](const InventoryConsumableChange& change) {
        if (cost.BuyType == BuyType::Currency && IsCurrencyType(change.Type)) Refresh();
    });
    Refresh();
}

void BuyButton::OnEnabled() {
    The<IapService>().Initialized.Connect(WhileOn, [this] { Refresh(); });
    Refresh();
}

void BuyButton::Setup(BuyCost price, std::string location) {
    cost = std::move(price);
    place = std::move(location);
    isSetUp = true;
    // Retries the store connection in case the device was offline at start-up.
    if (cost.BuyType == BuyType::IAP) The<IapService>().Initialize().Forget();
    Refresh();
}

void BuyButton::ShowPrice() {
    const IapService& store = The<IapService>();
    IsVideo = cost.BuyType == BuyType::Rv;
    std::string icon;
    switch (cost.BuyType) {
        case BuyType::Free:
            Look = "plain";
            Price = SaysFree ? "@Shop.Free" : "@Shop.Buy";
            break;
        case BuyType::Rv:
            Look = "joy";
            Price = "@Shop.Free";
            break;
        case BuyType::Currency:
            Look = CanBuy() ? "plain" : "short";
            Price = "@Shop.Buy";
            // Without a currency or with an amount below 1 there is no number to show, so the
            // label stays "Buy" without an icon, and Buy ignores the tap.
            if (!cost.CurrencyData || cost.CurrencyAmount < 1) break;
            icon = cost.CurrencyData->Icon.Key;
            Price = HasWayToMoreCurrency() && !CanBuy() ? "@Shop.GetMore" : std::to_string(cost.CurrencyAmount);
            break;
        case BuyType::IAP:
            Look = "buy";
            // Stays as the label until the store is initialized, when the Initialized signal leads
            // back here through Refresh.
            Price = "@Shop.NoInternet";
            if (store.IsInitialized() && cost.IapProduct) Price = store.GetProductPrice(*cost.IapProduct);
            break;
    }
    Icon = std::move(icon);
}

bool BuyButton::CanBuy() const {
    if (!isSetUp) return false;
    if (cost.BuyType == BuyType::IAP) return The<IapService>().IsInitialized();
    if (cost.BuyType != BuyType::Currency) return true;
    return cost.CurrencyData && HeldAmount(cost.CurrencyData->Type) >= cost.CurrencyAmount;
}

void BuyButton::Refresh() {
    if (isSetUp) ShowPrice();
    // A currency button that the player cannot afford stays enabled if a tap can lead to more
    // currency. With 99 held and a price of 100, CanBuy is false and OffersMoreCurrency alone
    // decides.
    SetInteractable(CanBuy() || (isSetUp && cost.BuyType == BuyType::Currency && HasWayToMoreCurrency()));
}

void BuyButton::SetInteractable(bool isInteractable) {
    // While blocked, requests are dropped and not remembered, so whoever lifts the block has to
    // call Refresh.
    if (isBlocked) return;
    Root().SetEnabled(isInteractable);
    InteractableChanged.Raise();
}

void BuyButton::Buy() {
    if (!isSetUp) return logger.Error("BuyButton: BuyCost is null");
    switch (cost.BuyType) {
        case BuyType::Free:
            return Succeed();
        case BuyType::Rv:
            SetInteractable(false);
            // OnVideoRewarded is handed over separately from the button's own callback, so the
            // reward does not depend on the button. The callback enables the button again for a
            // video that was not earned; after an earned one, Succeed disables it once more.
            return PayForVideo(*this, GetAdCallParameters("BuyButton", place), {}, OnVideoRewarded,
                               [](BuyButton& button, bool isEarned) {
                                   if (!button.LinkedEntity()) return;
                                   button.SetInteractable(true);
                                   if (isEarned) button.Succeed();
                               });
        case BuyType::Currency:
            if (!cost.CurrencyData || cost.CurrencyAmount < 1) return;
            if (!CanBuy()) {
                if (cost.NotEnoughCurrencyPopupAssetRef) CreateGamePopup(cost.NotEnoughCurrencyPopupAssetRef.Key);
                return NotEnoughCurrency.Raise();
            }
            // The price is taken before Bought is raised, so listeners that grant the goods
            // already see the reduced balance.
            RemoveConsumable(cost.CurrencyData->Type, cost.CurrencyAmount, place);
            return Succeed();
        case BuyType::IAP:
            if (cost.IapProduct) BuyInStore(WhileLinked).Forget();
    }
}

// The goods are granted by GrantPurchasesSystem, because this button may be gone by then.
Task<> BuyButton::BuyInStore(Scope&) {
    const TransactionResult result = co_await The<IapService>().PurchaseProduct(*cost.IapProduct, {place});
    if (!result.Success) co_return logger.Warn("BuyButton: Buy IAP failure. {}", result.Message);
    Bought.Raise();
}

void BuyButton::Succeed() {
    // This has to come before isBlocked is set, because SetInteractable does nothing while the
    // button is blocked. For the same reason the timer clears the flag before it refreshes.
    SetInteractable(false);
    isBlocked = true;
    Later(WhileLinked, BlockedSeconds, [this] {
        isBlocked = false;
        Refresh();
    });
    Bought.Raise();
}
