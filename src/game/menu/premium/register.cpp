/*
 * Adds the premium map views to the registry, together with a state print named "premium" and a
 * page of cheats. The print and the cheats both work on the one map that MapInFocus picks. They
 * keep no state of their own: each value is read from the premium map, inventory and purchase
 * services when it is asked for, and each cheat changes the game through those services.
 */
#include "game/menu/premium/register.h"

#include "app/debug/debug_page.h"
#include "app/startup/registry.h"
#include "base/core/enums.h"
#include "base/records/json.h"
#include "game/boosters/pickups/spawn_records.h"
#include "game/economy/all_maps_access/all_maps_access.h"
#include "game/economy/inventory/inventory.h"
#include "game/economy/map_purchases/map_purchases.h"
#include "game/economy/premium_maps/premium_map_service.h"
#include "game/menu/premium/premium_features.h"
#include "game/menu/premium/premium_views.h"
#include "game/model/menus/ui_slots.h"
#include "game/model/worlds/map_user_data.h"
#include "game/model/worlds/world_data.h"
#include "ui/texts/durations.h"

using namespace PremiumMapService;

namespace {

struct PremiumLine {
    bool Active = false, Unlocked = false, Sale = false;
    int Items = 0, Needed = 0, EndOfContentSeconds = 0, PassSeconds = 0;
    std::string Method, Product;
};

// The keys under which the members appear in the JSON of the "premium" print.
template <class F>
void Fields(F& f, PremiumLine& p) {
    f("active", p.Active);
    f("items", p.Items);
    f("needed", p.Needed);
    f("unlocked", p.Unlocked);
    f("method", p.Method);
    f("product", p.Product);
    f("sale", p.Sale);
    f("endOfContentSeconds", p.EndOfContentSeconds);
    f("passSeconds", p.PassSeconds);
}

// The map that is being unlocked, or else the last one.
const PremiumMapData* MapInFocus() {
    // Null only when there are no premium maps at all; testing for that first keeps back() away
    // from an empty list.
    const PremiumMapData* map = TryGetCurrentUnlockingInProgressPremiumMap();
    return map || PremiumMaps().empty() ? map : PremiumMaps().back();
}

// Without a premium map the line is still written, with the map's fields at their defaults, such
// as 0 items of 0 needed. Product also stays empty when the map has no active product.
std::string PrintPremium() {
    PremiumLine line{.Active = ArePremiumMapFeatureEnabledAndActive(),
                     .Sale = IsPremiumMapSaleActive(),
                     .EndOfContentSeconds = SecondsRoundedUp(EndOfContentService::TimeLeft()),
                     .PassSeconds = SecondsRoundedUp(AllMapAccessService::TimeLeft())};
    if (const PremiumMapData* map = MapInFocus()) {
        line.Unlocked = IsUnlocked(*map);
        line.Items = CurrentCollectedPremiumItems(*map);
        line.Needed = map->PremiumItemsRequiredToUnlock;
        line.Method = NameOf(GetMapPurchaseMethod(*map->WorldData));
        if (const AssetRef<ProductData> product = ActiveProductData(*map)) line.Product = product->Id;
    }
    return WriteJson(line);
}

// Replaces the running timer with a copy that has 3 seconds left and the same index and data, so
// the item that was due is the one that comes. Does nothing when no timer is running.
void SpawnItemSoon() {
    GameContext& game = Game();
    const auto* timer = game.Find<ConsumableCollectableSpawnTimer>();
    if (timer) game.Replace(ConsumableCollectableSpawnTimer{timer->IndexOnOrderedList, timer->Data, 3});
}

// Reaches the count by adding or removing the difference: from 2 items to 5 it adds 3, from 5 to 2
// it removes 3.
void SetItems(const PremiumMapData& map, int count) {
    const int missing = count - CurrentCollectedPremiumItems(map);
    (missing > 0 ? AddConsumable : RemoveConsumable)(map.PremiumItemCurrencyData->Type, std::abs(missing), "cheats");
}

// Clears the items, the purchase, the pending notification, the popups and the offer first. The
// spawn request and the slot refresh come last, so that they meet the map in its locked state.
void LockAgain(const PremiumMapData& map) {
    SetItems(map, 0);
    SetMapPurchased(*map.WorldData, MapPurchaseMethod::Unknown, false);
    saved::PremiumMapHasPendingNotifications[map.WorldData->Id].Set(false);
    ForgetPremiumMapPopups();
    EndOfContentService::ResetOffer();
    Game().Create(ConsumableCollectableStartSpawnTimerRequest{});
    RefreshUiSlots();
}

// The page is empty without a running game or a premium map. Its entries hold on to the map that
// was in focus when the page was made, even if the focus moves on later.
DebugPage PremiumMapCheats() {
    const PremiumMapData* map = Maybe<GameContext>() ? MapInFocus() : nullptr;
    if (!map) return {};
    return {"PremiumMaps",
            {
                {.Name = "Activate", .Run = ActivatePremiumMapFeature},
                {.Name = "Items",
                 .Value = {[map] { return CurrentCollectedPremiumItems(*map); },
                           [map](int count) { SetItems(*map, count); }}},
                {.Name = "Spawn item in 3 seconds", .Run = SpawnItemSoon, .ClosesPanel = true},
                {.Name = "Show purchase popup", .Run = [map] { ShowIapPopup(*map); }, .ClosesPanel = true},
                {.Name = "Unlock with battle pass", .Run = [map] { UnlockWithBattlePass(*map); }, .ClosesPanel = true},
                {.Name = "Lock again", .Run = [map] { LockAgain(*map); }},
            }};
}

}  // namespace

void RegisterPremiumMaps(Registry& registry) {
    registry.AddView<UILockProgressView>();
    // One class serves four templates, so it is registered once under each of their names.
    for (const char* form :
         {"UIPremiumMapInfoView", "PremiumMapBannerInfo", "PremiumMapCardInfo", "PremiumMapHudInfo"}) {
        registry.AddView<UIPremiumMapInfoView>(form);
    }
    registry.AddView<UIPremiumMapBannerUnlockableView>();
    registry.AddView<PremiumMapHomeBanner>();
    registry.AddView<UIPremiumMapBannerView>();
    registry.AddView<PremiumLevelGridElement>();
    registry.AddView<PremiumMapIapPopup>();
    registry.AddView<PremiumMapUnlockedPopup>();
    registry.AddPrint("premium", PrintPremium);
    registry.AddDebugPage(PremiumMapCheats);
}
