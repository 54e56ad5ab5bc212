/*
 * Runs the offer for a player who has nearly completed a map, and passes game events on to the
 * expirable offers. A new find counts towards their triggers, tries to start them and begins the
 * idle wait of the almost-there offer anew. When that wait is over and its predicates hold, the
 * popup opens with the next product of a rotation. The end of a map cancels the wait, and granted
 * store items and the seconds of the device clock go to the expirable offers. The rotation and the
 * worlds already seen live in one saved record of the game context.
 */
#include "game/economy/offers/special_offers.h"

#include "app/config/config.h"
#include "app/data/persistent.h"
#include "app/debug/debug_page.h"
#include "base/core/enums.h"
#include "ecs/reactive.h"
#include "game/economy/automatic_popups/automatic_popups.h"
#include "game/economy/booster_offers/booster_offer.h"
#include "game/economy/inventory/inventory.h"
#include "game/economy/offers/expirable_offers.h"
#include "game/economy/offers/offer_predicates.h"
#include "game/economy/purchases/iap_history.h"
#include "game/economy/rewards/reward_kinds.h"
#include "game/map/device_time/device_time.h"
#include "game/map/finds.h"
#include "game/map/map_queries.h"
#include "game/map/map_records.h"
#include "game/map/map_service.h"
#include "game/model/config/special_offers_config.h"
#include "game/model/config/trovara_config.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/products/shop_config.h"
#include "game/model/progression/progression_service.h"
#include "game/model/progression/world_progress.h"
#include "game/model/worlds/world_data.h"
#include "services/purchases/iap_service.h"
#include "ui/modals/modal_predicates.h"
#include "ui/texts/localization.h"

template <class F>
void Fields(F& f, AlmostThereSpecialOfferUserData& d) {
    f("CurrentRotatingProductIndex", d.CurrentRotatingProductIndex);
    // Holds indices of worlds in TrovaraConfig, not maps. Reordering the worlds there would make a
    // save refer to other ones.
    f("MapsAlreadySeenOn", d.MapsAlreadySeenOn);
}

namespace {

const Persistent<AlmostThereSpecialOfferUserData> SavedAlmostThere{"Game.Trovara.SpecialOffers.AlmostThere"};

const SpecialOffersConfig& Rules() { return Config<SpecialOffersConfig>(); }
AlmostThereSpecialOfferUserData& AlmostThere() { return Game().Get<AlmostThereSpecialOfferUserData>(); }

// The experiment switches the list but not the saved index, so an index may come from the other,
// longer list. Without a configured pack the span is empty, which stops the offer.
std::span<const AssetRef<ProductData>> RotatingProducts() {
    const auto* pack = Rules().AlmostThereSpecialOfferConfiguration.Get();
    if (!pack) return {};
    return Config<ShopConfig>().IsAlmostTherePopupExperimentActive ? pack->ExperimentProducts : pack->Products;
}

// Nothing while no map is played or if its world is not in the list.
std::optional<int> CurrentWorldIndex() {
    if (!IsPlayingMap()) return std::nullopt;
    const auto& worlds = Config<TrovaraConfig>().Worlds;
    const auto found = std::ranges::find(worlds, CurrentMap()->WorldData.Get(), &AssetRef<WorldData>::Get);
    if (found == worlds.end()) return std::nullopt;
    return static_cast<int>(found - worlds.begin());
}

// An unknown world counts as not new, so the offer does not start there.
bool IsNewOnCurrentWorld() {
    const std::optional<int> world = CurrentWorldIndex();
    return world && std::ranges::count(AlmostThere().MapsAlreadySeenOn, *world) == 0;
}

// A value that is neither Payers nor NonPayers lets everyone have the offer.
Predicate GetUserTargetPredicate() {
    using enum AlmostThereSpecialOfferUserTarget;
    const auto target = static_cast<AlmostThereSpecialOfferUserTarget>(Rules().AlmostThereSpecialOfferUserTarget);
    if (target == Payers) return HasPurchasedAnyIapPredicate();
    return target == NonPayers ? InvertPredicate(HasPurchasedAnyIapPredicate()) : AlwaysPredicate();
}

void LoadAlmostThere() {
    using enum ConsumableType;
    Game().Replace(SavedAlmostThere.Get());
    // The item limit and the target group are read from the rules here, once for each load; a
    // later change of the rules does not reach these predicates. The idle seconds and the main
    // switch are read at the time of use.
    Game().Create(AlmostThereSpecialOfferStartPredicates{{
        IsMainFlowPredicate(),
        HasNextWorldPredicate(),
        DoesNotHaveAnyModalUiAtModalServicePredicate(),
        InvertPredicate(HasAnyNonLockedConsumableAmountPredicate({Compass, MagnifyingGlass, Darts, Lantern})),
        HasEqualOrLessItemsToCollectToCompleteMapPredicate(
            Rules().AlmostThereSpecialOfferEnableAfterXItemsLeftToCompleteMap),
        {"AlmostThereNotAlreadyShownOnCurrentMapPredicate", IsNewOnCurrentWorld},
        GetUserTargetPredicate(),
    }});
}

// The holder entity exists only after LoadAlmostThere, so it is tested before its predicates are
// read.
bool CanStartAlmostThereOffer() {
    const GameEntity holder = Game().Group(All<AlmostThereSpecialOfferStartPredicates>()).First();
    return Rules().SpecialOffersEnabled && holder && !RotatingProducts().empty() &&
           AreAllPredicatesSatisfied(holder.Get<AlmostThereSpecialOfferStartPredicates>().Predicates);
}

const WorldData* NextWorld() {
    const MapData* map = CurrentMap();
    if (!map || !map->WorldData) return nullptr;
    return NextUnlockableWorld(*map->WorldData, ProgressionTypeOrDefault(ModeOf(*map).Type));
}

// Looks only at the first reward of the declined product. If that is not a booster, the cast gives
// null and nothing opens.
void OfferFirstBoosterForFree(const ProductData& product) {
    if (!Config<ShopConfig>().IsBoosterRvOfferActiveAfterAlmostTherePopup || product.Rewards.empty()) return;
    const auto* booster = dynamic_cast<const BoosterRewardData*>(product.Rewards.front().RewardData.Get());
    if (booster) GetFreeBoosterPopupViewService::ShowPopupView(*booster->BoosterData);
}

void ShowAlmostTherePopupView() {
    // The popup shows the world's card, because the previews of its areas are loaded only with the whole world.
    const WorldData* nextWorld = NextWorld();
    // Taken before the index moves on, so that the popup sells the product whose turn it is now.
    const ProductData* product = NextAlmostThereProduct();
    if (!nextWorld || !product) return;
    int& index = AlmostThere().CurrentRotatingProductIndex;
    // With three products the index goes 0, 1, 2 and back to 0. An index beyond the end, left from
    // a longer list, also returns to 0. It is saved before the popup opens, so a restart while it
    // is open does not offer the same product again.
    index = index < std::ssize(RotatingProducts()) - 1 ? index + 1 : 0;
    SavedAlmostThere.Set(AlmostThere());

    const AlmostThereSpecialOfferConfiguration& pack = *Rules().AlmostThereSpecialOfferConfiguration;
    const std::int64_t left = ItemsLeftToFind();
    // A single remaining item has a text of its own, as the general one is written for a number.
    const std::string description = Localized(left == 1 ? "AlmostThere.OneLeft" : "AlmostThere.Description");
    ShowOfferPopup(AlmostTherePopup, {.Product = product,
                                      .HeaderImage = pack.HeaderImage.Key,
                                      .PackName = pack.PackName,
                                      .Description = FormatText(description, {left}),
                                      .Inset = nextWorld->IconRef.Key,
                                      .EntryPoint = "almost_there_offer",
                                      .StartSound = pack.StartSound.Key,
                                      .OnDeclined = [product] { OfferFirstBoosterForFree(*product); }});
}

// The world is marked before the popup opens, so closing the game does not bring the offer back
// there. The test for a new world also guarantees that CurrentWorldIndex has a value, and keeps
// the debug page from adding the same world twice.
void StartAlmostThereOffer() {
    if (IsNewOnCurrentWorld()) {
        AlmostThere().MapsAlreadySeenOn.push_back(*CurrentWorldIndex());
        SavedAlmostThere.Set(AlmostThere());
    }
    ShowAlmostTherePopupView();
}

// Tests the conditions again, because the player may have gained a booster or moved on since the
// wait began.
void TryStartAlmostThereOffer() {
    if (CanStartAlmostThereOffer()) StartAlmostThereOffer();
}

// The wait of the almost-there offer for a time without a find.
class AlmostThereDelayedStart {
public:
    // Each call starts the time from zero: with a limit of 8 seconds, finds at 0 and 5 seconds let
    // the offer come at 13 at the earliest. If the conditions do not hold now, no wait begins
    // until the next find.
    void TryStartAlmostThereOfferAfterSomeIdleTime() {
        CancelOfferDelayedStart();
        if (!CanStartAlmostThereOffer()) return;
        waiting.Reopen(life);
        Wait(waiting).Forget();
    }
    // The popup may already have left the wait and be queued for a quiet moment, so ending the
    // wait alone would not be enough.
    void CancelOfferDelayedStart() {
        waiting.End();
        DropWaitingOffer(AlmostTherePopup);
    }

private:
    static Task<> Wait(Scope&) {
        co_await Seconds(Rules().AlmostThereSpecialOfferEnableAfterXIdleSeconds, Time::Real);
        // The end of the wait does not open the popup at once: it is held until nothing else
        // disturbs, and only while a map is played.
        OpenWhenUndisturbed(AlmostTherePopup, IsPlayingMap, TryStartAlmostThereOffer);
    }

    // `waiting` is opened under `life`, and being declared after it, is destroyed first.
    Scope life{"special offers"}, waiting{"almost there"};
};

class InitializeSpecialOffersInitializeSystem {
public:
    void Initialise(IapService& store) {
        // The saved states are loaded before the store is connected, so that a granted item meets
        // offers that already exist.
        SpecialOffersGeneralService::Load();
        LoadAlmostThere();
        grants = store.ItemGranted.Connect(SpecialOffersGeneralService::BuyExpirableOffer);
    }
    // After this, a purchase granted by the store no longer reaches the offers of a game that is
    // being torn down.
    void TearDown() { grants.Stop(); }

private:
    Connection grants;
};

// A frame counts as one find, however many items are collected in it.
struct UpdateSpecialOffersWhenItemCollectedReactiveSystem : Reactive {
    explicit UpdateSpecialOffersWhenItemCollectedReactiveSystem(AlmostThereDelayedStart& almostThere)
        : Reactive(
              Added<Collected>(), [](GameEntity item) { return IsNewFind(item) && CountsOnThisMap(); },
              [&almostThere](std::span<const GameEntity>) {
                  // Counting comes first, so that the find which reaches a trigger starts the
                  // offer at once and not only with the next find.
                  ExpirableSpecialOffersTriggersLogicService::TryAddItemCollectedTowardsTrigger();
                  SpecialOffersGeneralService::TryStartExpirableOffers();
                  almostThere.TryStartAlmostThereOfferAfterSomeIdleTime();
              }) {}

    // Finds in the modes named here and in time-limited events neither count towards a trigger nor
    // restart the idle wait. The same goes for a map without a mode.
    static bool CountsOnThisMap() {
        const GameModeData* mode = GetCurrentMode();
        return mode && mode->Type != GameMode::Jumble && mode->Type != GameMode::Pvp &&
               mode->Type != GameMode::SkelvarFest && !IsTimeLimitedEvent(mode->Type);
    }
};

// Leaving a map and completing it both cancel, so a wait from one map cannot open the popup on the
// next.
struct UpdateSpecialOffersWhenMapEndsReactiveSystem : Reactive {
    explicit UpdateSpecialOffersWhenMapEndsReactiveSystem(AlmostThereDelayedStart& almostThere)
        : Reactive(Added<MapUnloadStarted>() | Added<MapComplete>(), Always,
                   [&almostThere](GameEntity) { almostThere.CancelOfferDelayedStart(); }) {}
};

struct UpdateSpecialOffersExecuteSystem : Reactive {
    UpdateSpecialOffersExecuteSystem()
        : Reactive(Added<DeviceTimeSeconds>(),
                   [](GameEntity) { SpecialOffersGeneralService::TickAllActiveExpirableOffers(); }) {}
};

class SpecialOffersSystems : public Feature {
public:
    SpecialOffersSystems() : Feature("SpecialOffersSystems") {
        Add<UpdateSpecialOffersWhenItemCollectedReactiveSystem>(almostThere);
        Add<UpdateSpecialOffersWhenMapEndsReactiveSystem>(almostThere);
        Add<UpdateSpecialOffersExecuteSystem>();
    }

private:
    // Shared by both systems by reference, so that the end of a map cancels the very wait that a
    // find began.
    AlmostThereDelayedStart almostThere;
};

}  // namespace

const ProductData* NextAlmostThereProduct() {
    const std::span<const AssetRef<ProductData>> products = RotatingProducts();
    if (products.empty()) return nullptr;
    // The saved index may lie outside the present list: 4 with three products gives the last one,
    // 2.
    const int last = static_cast<int>(products.size()) - 1;
    return products[std::clamp(AlmostThere().CurrentRotatingProductIndex, 0, last)].Get();
}

DebugPage SpecialOffersCheats() {
    using namespace ExpirableSpecialOfferButtonViewsService;
    using namespace SpecialOffersGeneralService;
    using namespace SpecialOffersPopupViewsService;
    // An empty page while no game is loaded, as the options would work on records that do not
    // exist.
    if (!Game().Has<ExpirableSpecialOffersUserData>() || !Rules().SpecialOffersEnabled) return {};
    DebugPage page{"Special Offers"};
    const auto add = [&](std::string name, std::function<void()> run) {
        page.Options.push_back({.Name = std::move(name), .Run = std::move(run), .ClosesPanel = true});
    };
    for (const ExpirableSpecialOfferType type : ExpirableOfferTypes) {
        const std::string_view name = NameOf(type);
        // The options call the services directly, without the finds, the idle wait or the start
        // predicates. The lambdas run long after the loop, so they keep their own copy of the
        // type.
        add(fmt::format("Start{}ExpirableOffer", name), [type] { StartExpirableOffer(type); });
        add(fmt::format("Start{}ExpirableOffer60s", name),
            [type] { StartExpirableOffer(type, std::chrono::seconds(60)); });
        add(fmt::format("Stop{}ExpirableOffer", name), [type] { StopExpirableOffer(type); });
        add(fmt::format("Show{}ExpirablePopup", name), [type] { ShowExpirablePopupView(type, true); });
    }
    // Marks the current world as seen, which the next option does not; both move the product
    // rotation on.
    add("StartAlmostThereOffer", StartAlmostThereOffer);
    add("ShowAlmostTherePopup", ShowAlmostTherePopupView);
    add("ShowExpirableButton", [] { SpawnButtonViewIfDoesNotExist(ExpirableSpecialOfferType::Starter); });
    add("HideExpirableButton", [] { DespawnButtonView(ExpirableSpecialOfferType::Starter); });
    return page;
}

SpecialOffersFeature::SpecialOffersFeature() : Feature("SpecialOffersFeature") {
    // Comes first, so that the loaded records and the predicates are there before the systems that
    // use them.
    Add<InitializeSpecialOffersInitializeSystem>();
    Add<SpecialOffersSystems>();
}
