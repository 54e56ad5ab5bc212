/*
 * Keeps the saved list of purchases, totals their value, and grants the payments that the store
 * reports. Load copies the saved list into the game context, where the queries and predicates read
 * it. Each time the store signals a granted item, RegisterPurchase appends it to the list and
 * marks the cached total as outdated. GrantPayment decides what a paid transaction brings: the
 * product, coins in its place, or both.
 */
#include "game/economy/purchases/iap_history.h"

#include "app/config/config.h"
#include "app/data/persistent.h"
#include "base/core/log.h"
#include "ecs/contexts.h"
#include "game/economy/coins/coins_service.h"
#include "game/economy/currencies/currencies_service.h"
#include "game/economy/map_purchases/map_purchases.h"
#include "game/economy/no_ads/no_ads_products.h"
#include "game/economy/no_ads/no_ads_service.h"
#include "game/economy/products/products.h"
#include "game/model/products/product_data.h"
#include "game/model/products/shop_config.h"
#include "services/ads/ad_service.h"
#include "services/purchases/iap_service.h"
#include "ui/system_popups/purchase_popups.h"
#include "ui/texts/localization.h"

template <class F>
void Fields(F& f, PurchasedIapHistoryData& p) {
    f("StoreId", p.StoreId);
    f("Date", p.Date);
}
template <class F>
void Fields(F& f, IapHistoryUserData& h) {
    f("Purchases", h.Purchases);
}

static const Logger logger{"IapHistory"};

static const Persistent<IapHistoryUserData> SavedHistory{"Game.Trovara.IapHistory"};

using TotalCache = IapHistoryTotalPurchasedPaymentValueCache;

void IapHistoryService::Load() { Game().Replace(SavedHistory.Get()); }

// Needs the history in the context, so Load must have run.
void IapHistoryService::RegisterPurchase(std::string storeId) {
    GameContext& game = Game();
    IapHistoryUserData history = game.Get<IapHistoryUserData>();
    history.Purchases.push_back({std::move(storeId), The<Clock>().UtcNow()});
    // Saved before the next line moves the history away; the other order would save an emptied
    // list.
    SavedHistory.Set(history);
    game.Replace(std::move(history));
    // A cached total is marked and not recalculated, since the store may not be ready now. Without
    // a cache there is nothing to mark.
    if (const TotalCache* cache = game.Find<TotalCache>()) game.Replace(TotalCache{cache->Value, true});
}

bool IapHistoryService::HasPurchasedAny() {
    const IapHistoryUserData* history = Game().Find<IapHistoryUserData>();
    // Disabled ads count as a purchase even if the list is empty, but not before the history is
    // loaded.
    return history && (!history->Purchases.empty() || AreAdsDisabled());
}

std::optional<float> IapHistoryService::TryGetTotalPurchasedPaymentValue() {
    GameContext& game = Game();
    const IapService& store = The<IapService>();
    // Prices come from the store, so before its initialisation there is no total, and none is
    // cached.
    if (!store.IsInitialized()) return std::nullopt;
    if (const TotalCache* cache = game.Find<TotalCache>(); cache && !cache->Dirty) return cache->Value;
    if (!game.Has<IapHistoryUserData>()) {
        logger.Warn("IapHistoryUserData is null");
        return std::nullopt;
    }

    float total = 0;
    for (const PurchasedIapHistoryData& purchase : game.Get<IapHistoryUserData>().Purchases) {
        if (purchase.StoreId.empty()) continue;
        const StoreProduct* product = store.Adapter.GetProductWithId(purchase.StoreId);
        // Counts the price listed now, not the one paid then. Products that the store no longer
        // knows add nothing: 4.99, 2.99 and an unknown one give 7.98.
        if (product) total += static_cast<float>(product->Price);
    }
    game.Replace(TotalCache{total});
    return total;
}

Predicate HasPurchasedAnyIapPredicate() { return {"HasPurchasedAnyIapPredicate", IapHistoryService::HasPurchasedAny}; }

Predicate HasTotalPurchasedPaymentValueOverThresholdPredicate(float threshold) {
    return {"HasTotalPurchasedPaymentValueOverThresholdPredicate",
            [threshold] { return IapHistoryService::TryGetTotalPurchasedPaymentValue() > threshold; },
            [threshold]() -> std::string {
                const std::optional<float> total = IapHistoryService::TryGetTotalPurchasedPaymentValue();
                if (!total) return "Could not get total purchased payment value";
                return fmt::format("Current: {}. Threshold: {}", *total, threshold);
            }};
}

namespace {

struct InitializeIapHistorySystem {
    void Initialise() { IapHistoryService::Load(); }
};

// Follows the grant and not the request, which may be of an earlier run.
class PurchaseSuccessReactiveSystem {
public:
    void Initialise(IapService& store) {
        grants = store.ItemGranted.Connect([](const IapItem& item) {
            logger.Info("Acquired {}", Localized(item.ItemName));
            IapHistoryService::RegisterPurchase(item.StoreId());
        });
    }
    // Ends the connection, so that no purchase is registered after the teardown.
    void TearDown() { grants.Stop(); }

private:
    Connection grants;
};

void PayCoinsForLatePayment(const ProductData& product, std::string_view explanation) {
    const int coins = Config<ShopConfig>().LatePaymentCoins;
    The<CurrenciesService>().CollectCurrency(coins, MainCurrency(), CoinTransaction("store"));
    ShowPurchaseSuccess(FormatText(Localized(explanation), {std::int64_t{coins}}), "@" + product.ItemName);
}

// The store may report a payment long after the order. The player may own the product by then, and gets coins in its
// place, unless the purchase is only being restored. Tickets of an event that has ended are kept for its return, and
// coins are added.
void GrantPayment(const ProductData& product, bool isRestored) {
    const auto* map = dynamic_cast<const MapProductData*>(&product);
    const bool opensMoreMaps = map && map->OpensMoreMaps();
    // A player who has reached a world may buy it for its night map.
    const bool isWanted = opensMoreMaps && IsPurchaseInSight();
    // A map that is wanted for its further maps counts as not owned, so it is granted without
    // compensation. Otherwise a product that would add no more days without ads counts as owned
    // too.
    const bool isOwned = !isWanted && (IsProductGranted(product) || NoAdsService::BringsNoMoreDays(product));
    // The display condition is read just for seasonal products, which must therefore have one.
    const bool isEventOver = product.IsProductSeasonalEvent() && !product.DisplayConditionData->IsDisplayed();
    const bool hasMoreToGive = product.Rewards.size() > 1 || opensMoreMaps;  // only the first reward can be owned
    if (isOwned && !isRestored) {
        PayCoinsForLatePayment(product, hasMoreToGive ? "Iap.PartlyOwned" : "Iap.AlreadyOwned");
    }
    if (isEventOver) PayCoinsForLatePayment(product, "Iap.EventOver");
    if (!isOwned || hasMoreToGive) Grant(product);
}

// On a new installation the save knows of no purchase, but the store does.
bool Replaces(const ProductData& owned, const ProductData& wanted) {
    if (dynamic_cast<const NoAdsProductData*>(&owned)) {
        return dynamic_cast<const NoAdsProductData*>(&wanted) ||
               dynamic_cast<const RemoveAdsForXDaysProductData*>(&wanted);
    }
    const auto* ownedMap = dynamic_cast<const MapProductData*>(&owned);
    const auto* wantedMap = dynamic_cast<const MapProductData*>(&wanted);
    // The check for a world keeps two maps without one from matching through their null pointers.
    return ownedMap && wantedMap && ownedMap->World() && ownedMap->World() == wantedMap->World();
}

// It first executes when all features are initialised, so the starting coins cannot overwrite a grant.
struct GrantPurchasesSystem {
    void Initialise(IapService& store) {
        store.Replaces = [](const IapItem& owned, const IapItem& wanted) {
            // The casts rely on the store's items being ProductData.
            return Replaces(static_cast<const ProductData&>(owned), static_cast<const ProductData&>(wanted));
        };
    }
    void Execute(IapService& store) {
        store.GrantPaidTransactions([](const IapItem& item, const PaidTransaction& transaction) {
            // A transaction that was finished before is a restored one and earns no coins for
            // being owned already.
            GrantPayment(static_cast<const ProductData&>(item), transaction.WasFinished);
        });
    }
};

}  // namespace

// The order matters: the history is loaded and the listener connected before GrantPurchasesSystem
// executes, so its grants find a list to be added to.
IapHistoryFeature::IapHistoryFeature() : Feature("IapHistoryFeature") {
    Add<InitializeIapHistorySystem>();
    Add<PurchaseSuccessReactiveSystem>();
    Add<GrantPurchasesSystem>();
}
