/*
 * Links the premium maps and the end-of-content offer to the home section, banners, popups,
 * pickups, clock and config. Enough finds activate the feature, a collected item raises
 * PremiumItemReceived and with it a banner, and a MapPurchased event leads to clean-up, a news
 * mark and the unlock popup. The sale system keeps PremiumMapSaleSpan in step with the config and
 * refreshes the slots when the sale starts or ends. Which unlocks and which sale have been shown
 * is kept in persistent values, so those popups are not repeated after a restart.
 */
#include "game/menu/premium/premium_features.h"

#include <algorithm>

#include "app/config/config.h"
#include "app/config/config_catalog.h"
#include "base/core/log.h"
#include "base/tasks/task.h"
#include "ecs/reactive.h"
#include "ecs/subscriptions.h"
#include "game/boosters/pickups/spawn_records.h"
#include "game/boosters/pickups/spawners.h"
#include "game/economy/automatic_popups/automatic_popups.h"
#include "game/economy/inventory_records.h"
#include "game/economy/map_purchases/map_purchases.h"
#include "game/economy/premium_maps/premium_map_service.h"
#include "game/economy/world_cards/level_tab_data.h"
#include "game/map/device_time/device_time.h"
#include "game/map/finds.h"
#include "game/map/item_records.h"
#include "game/map/map_records.h"
#include "game/map/pickup_records.h"
#include "game/model/menus/ui_slots.h"
#include "game/model/progression/game_mode_rules.h"
#include "game/model/progression/world_progress.h"
#include "game/model/worlds/map_user_data.h"
#include "game/model/worlds/world_data.h"
#include "ui/views/create_view.h"

using namespace PremiumMapService;

namespace {

const Logger logger{"PremiumMaps"};

const Persistent<bool> UnlockAnnounced{"Game.Trovara.PremiumMap.{0}.UnlockAnnounced"};  // world
// The last sale version whose popup was opened; a different version in the config makes the popup
// due again.
const Persistent<int> SaleVersionShown{"Game.Trovara.PremiumMap.SaleVersionShown"};

constexpr float BannerSeconds = 3;
constexpr double PickupFlightSeconds = 1.5;

const TrovaraPremiumMapsConfig& Settings() { return Config<TrovaraPremiumMapsConfig>(); }

// --- the Home page

HomeLevelTabSectionData PremiumSection() {
    HomeLevelTabSectionData section{.TabTitle = "PremiumMap.Section",
                                    .TabSprite{"premium-section"},
                                    .LevelsPanelTemplate = "PremiumLevelsPanel",
                                    .IsPremium = true};
    for (const PremiumMapData* map : PremiumMaps()) {
        // A locked map is left out unless its data lets it show while locked.
        if (!map->IsVisibleWhenLocked && !IsUnlocked(*map->WorldData)) continue;
        section.AddLevel(*map->WorldData, FindMode(GameMode::Classic), ProgressionType::Default);
    }
    return section;
}

// A world that is open already, by the pass for example, must not stay behind the section's lock.
std::optional<PageLock> PremiumSectionLock() {
    const bool hasOpenWorld = std::ranges::any_of(GetPremiumWorlds(), [](auto* world) { return IsUnlocked(*world); });
    // An empty result means no lock. A map for the banner is enough to open the section, even
    // before the feature is active.
    if (hasOpenWorld || ArePremiumMapFeatureEnabledAndActive() || PremiumMapForBanner()) return {};
    return LockedUntilFinds(Settings().PremiumMapsUnlockItemsCollected);
}

bool HasPremiumNews() {
    // The mark is set by OnPurchased and cleared when the world is played from its card, popup or
    // banner.
    return std::ranges::any_of(GetPremiumWorlds(), [](const WorldData* world) {
        return saved::PremiumMapHasPendingNotifications[world->Id].Get();
    });
}

struct PremiumMapsInitializeSystem {
    void Initialise() {
        CreateView("PremiumMap_ItemCollectedProgressPopup", OnCanvas{CanvasType::Game});
        for (const PremiumMapData* map : PremiumMaps()) {
            if (!map->UnlockWithPremiumItems) continue;
            SetPickupStartCondition(map->PremiumItemCurrencyData->Type, [map] {
                // Evaluated when the condition is asked, not here: pickups serve the one map now
                // being unlocked, and stop while a premium map is played.
                return ArePremiumMapFeatureEnabledAndActive() && TryGetCurrentUnlockingInProgressPremiumMap() == map &&
                       !IsUserPlayingAnyPremiumMap();
            });
        }
        AddHomeSection(
            {.Id = "Premium",
             .Order = 30,
             .Data = PremiumSection,
             .Rules = {.IsShown = ArePremiumMapsEnabled, .Lock = PremiumSectionLock, .HasNews = HasPremiumNews}});
        // IsShown takes the map pointer as a yes or no: without a map there is no banner.
        AddToSlot({.Slot = UiSlot::HomeBanner,
                   .Template = "PremiumMapHomeBanner",
                   .Order = 20,
                   .IsShown = PremiumMapForBanner});
    }
};

// --- items

struct PremiumMapUnlockFeatureSystem : Reactive {
    PremiumMapUnlockFeatureSystem() : Reactive(Added<TotalCollectedItemsInAllMaps>(), ActivateIfReached) {}

    static void ActivateIfReached(GameEntity holder) {
        const int finds = holder.Get<TotalCollectedItemsInAllMaps>().Value;
        // Reaching the number is enough: with 2 needed, 1 find does nothing and 2 activate the
        // feature. Later finds call again, which has no effect once it is active.
        if (ArePremiumMapsEnabled() && finds >= Settings().PremiumMapsUnlockItemsCollected) ActivatePremiumMapFeature();
    }
};

struct PremiumMapOnPremiumItemCollectedSystem : Reactive {
    PremiumMapOnPremiumItemCollectedSystem() : Reactive(Added<Collected>(), IsPickupFind, Announce) {}

    static void Announce(GameEntity pickup) {
        const PremiumMapData* map = GetPremiumMapFromCurrency(*pickup.Get<CollectableConsumable>().Data);
        if (!map) return;
        Game().Create(PremiumItemReceived{map->PremiumItemCurrencyData.Get(), PremiumItemReceivedReason::Collected});
    }
};

class PremiumMapBannerSystem {
public:
    void Initialise(GameContext& game) {
        listeners.On<Added<PremiumItemReceived>>(game, [this](const PremiumItemReceived& item) { SlideIn(item); });
    }

private:
    // A video's item flies to the banner, so a new banner replaces one that is about to leave.
    void SlideIn(const PremiumItemReceived& item) {
        const PremiumMapData* map = GetPremiumMapFromCurrency(*item.PremiumItemData);
        if (!map) return;
        for (const GameEntity old : Game().Group(All<UiBannerDuration, PremiumMap>())) RemoveFromSlot(old);
        // The PremiumMap on the banner tells its view which map to show, and lets the next SlideIn
        // find and remove it.
        SlideInBanner("UIPremiumMapBannerView", BannerSeconds).Add(PremiumMap{map});
    }

    Subscriptions listeners;
};

// --- unlocking

// The popup is owed until it has been opened, so that a kill right after the unlock does not lose it.
class PremiumMapUnlockedSystem {
public:
    void Initialise(GameContext& game) {
        listeners.On<Added<MapPurchased>>(game, [this](const MapPurchased& purchase) { OnPurchased(purchase); });
        listeners.On<Added<InventoryConsumableChange>>(game, [] { UnlockMapsWithCollectedItems(); });
        // Looks at the saved items once the user data is there, so an unlock that was missed,
        // through a kill for example, is made up for.
        The<UserData>().WhenLoaded(life, UnlockMapsWithCollectedItems);
        // The home popup and the delayed call in OnPurchased share Announce, whose persistent mark
        // keeps the popup from opening twice for one world.
        AddHomePopup(
            {.Template = "PremiumMapUnlockedPopup", .Kind = PopupKind::Result, .IsDue = Unannounced, .Open = Announce});
    }

private:
    void OnPurchased(const MapPurchased& purchase) {
        const PremiumMapData* map = GetPremiumMapOfWorld(*purchase.Map);
        if (!map) return;
        GameContext& game = Game();
        for (const GameEntity offer : game.Group(All<PremiumMapIAPPop>())) offer.Set<Destroyed>(true);
        for (const GameEntity pickup : GetCollectablePremiumItems()) {
            // Pickups already collected are left alone; the others have lost their purpose.
            if (!pickup.Has<Collected>()) pickup.Set<Destroyed>(true);
        }
        game.Create(ConsumableCollectableStartSpawnTimerRequest{});
        // Set before the slots are refreshed, so that what is redrawn can already show the news.
        saved::PremiumMapHasPendingNotifications[purchase.Map->Id].Set(true);
        RefreshUiSlots();
        // An unlock by items waits 1.5 seconds for the last one to land, other ways 0. If the app
        // ends in between, Unannounced still finds the map at the next start.
        Later(life, purchase.PurchaseMethod == MapPurchaseMethod::PremiumItems ? PickupFlightSeconds : 0, Announce);
    }

    static const PremiumMapData* Unannounced() {
        if (!ArePremiumMapsEnabled()) return nullptr;
        for (const PremiumMapData* map : PremiumMaps()) {
            // Gives the first such map; if two are unlocked at once, the second has its turn after
            // the first is marked.
            if (IsUnlocked(*map) && !UnlockAnnounced[map->WorldData->Id].Get()) return map;
        }
        return nullptr;
    }
    static void Announce() {
        const PremiumMapData* map = Unannounced();
        if (!map) return;
        // Marked before the popup is created, so another call cannot pick the same world.
        UnlockAnnounced[map->WorldData->Id].Set(true);
        CreateGamePopup("PremiumMapUnlockedPopup", PremiumMap{map},
                        PremiumMapUnlockMethod{GetMapPurchaseMethod(*map->WorldData)});
    }

    Subscriptions listeners;
    Scope life{"premium map unlocks"};
};

// --- offers

class PremiumMapSaleSystem : public Reactive {
public:
    PremiumMapSaleSystem() : Reactive(Added<DeviceTimeMinutes>(), [this](GameEntity) { FollowClock(); }) {}

    void Initialise() {
        // A changed config replaces the sale without a restart; other config names are ignored.
        The<ConfigCatalog>().Changed.Connect(life, [this](std::string_view name) {
            if (name != "TrovaraPremiumMaps") return;
            ReadSpan();
            RefreshUiSlots();
        });
        ReadSpan();
        AddHomePopup(
            {.Template = "PremiumMapIapPopup", .Kind = PopupKind::Offer, .IsDue = IsPopupDue, .Open = OpenPopup});
    }

private:
    void ReadSpan() {
        GameContext& game = Game();
        const TrovaraPremiumMapsConfig& config = Settings();
        // The old span goes first, so a version of 0 or less, or an unreadable date, ends the sale
        // instead of leaving the old one.
        game.RemoveIfPresent<PremiumMapSaleSpan>();
        if (config.PremiumMapsSaleVersion <= 0) return;
        PremiumMapSaleSpan span;
        if (FromText(config.PremiumMapsSaleStart, span.Start) && FromText(config.PremiumMapsSaleEnd, span.End)) {
            game.Replace(span);
            return;
        }
        const std::string dates = fmt::format("'{}' to '{}'", config.PremiumMapsSaleStart, config.PremiumMapsSaleEnd);
        // The same pair of dates is reported once in a row, however often the config is read.
        if (std::exchange(reportedDates, dates) != dates) logger.Error("no sale: its dates {} cannot be read", dates);
    }

    void FollowClock() {
        const bool isActive = IsPremiumMapSaleActive();
        // The clock ticks on, but the slots need a refresh just when the sale starts or ends.
        if (std::exchange(wasActive, isActive) != isActive) RefreshUiSlots();
    }

    static bool IsPopupDue() {
        if (!IsPremiumMapSaleActive() || SaleVersionShown.Get() == Settings().PremiumMapsSaleVersion) return false;
        const PremiumMapData* map = PremiumMapForBanner();
        return map && map->UnlockWithIAP;
    }
    static void OpenPopup() {
        // Stored on opening, so the popup of this version is not due again even if the player
        // closes it without buying.
        SaleVersionShown.Set(Settings().PremiumMapsSaleVersion);
        // Relies on IsPopupDue, which has found a map before this is called.
        ShowIapPopup(*PremiumMapForBanner(), true);
    }

    bool wasActive = false;
    std::string reportedDates;
    Scope life{"premium map sale"};
};

struct EndOfContentSystem : Reactive {
    EndOfContentSystem()
        : Reactive(Added<DeviceTimeMinutes>(), [](GameEntity) { EndOfContentService::ObserveClock(); }) {}

    void Initialise() {
        AddHomePopup({.Template = "EndOfContentPopup",
                      .Kind = PopupKind::Offer,
                      .IsDue = EndOfContentService::IsOfferDue,
                      .Open = Open});
    }

    static void Open() {
        // The offer has to run before the popup exists: a PremiumMapIapPopup whose template sets
        // ClosesWithOffer closes itself when it finds no offer for its map.
        EndOfContentService::StartOffer();
        CreateGamePopup("EndOfContentPopup", PremiumMap{EndOfContentService::GetSelectedPremiumMap()},
                        PremiumMapIAPPop{});
        RefreshUiSlots();
    }
};

}  // namespace

void ActivatePremiumMapFeature() {
    GameContext& game = Game();
    // A second call would otherwise ask for the pickup timer to start again.
    if (game.Has<PremiumMapFeatureActive>()) return;
    game.Set<PremiumMapFeatureActive>(true);
    game.Create(ConsumableCollectableStartSpawnTimerRequest{});
    RefreshUiSlots();
}

// Makes the unlock popups and the sale popup due again; the unlocks and the items themselves are
// not touched.
void ForgetPremiumMapPopups() {
    for (const WorldData* world : GetPremiumWorlds()) UnlockAnnounced[world->Id].Delete();
    SaleVersionShown.Delete();
}

ProgressionFeature::ProgressionFeature() : Feature("ProgressionFeature") { Add<PremiumMapsInitializeSystem>(); }

PremiumMapsFeature::PremiumMapsFeature() : Feature("PremiumMapsFeature") {
    Add<PremiumMapUnlockFeatureSystem>();
    Add<PremiumMapOnPremiumItemCollectedSystem>();
    Add<PremiumMapBannerSystem>();
    Add<PremiumMapUnlockedSystem>();
    Add<PremiumMapSaleSystem>();
}

EndOfContentFeature::EndOfContentFeature() : Feature("EndOfContentFeature") { Add<EndOfContentSystem>(); }
