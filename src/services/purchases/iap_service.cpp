/*
 * Runs a purchase in two halves that meet in the map of requests. Purchase places the order and
 * waits there under its transaction id; GrantPaidTransactions, called by the game, hands the paid
 * item over and gives the answer. Until the game makes that call, a purchase that the store took
 * does not end. Granted ids are kept in the saved data, and a payment is acknowledged only after
 * that data has been written, so an interruption between the steps leads to a repeated delivery,
 * not to a lost or doubled item.
 */
#include "services/purchases/iap_service.h"

#include <algorithm>

#include "app/data/persistent.h"
#include "app/device/reachability_service.h"
#include "base/core/log.h"
#include "engine/store/store.h"

static const Logger logger{"IapService"};

// The ids of granted transactions. Under another key the list would start empty, and a payment
// that is delivered again would be granted again.
static const Persistent<std::vector<std::string>> GrantedTransactions{"Game.Trovara.Iap.GrantedTransactions"};

void IapService::RegisterProduct(const IapItem& item) {
    if (item.Id.empty()) Fail<ArgumentError>("Item has empty or null Id.");
    // A repeated id leaves the first item registered, and the adapter never hears of the second.
    if (!items.emplace(item.StoreId(), &item).second) Fail<ArgumentError>("two items have the id '{}'", item.StoreId());
    Adapter.RegisterProduct(item);
}

void IapService::RegisterProducts(std::span<const AssetRef<IapItem>> list) {
    for (const AssetRef<IapItem>& item : list) RegisterProduct(*item);
}

const IapItem* IapService::FindItem(std::string_view storeId) const {
    const auto found = items.find(storeId);
    return found == items.end() ? nullptr : found->second;
}

Task<IapInitializationResult> IapService::Initialize() { return AwaitAttempt(Life); }

Task<IapInitializationResult> IapService::AwaitAttempt(Scope& scope) {
    // Only one attempt runs at a time, and later callers wait for the one held in the member.
    // After a success no new attempt starts, even if the network is lost later.
    if (!lastAttempt.Success && !attempt.IsRunning()) attempt = Attempt(scope);
    co_await Until([this] { return !attempt.IsRunning(); });
    if (lastAttempt.Success) {
        isInitialized = true;
        // Raised for each caller that finds the service connected, not once per run, so handlers
        // must bear repetition.
        Initialized.Raise();
    }
    co_return lastAttempt;
}

Task<> IapService::Attempt(Scope& scope) {
    IapInitializationResult result{.Success = true};
    if (!co_await ReachabilityService::IsOnline(scope)) {
        result = {.Error = "Reachability service returns state as `Offline`"};
    } else if (!(co_await Adapter.Initialize(scope)).Success) {
        result = {.Error = "StageStoreAdapter failed to initialize."};
    }
    // Playing offline is normal, and the attempts repeat for as long as it lasts.
    if (!result.Success && result.Error != lastAttempt.Error) logger.Warn("{}", result.Error);
    // Replaced only after the comparison above, which needs the previous error: ten failures in a
    // row for the same reason give one warning.
    lastAttempt = std::move(result);
}

const StoreProduct* IapService::GetProduct(const IapItem& item) const {
    return Adapter.GetProductWithId(item.StoreId());
}

std::string IapService::GetProductPrice(const IapItem& item) const {
    if (const StoreProduct* product = GetProduct(item)) return product->PriceText;
    logger.Warn("GetProductPrice: cannot find product with Id: {}", item.StoreId());
    return std::string(UnknownPrice);
}

Task<TransactionResult> IapService::PurchaseProduct(const IapItem& item, PurchaseTrigger) {
    return Purchase(Life, item);
}

// The wanted item itself is skipped, because the store refuses that case on its own. Without a
// Replaces function nothing is held back here.
bool IapService::OwnsAnotherInPlaceOf(const IapItem& wanted) const {
    return Replaces && std::ranges::any_of(items, [&](const auto& each) {
               const auto& [storeId, item] = each;
               return item != &wanted && The<Billing>().Owns(storeId) && Replaces(*item, wanted);
           });
}

Task<TransactionResult> IapService::Purchase(Scope& scope, const IapItem& item) {
    TransactionResult result{.Item = &item, .Message = "invalid_product"};
    // An unregistered item ends here without PurchaseCompleted. A registered one that the store
    // does not list keeps "invalid_product" too, but does raise the signal.
    if (!FindItem(item.StoreId())) co_return result;

    if (const StoreProduct* product = GetProduct(item)) {
        // Prepared as a refusal with no transaction id. If the player owns a replacement, the
        // store is not asked and this goes straight to the branch for failures.
        PurchaseResult order{.Product = *product,
                             .Message = "duplicate_transaction",
                             .FailureReason = PurchaseFailureReason::DuplicateTransaction};
        if (!OwnsAnotherInPlaceOf(item)) order = co_await Adapter.PurchaseItem(scope, *product);
        if (order.TransactionId.empty()) {
            OnPurchaseFailed(order);
            result.Message = order.Message;
        } else {
            // Creates the entry that GrantPaidTransactions looks for, and waits as long as the
            // payment takes, which may be long for a deferred one. A std::map does not move its
            // elements, so the awaited answer stays in place while other requests come and go.
            result.Success = co_await requests[order.TransactionId].Asked();
            result.Message = result.Success ? "success" : "unknown";
            requests.erase(order.TransactionId);
        }
    }
    PurchaseCompleted.Raise(result);
    co_return result;
}

void IapService::OnPurchaseFailed(const PurchaseResult& result) {
    logger.Warn("Purchase failed on product with id {}: {} {}", result.Product.Id, result.Message,
                result.FailureDetails);
}

void IapService::GrantPaidTransactions(GrantItem grant, const IapItem* only) {
    // Deliver needs the store's products, so payments are left with the adapter until the service
    // is initialised.
    if (!Adapter.HasPaidTransactions() || !isInitialized) return;
    const auto product = only ? std::optional(only->StoreId()) : std::nullopt;
    for (const PaidTransaction& transaction : Adapter.TakePaidTransactions(product)) {
        // A transaction that cannot be granted stays unfinished, so the store delivers it again in the next run.
        bool isGranted = false;
        Guarded(logger, "granting a purchase", [&] { isGranted = Deliver(transaction, grant); });
        if (isGranted) AcknowledgeOnceSaved(Life, transaction.Id).Forget();
        // Payments from an earlier run and restored ones have no request waiting, and then nobody
        // needs an answer.
        if (const auto request = requests.find(transaction.Id); request != requests.end()) {
            request->second.Give(isGranted);
        }
    }
}

bool IapService::Deliver(const PaidTransaction& transaction, GrantItem grant) {
    std::vector<std::string> granted = GrantedTransactions.Get();
    // Returns true so that the transaction is acknowledged again. This happens when a run ended
    // after the save but before the acknowledgement: the next connection delivers the payment once
    // more, and only the second step is repeated.
    if (std::ranges::find(granted, transaction.Id) != granted.end()) return true;

    const IapItem* const item = FindItem(transaction.ProductId);
    const StoreProduct* const product = item ? GetProduct(*item) : nullptr;
    if (!product) {
        logger.Error("Purchase succeeded on a product that is not registered. Id: {}", transaction.ProductId);
        return false;
    }

    const bool isRestore = !requests.contains(transaction.Id);
    logger.Info("Granting item {}{}", product->Id, isRestore ? " (restored)" : "");
    // The grant and its record follow each other without a wait, so no save can come between them.
    // If the grant throws, the id is not recorded and the item can be granted at a later delivery.
    grant(*item, transaction);
    granted.push_back(transaction.Id);
    GrantedTransactions.Set(granted);

    ItemGranted.Raise(*item);
    // Guarded separately, so that an error in tracking does not make a completed grant count as
    // failed.
    Guarded(logger, "tracking a purchase", [&] {
        OnPurchaseSucceed({.Product = *product,
                           .TransactionId = transaction.Id,
                           .Message = "success",
                           .IsRestorePurchase = isRestore,
                           .WasFinished = transaction.WasFinished});
    });
    return true;
}

// Saving has to come before Acknowledge. In the reverse order, a crash in between would leave a
// payment that the store no longer reports and an item that was never saved. The id is taken by
// value because this task outlives the loop that starts it.
Task<> IapService::AcknowledgeOnceSaved(Scope& scope, std::string transactionId) {
    co_await Turn();  // until the rest of this frame's systems have written what follows from the grant
    co_await The<Store>().SaveAndWait(scope);
    GrantSaved.Raise();
    The<Billing>().Acknowledge(transactionId);
}
