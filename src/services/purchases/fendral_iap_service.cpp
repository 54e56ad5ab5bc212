/*
 * Wraps the purchase of the base service in an overlay that the player can dismiss, and reports
 * its start and end to tracking. PurchaseProduct connects if necessary and then calls Order, which
 * notes the funnel id and trigger before handing over to IapService. The base calls back
 * OnPurchaseSucceed or OnPurchaseFailed, and EndData joins their result with those two notes.
 * CreateIapService has to run before InitIapService, which keeps trying to connect in the
 * background.
 */
#include "services/purchases/fendral_iap_service.h"

#include "app/config/config.h"
#include "app/config/service_config.h"
#include "app/hub/app_paused_service.h"
#include "app/loading/loader.h"
#include "base/core/log.h"
#include "base/math/random.h"
#include "engine/store/store.h"
#include "services/lifetime_value/lifetime_value.h"
#include "services/publisher/adapters/lifetime_value_adapter.h"
#include "services/purchases/billing_on_desk.h"
#include "ui/system_popups/purchase_popups.h"

static const Logger logger{"FendralIapService"};

constexpr int FunnelIdLength = 16;
constexpr double RetrySeconds = 3;

// Dismissal ends only the wait: the task itself runs on, and the caller tells the cases apart by
// IsRunning. The task is captured by reference and must outlive the wait.
template <class T>
static auto EndsOrIsDismissed(const Task<T>& task) {
    return Until([&task] { return !task.IsRunning() || !The<AppContext>().Has<AsyncLoading>(); });
}

Task<TransactionResult> FendralIapService::PurchaseProduct(const IapItem& item, PurchaseTrigger trigger) {
    return PurchaseBehindOverlay(Life, item, std::move(trigger));
}

Task<TransactionResult> FendralIapService::PurchaseBehindOverlay(Scope&, const IapItem& item, PurchaseTrigger trigger) {
    if (The<AppPausedService>().IsPurchasing) co_return {.Item = &item, .Message = "existing_purchase_pending"};

    // A grant has to be saved before its payment is acknowledged, so no order is started while the
    // store of saved data is refused.
    if (The<Store>().IsRefused()) {
        ShowPurchaseFailed("not_saved", PopupMode::Enabled);
        co_return {.Item = &item, .Message = "not_saved"};
    }

    // An optional, so that the overlay can be taken down before this coroutine ends.
    std::optional<Purchasing> overlay(std::in_place);
    const Task<IapInitializationResult> connection = Initialize();
    co_await EndsOrIsDismissed(connection);
    // The store's sheet must not appear later, over a player who has given up waiting for it.
    if (connection.IsRunning()) co_return {.Item = &item, .Message = "user_cancelled"};

    TransactionResult result{.Item = &item, .Message = "store_initialization_failed"};
    if (IsInitialized()) {
        const Task<TransactionResult> order = Order(item, std::move(trigger));
        // Dismissing the overlay does not cancel an order that is under way. The overlay goes, but
        // the result is still awaited below, so a later failure still gets its popup.
        co_await EndsOrIsDismissed(order);
        overlay.reset();
        result = co_await order;
    }
    // Covers the path on which the connection failed. After an order the overlay is gone already
    // and this does nothing.
    overlay.reset();
    if (!result.Success) ShowPurchaseFailed(result.Message, item.FailPopupMode);
    co_return result;
}

Task<TransactionResult> FendralIapService::Order(const IapItem& item, PurchaseTrigger trigger) {
    // A generator of its own, so that a purchase changes no other random number.
    funnelId = RandomService(static_cast<int>(Ticks(The<Clock>().UtcNow()) % INT32_MAX)).Text(FunnelIdLength);
    // Kept as a copy, because the parameter is moved away below while EndData needs the entry
    // point when the purchase ends.
    latestTrigger = trigger;
    if (const StoreProduct* product = GetProduct(item)) {
        IapTracking.TrackPurchaseStart(
            {product->Id, product->Price, product->CurrencyCode, funnelId, trigger.EntryPoint});
    }
    // The call names the base class on purpose: an unqualified one would reach the override and
    // start another purchase behind an overlay.
    return IapService::PurchaseProduct(item, std::move(trigger));
}

// Without a purchase request in this run there is no trigger, so a payment that arrives then is
// tracked under "restoration" with an empty funnel id.
PurchaseEndTrackingData FendralIapService::EndData(const PurchaseResult& result) const {
    const StoreProduct& product = result.Product;
    return {{product.Id, product.Price, product.CurrencyCode, funnelId,
             latestTrigger ? latestTrigger->EntryPoint : "restoration"},
            result.IsRestorePurchase,
            result.TransactionId,
            result.Message,
            result.FailureDetails};
}

void FendralIapService::OnPurchaseSucceed(const PurchaseResult& result) {
    IapTracking.TrackPurchaseComplete(EndData(result));
    // A transaction that was acknowledged before brings no new money, so it is tracked but adds
    // nothing to the lifetime value. A payment left over from an earlier run has WasFinished false
    // and does count, although IsRestorePurchase is true.
    if (result.WasFinished) return;
    const auto price = static_cast<float>(result.Product.Price);
    if (auto* publisher = Maybe<TemblaOrrivantManager>()) publisher->LogIapLtv(price);
    if (LtvService* ltv = Maybe<LtvService>()) {
        ltv->IncreaseIapLtv(price);
        TrackLtv(*ltv);
    }
}

void FendralIapService::OnPurchaseFailed(const PurchaseResult& result) {
    IapService::OnPurchaseFailed(result);
    IapTracking.TrackPurchaseFailed(EndData(result));
}

Task<> FendralIapService::Restore(Scope& scope) {
    bool isRestored = false;
    {
        const LoadingOverlay overlay{{.IsCancelable = true}};
        if ((co_await Initialize()).Success) {
            logger.Info("Starting purchase restoration.");
            // The result tells whether the store answered, not whether anything was granted. What
            // it reports is granted later, by GrantPaidTransactions.
            isRestored = co_await The<Billing>().Restore(scope);
        } else {
            logger.Warn("Couldn't initialize Iap Service.");
        }
    }
    // The block above has ended, so the overlay is down before the closing popup appears.
    if (isRestored) {
        logger.Info("Purchase restoration succeed.");
    } else {
        logger.Warn("Purchase restoration failed.");
    }
    ShowRestorationEnd(isRestored);
}

// Takes the currency of the first configured item to stand for all. An empty list or a product
// that the store does not know gives an empty string.
std::string FendralIapService::GetIsoCurrencyCode() const {
    const std::vector<AssetRef<IapItem>>& list = Config<IapConfig>().Items;
    const StoreProduct* const first = list.empty() ? nullptr : GetProduct(*list.front());
    return first ? first->CurrencyCode : "";
}

double FendralIapService::GetProductPriceInUsDollars(const IapItem& item) const {
    if (const StoreProduct* product = GetProduct(item)) return product->Price;
    logger.Warn("GetProductPriceInUsDollars: cannot find product with Id: {}", item.StoreId());
    return 0;
}

void CreateIapService(Loading& loading) {
    // The store is made first, so that it exists when the items are registered below.
    loading.Make<BillingOnDesk, Billing>();
    const ServiceConfig& config = Config<ServiceConfig>();
    FendralIapService& service = The<FendralIapService>();
    service.IapTracking = {config.IapStoreCommission, config.TallyPurchase, config.TallyPurchaseFailed};
    service.RegisterProducts(Config<IapConfig>().Items);
}

// Waits three seconds of real time after each failed attempt and ends with the first success.
static Task<> ConnectUntilItSucceeds(Scope&) {
    while (!(co_await The<IapService>().Initialize()).Success) co_await Seconds(RetrySeconds, Time::Real);
}

void InitIapService(Loading& loading) { ConnectUntilItSucceeds(loading.Life).Forget(); }
