#include "game/economy/offers/expirable_offers.h"

#include "app/config/config.h"
#include "app/data/persistent.h"
#include "base/containers/lists.h"
#include "base/core/enums.h"
#include "game/economy/home_popups/waiting_offers.h"
#include "game/economy/offers/offer_predicates.h"
#include "game/economy/purchases/iap_history.h"
#include "game/map/map_service.h"
#include "game/model/config/special_offers_config.h"
#include "ui/modals/modal_predicates.h"
#include "ui/views/view_records.h"

template <class F>
void Fields(F& f, ExpirableSpecialOfferUserData& d) {
    f("ExpirableType", d.ExpirableType);
    f("Bought", d.Bought);
    f("CurrentItemTriggerIndex", d.CurrentItemTriggerIndex);
    f("ItemsCollectedTowardsTrigger", d.ItemsCollectedTowardsTrigger);
    f("AllItemTriggersCompleted", d.AllItemTriggersCompleted);
    f("StartTime", d.StartTime);
    f("Duration", d.Duration);
}
template <class F>
void Fields(F& f, ExpirableSpecialOffersUserData& d) {
    f("ExpirableSpecialOfferPacks", d.ExpirableSpecialOfferPacks);
}

namespace ExpirableOffers {
namespace {

using UserData = ExpirableSpecialOfferUserData;

const Persistent<ExpirableSpecialOffersUserData> SavedOffers{"Game.Trovara.SpecialOffers.Expirable"};

constexpr auto ActiveMatcher = All<ActiveExpirableSpecialOffer>().None<Destroyed>();

GameContext& Game() { return The<GameContext>(); }
const SpecialOffersConfig& Rules() { return Config<SpecialOffersConfig>(); }
DateTime Now() { return The<Clock>().LocalNow(); }

Predicate IsExpirableOfferDisabledPredicate(Type type) {
    return {"IsExpirableOfferDisabledPredicate", [type] { return !IsOfferEnabled(type); },
            [type] { return std::string(NameOf(type)); }};
}

Predicate ExpirableOfferNotAlreadyBoughtPredicate(Type type) {
    return {"ExpirableOfferNotAlreadyBoughtPredicate", [type] { return !GetExpirableOfferUserData(type).Bought; }};
}

Predicate ExpirableOfferItemsCollectedItemsTriggerPredicate(Type type) {
    return {"ExpirableOfferItemsCollectedItemsTriggerPredicate",
            [type] {
                const std::optional<int> trigger = TryGetItemsCollectedTrigger(type);
                return trigger && GetExpirableOfferUserData(type).ItemsCollectedTowardsTrigger >= *trigger;
            },
            [type]() -> std::string {
                const UserData saved = GetExpirableOfferUserData(type);
                const std::optional<int> trigger = TryGetItemsCollectedTrigger(type);
                if (saved.AllItemTriggersCompleted) return "All target item triggers completed";
                if (!trigger) return "Target items not found";
                return fmt::format("To collect: {}. Collected {}", *trigger, saved.ItemsCollectedTowardsTrigger);
            }};
}

Predicate HasNeverPaid() { return InvertPredicate(HasPurchasedAnyIapPredicate()); }

std::vector<Predicate> StarterEnabledPredicates() {
    return {IsMainFlowPredicate(),
            HasCollectedEnoughItemsInAllMapsPredicate(Rules().StarterSpecialOfferEnableAfterXItemsCollected),
            HasNeverPaid(), IsExpirableOfferDisabledPredicate(Type::Pro)};
}

std::vector<Predicate> ProEnabledPredicates() {
    return {IsMainFlowPredicate(),
            HasCollectedEnoughItemsInAllMapsPredicate(Rules().ProSpecialOfferEnableAfterXItemsCollected),
            MainFlowMapAndAreaCompletedPredicate(Rules().ProSpecialOfferEnableAfterXMapsCompleted,
                                                 Rules().ProSpecialOfferEnableAfterXMapAreaCompleted),
            HasPurchasedAnyIapPredicate(),
            HasTotalPurchasedPaymentValueOverThresholdPredicate(Rules().ProSpecialOfferEnableOverPayingThreshold)};
}

struct OfferRow {
    AssetRef<ExpirableSpecialOfferConfiguration> SpecialOffersConfig::* Configuration;
    int SpecialOffersConfig::* DurationSeconds;
    SpecialOfferItemsTriggers SpecialOffersConfig::* ItemsTriggers;
    std::vector<Predicate> (*EnabledPredicates)();
    Predicate (*TickPredicate)();
    const char *PopupLocation, *TapLocation;
};

constexpr OfferRow OfferRows[] = {
    {.Configuration = &SpecialOffersConfig::StartSpecialOfferConfiguration,
     .DurationSeconds = &SpecialOffersConfig::StarterSpecialOfferDurationSeconds,
     .ItemsTriggers = &SpecialOffersConfig::StarterSpecialOfferItemsTriggers,
     .EnabledPredicates = StarterEnabledPredicates,
     .TickPredicate = HasNeverPaid,
     .PopupLocation = "starter_pack_popup",
     .TapLocation = "starter_pack_tap"},
    {.Configuration = &SpecialOffersConfig::ProSpecialOfferConfiguration,
     .DurationSeconds = &SpecialOffersConfig::ProSpecialOfferDurationSeconds,
     .ItemsTriggers = &SpecialOffersConfig::ProSpecialOfferItemsTriggers,
     .EnabledPredicates = ProEnabledPredicates,
     .TickPredicate = AlwaysPredicate,
     .PopupLocation = "hunter_pack_popup",
     .TapLocation = "hunter_pack_tap"},
};
static_assert(std::size(OfferRows) == std::size(ExpirableOfferTypes));

const OfferRow& RowOf(Type type) { return OfferRows[static_cast<int>(type)]; }
const OfferPackData* PackOf(Type type) { return (Rules().*RowOf(type).Configuration).Get(); }
const std::vector<int>& TriggersOf(Type type) { return (Rules().*RowOf(type).ItemsTriggers).Triggers; }

bool AreSatisfied(Type type, std::vector<Predicate> ExpirableSpecialOfferPredicates::* list) {
    for (const GameEntity entity : Game().Group(All<ExpirableSpecialOfferPredicates>())) {
        const auto& predicates = entity.Get<ExpirableSpecialOfferPredicates>();
        if (predicates.OfferType == type) return AreAllPredicatesSatisfied(predicates.*list);
    }
    return false;
}

template <class Change>
void ChangeAndSave(Type type, Change change) {
    ExpirableSpecialOffersUserData& all = Game().Get<ExpirableSpecialOffersUserData>();
    std::vector<UserData>& packs = all.ExpirableSpecialOfferPacks;
    auto found = std::ranges::find(packs, type, &UserData::ExpirableType);
    if (found == packs.end()) found = packs.insert(found, {.ExpirableType = type});
    change(*found);
    SavedOffers.Set(all);
}

void Activate(Type type, DateTime start, TimeSpan duration) {
    Game().Create(ActiveExpirableSpecialOffer{type, start, duration});
    SpawnButtonViewIfDoesNotExist(type);
}

void StopExpirableOfferBecauseNoTimeLeft(Type type) {
    StopExpirableOffer(type);
    ChangeAndSave(type, [type](UserData& saved) {
        saved.Duration = {};
        if (saved.AllItemTriggersCompleted) return;
        if (saved.CurrentItemTriggerIndex + 1 < std::ssize(TriggersOf(type))) {
            ++saved.CurrentItemTriggerIndex;
        } else {
            saved.AllItemTriggersCompleted = true;
        }
    });
}

void Restore(Type type) {
    const UserData saved = GetExpirableOfferUserData(type);
    if (saved.Bought || saved.Duration <= TimeSpan{} || !PackOf(type) || !CanContinueRunningOffer(type)) return;
    if (Now() < saved.StartTime + saved.Duration) {
        Activate(type, saved.StartTime, saved.Duration);
    } else {
        StopExpirableOfferBecauseNoTimeLeft(type);
    }
}

bool MustStop(Type type) {
    const std::optional<TimeSpan> left = TryGetActiveOfferTimeLeft(type);
    return left && (*left <= TimeSpan{} || !CanContinueRunningOffer(type));
}

OfferPresentation PresentationOf(Type type) {
    OfferPresentation offer = PackOf(type)->Presentation();
    offer.TimeLeft = [type] { return TryGetActiveOfferTimeLeft(type); };
    return offer;
}

GameEntity TryGetButtonView(Type type) {
    for (const GameEntity button : Game().Group(All<ExpirableSpecialOfferButton>().None<ViewBeingDestroyed>())) {
        if (button.Get<ExpirableSpecialOfferButton>().Type == type) return button;
    }
    return {};
}

}  // namespace

void Load() {
    for (const Type type : ExpirableOfferTypes) {
        Game().Create(ExpirableSpecialOfferPredicates{
            .OfferType = type,
            .EnabledPredicates = RowOf(type).EnabledPredicates(),
            .StartPredicates = {DoesNotHaveAnyModalUiAtModalServicePredicate(), IsMainFlowPredicate(),
                                ExpirableOfferNotAlreadyBoughtPredicate(type),
                                ExpirableOfferItemsCollectedItemsTriggerPredicate(type)},
            .TickPredicates = {RowOf(type).TickPredicate()}});
    }
    Game().Replace(SavedOffers.GetOrDefault());
    for (const Type type : ExpirableOfferTypes) Restore(type);
}

ExpirableSpecialOfferUserData GetExpirableOfferUserData(Type type) {
    const std::vector<UserData>& packs = Game().Get<ExpirableSpecialOffersUserData>().ExpirableSpecialOfferPacks;
    const auto found = std::ranges::find(packs, type, &UserData::ExpirableType);
    return found == packs.end() ? UserData{.ExpirableType = type} : *found;
}

std::optional<TimeSpan> TryGetActiveOfferTimeLeft(Type type) {
    for (const GameEntity entity : Game().Group(ActiveMatcher)) {
        const auto& offer = entity.Get<ActiveExpirableSpecialOffer>();
        if (offer.Type == type) return offer.Duration - (Now() - offer.StartTime);
    }
    return std::nullopt;
}

bool IsOfferEnabled(Type type) {
    return Rules().SpecialOffersEnabled && PackOf(type) &&
           AreSatisfied(type, &ExpirableSpecialOfferPredicates::EnabledPredicates);
}

bool CanStartOffer(Type type) {
    return IsOfferEnabled(type) && AreSatisfied(type, &ExpirableSpecialOfferPredicates::StartPredicates);
}

bool CanContinueRunningOffer(Type type) { return AreSatisfied(type, &ExpirableSpecialOfferPredicates::TickPredicates); }

std::optional<int> TryGetItemsCollectedTrigger(Type type) {
    const UserData saved = GetExpirableOfferUserData(type);
    const int* trigger = At(TriggersOf(type), saved.CurrentItemTriggerIndex);
    if (saved.AllItemTriggersCompleted || !trigger) return std::nullopt;
    return *trigger;
}

void TryAddItemCollectedTowardsTrigger() {
    for (const Type type : ExpirableOfferTypes) {
        if (TryGetActiveOfferTimeLeft(type) || GetExpirableOfferUserData(type).AllItemTriggersCompleted) continue;
        if (IsOfferEnabled(type)) ChangeAndSave(type, [](UserData& saved) { ++saved.ItemsCollectedTowardsTrigger; });
    }
}

void TryStartExpirableOffers() {
    if (IsPlayerOnMapOfMode(GameMode::Journey)) return;
    for (const Type type : ExpirableOfferTypes) {
        if (!TryGetActiveOfferTimeLeft(type) && CanStartOffer(type)) StartExpirableOffer(type);
    }
}

void StartExpirableOffer(Type type, std::optional<TimeSpan> duration) {
    if (!PackOf(type)) return;
    const TimeSpan length = duration.value_or(std::chrono::seconds(Rules().*RowOf(type).DurationSeconds));
    StopExpirableOffer(type);
    ChangeAndSave(type, [length](UserData& saved) {
        saved.StartTime = Now();
        saved.Duration = length;
    });
    Activate(type, Now(), length);
    OpenWhenUndisturbed({ExpirableOfferPopup, [type] { return TryGetActiveOfferTimeLeft(type).has_value(); },
                         [type] { ShowExpirablePopupView(type, true); }});
}

void StopExpirableOffer(Type type) {
    for (const GameEntity entity : Game().Group(ActiveMatcher)) {
        if (entity.Get<ActiveExpirableSpecialOffer>().Type == type) entity.Set<Destroyed>(true);
    }
    DespawnButtonView(type);
}

bool HasOfferToStop() { return std::ranges::any_of(ExpirableOfferTypes, MustStop); }

void TickAllActiveExpirableOffers() {
    for (const Type type : ExpirableOfferTypes) {
        if (!MustStop(type)) continue;
        if (CanContinueRunningOffer(type)) {
            StopExpirableOfferBecauseNoTimeLeft(type);
        } else {
            StopExpirableOffer(type);
        }
    }
}

void BuyExpirableOfferOf(const IapItem& granted) {
    for (const Type type : ExpirableOfferTypes) {
        if (!PackOf(type) || !PackOf(type)->Sells(granted)) continue;
        ChangeAndSave(type, [](UserData& saved) { saved.Bought = true; });
        StopExpirableOffer(type);
    }
}

void ShowExpirablePopupView(Type type, bool firstTimeAfterOfferHasStarted) {
    if (!PackOf(type)) return;
    OfferPresentation offer = PresentationOf(type);
    // The two locations look swapped, but the reports rely on them.
    offer.EntryPoint = firstTimeAfterOfferHasStarted ? RowOf(type).TapLocation : RowOf(type).PopupLocation;
    if (firstTimeAfterOfferHasStarted) offer.StartSound = PackOf(type)->StartSound.Key;
    ShowOfferPopup(ExpirableOfferPopup, std::move(offer));
}

void SpawnButtonViewIfDoesNotExist(Type type) {
    if (TryGetButtonView(type) || !PackOf(type)) return;
    SpawnOfferButton(PresentationOf(type), [type] {
        ShowExpirablePopupView(type, false);
    }).Add(ExpirableSpecialOfferButton{type});
}

void DespawnButtonView(Type type) { DespawnOfferButton(TryGetButtonView(type)); }

}  // namespace ExpirableOffers
