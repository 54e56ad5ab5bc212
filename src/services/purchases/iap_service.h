// In-app purchases:
//
//   The<IapService>().PurchaseProduct(*Config<IapConfig>().NoAds, {"settings_menu"}).Forget();
//
// The caller grants nothing, because it may be gone when the store reports the payment. The game calls
// GrantPaidTransactions instead. README.md tells why a purchase is neither lost nor granted twice.
#pragma once

#include <functional>
#include <map>
#include <span>
#include <string>

#include "app/config/iap_config.h"
#include "services/purchases/stage_store_adapter.h"

struct PurchaseTrigger {
    std::string EntryPoint;  // the screen or feature in which the purchase starts
};

struct TransactionResult {
    const IapItem* Item = nullptr;
    bool Success = false;
    std::string Message = {};  // "success", "user_cancelled", "store_initialization_failed" ...
};

struct IapInitializationResult {
    bool Success = false;
    std::string Error = {};
};

constexpr std::string_view UnknownPrice = "$??\?";

class IapService {
public:
    virtual ~IapService() = default;

    // The item must outlive the service. Fails for an empty or repeated id.
    void RegisterProduct(const IapItem& item);
    void RegisterProducts(std::span<const AssetRef<IapItem>> list);
    const IapItem* FindItem(std::string_view storeId) const;

    // Callers share the attempt that is under way. After a failed one, the next call starts another.
    Task<IapInitializationResult> Initialize();
    bool IsInitialized() const { return isInitialized; }
    Signal<> Initialized;  // prices are available from then on

    const StoreProduct* GetProduct(const IapItem& item) const;  // null if the store lacks it or is not initialised
    std::string GetProductPrice(const IapItem& item) const;     // or UnknownPrice
    StageStoreAdapter Adapter;

    // Ends when the item has been granted or the purchase has failed.
    virtual Task<TransactionResult> PurchaseProduct(const IapItem& item, PurchaseTrigger trigger);
    // Whether `owned` gives for good what the player would pay for with `wanted`. The game sets it. The store itself
    // refuses only to sell the same item twice.
    std::function<bool(const IapItem& owned, const IapItem& wanted)> Replaces;
    Signal<const TransactionResult&> PurchaseCompleted;  // once for each request that reached the store

    using GrantItem = void (*)(const IapItem&, const PaidTransaction&);
    // Hands each paid transaction to `grant`, unless the saved data says that it was granted before. The game calls
    // this at the start of its frame, so that everything that follows from the grant is in the same save. With `only`,
    // transactions of other items wait for the game that sells these.
    void GrantPaidTransactions(GrantItem grant, const IapItem* only = nullptr);
    // Raised after each grant, also of a transaction from an earlier run or a restored one.
    Signal<const IapItem&> ItemGranted;
    Signal<> GrantSaved;  // the grant is on the disk, and the store is about to be told

    Scope Life{"purchases"};

protected:
    virtual void OnPurchaseSucceed(const PurchaseResult&) {}
    virtual void OnPurchaseFailed(const PurchaseResult& result);

private:
    Task<> Attempt(Scope& scope);
    Task<IapInitializationResult> AwaitAttempt(Scope& scope);
    Task<TransactionResult> Purchase(Scope& scope, const IapItem& item);
    bool OwnsAnotherInPlaceOf(const IapItem& wanted) const;
    bool Deliver(const PaidTransaction& transaction, GrantItem grant);
    Task<> AcknowledgeOnceSaved(Scope& scope, std::string transactionId);

    std::map<std::string, const IapItem*, std::less<>> items;  // by their ids in the store
    std::map<std::string, Answer<bool>> requests;              // those that wait for their grant, by transaction id
    Task<> attempt;
    IapInitializationResult lastAttempt;
    bool isInitialized = false;
};
