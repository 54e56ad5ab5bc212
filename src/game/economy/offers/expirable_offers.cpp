/*
 * Runs the starter and the pro offer, which are sold for a limited time. Load sets up the
 * conditions and the saved state and takes up a run that has not ended. Collected items count
 * towards a trigger; once it is reached and the start conditions hold, StartExpirableOffer saves
 * the start time and asks for the popup. A tick stops an offer whose time is up and moves it to
 * its next trigger, and a purchase ends it for good. An entity with ActiveExpirableSpecialOffer
 * marks a running offer, while its times live in the saved data.
 */
#include "game/economy/offers/expirable_offers.h"

#include "app/config/config.h"
#include "app/data/persistent.h"
#include "base/containers/lists.h"
#include "base/core/enums.h"
#include "base/text/text.h"
#include "game/economy/automatic_popups/automatic_popups.h"
#include "game/economy/offers/offer_predicates.h"
#include "game/economy/purchases/iap_history.h"
#include "game/map/device_time/period_timer.h"
#include "game/map/map_service.h"
#include "game/model/config/special_offers_config.h"
#include "ui/modals/modal_predicates.h"

std::string ToText(SavedLocalTime time) {
    std::string text = ToText(time.Value);
    if (time.Value == DateTime{}) return text;  // the offer has never run
    const Clock& clock = The<Clock>();
    // Two hours ahead of UTC give 120 and "+02:00"; three and a half behind give -210 and
    // "-03:30". The two clock readings are taken separately, so their difference is rounded to
    // whole minutes. The sign overwrites the last character of the plain text.
    const auto east = std::chrono::round<std::chrono::minutes>(clock.LocalNow() - clock.UtcNow()).count();
    text.back() = east < 0 ? '-' : '+';
    return fmt::format("{}{:02}:{:02}", text, std::abs(east) / 60, std::abs(east) % 60);
}

bool FromText(std::string_view text, SavedLocalTime& time) {
    if (!FromText(text, time.Value)) return false;
    constexpr std::size_t DateLength = 10;
    // The search starts behind the ten characters of the date, whose hyphens would pass for a
    // sign. A text without an offset keeps its value as read; one with an offset is moved by the
    // clock's present distance from UTC.
    const bool hasOffset = text.find_first_of("+-", DateLength) != text.npos;
    if (hasOffset) time.Value += The<Clock>().LocalNow() - The<Clock>().UtcNow();
    return true;
}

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

using namespace ExpirableSpecialOfferButtonViewsService;
using namespace ExpirableSpecialOffersLogicService;
using namespace ExpirableSpecialOffersTriggersLogicService;
using namespace ExpirableSpecialOffersUserDataService;
using namespace SpecialOffersGeneralService;
using namespace SpecialOffersPopupViewsService;

namespace {

using OfferKind = ExpirableSpecialOfferType;
using SavedOffer = ExpirableSpecialOfferUserData;

const Persistent<ExpirableSpecialOffersUserData> SavedOffers{"Game.Trovara.SpecialOffers.Expirable"};
const Persistent<bool> HasMovedOn{"Game.Trovara.SpecialOffers.{0}.HasMovedOn"};  // to the trigger after this run
// The order must follow the values of ExpirableSpecialOfferType, which serve as the index. The
// assertion below checks the number of entries, not their order.
const PeriodTimer Timers[] = {PeriodTimer{"Game.Trovara.SpecialOffers.Starter.BeforeStart"},
                              PeriodTimer{"Game.Trovara.SpecialOffers.Pro.BeforeStart"}};
static_assert(std::size(Timers) == std::size(ExpirableOfferTypes));

// A stopped offer is at first only marked as destroyed, so without None it would still count as
// running.
constexpr auto ActiveMatcher = All<ActiveExpirableSpecialOffer>().None<Destroyed>();

const SpecialOffersConfig& Rules() { return Config<SpecialOffersConfig>(); }
DateTime Now() { return The<Clock>().LocalNow(); }

const PeriodTimer& TimerOf(OfferKind type) { return Timers[static_cast<int>(type)]; }

// Of the latest run.
Period PeriodOf(OfferKind type) {
    const SavedOffer saved = GetExpirableOfferUserData(type);
    return {saved.StartTime.Value, saved.StartTime.Value + saved.Duration};
}

TimeSpan TimeLeft(OfferKind type) { return TimerOf(type).TimeLeft(PeriodOf(type), Now()); }

Predicate IsExpirableOfferDisabledPredicate(OfferKind type) {
    return {"IsExpirableOfferDisabledPredicate", [type] { return !IsOfferEnabled(type); },
            [type] { return std::string(NameOf(type)); }};
}

Predicate ExpirableOfferNotAlreadyBoughtPredicate(OfferKind type) {
    return {"ExpirableOfferNotAlreadyBoughtPredicate", [type] { return !GetExpirableOfferUserData(type).Bought; }};
}

Predicate ExpirableOfferItemsCollectedItemsTriggerPredicate(OfferKind type) {
    return {"ExpirableOfferItemsCollectedItemsTriggerPredicate",
            [type] {
                // The count is not set back between triggers. With triggers of 100 and 250, the
                // second needs 150 items more than the first, not 250.
                const std::optional<int> trigger = TryGetItemsCollectedTrigger(type);
                return trigger && GetExpirableOfferUserData(type).ItemsCollectedTowardsTrigger >= *trigger;
            },
            [type]() -> std::string {
                const SavedOffer saved = GetExpirableOfferUserData(type);
                const std::optional<int> trigger = TryGetItemsCollectedTrigger(type);
                if (saved.AllItemTriggersCompleted) return "All target item triggers completed";
                if (!trigger) return "Target items not found";
                return fmt::format("To collect: {}. Collected {}", *trigger, saved.ItemsCollectedTowardsTrigger);
            }};
}

Predicate HasNeverPaid() { return InvertPredicate(HasPurchasedAnyIapPredicate()); }

// Starter waits while Pro is enabled, so Pro's list must not ask about Starter in turn, or the two
// could call each other without end. The limits are read when the list is built, in Load.
std::vector<Predicate> StarterEnabledPredicates() {
    return {IsMainFlowPredicate(),
            HasCollectedEnoughItemsInAllMapsPredicate(Rules().StarterSpecialOfferEnableAfterXItemsCollected),
            HasNeverPaid(), IsExpirableOfferDisabledPredicate(OfferKind::Pro)};
}

std::vector<Predicate> ProEnabledPredicates() {
    return {IsMainFlowPredicate(),
            HasCollectedEnoughItemsInAllMapsPredicate(Rules().ProSpecialOfferEnableAfterXItemsCollected),
            MainFlowMapAndAreaCompletedPredicate(Rules().ProSpecialOfferEnableAfterXMapsCompleted,
                                                 Rules().ProSpecialOfferEnableAfterXMapAreaCompleted),
            HasPurchasedAnyIapPredicate(),
            HasTotalPurchasedPaymentValueOverThresholdPredicate(Rules().ProSpecialOfferEnableOverPayingThreshold)};
}

// One row per offer, in the order of the enum's values. The settings are held as pointers to
// members of SpecialOffersConfig, so each use reads them from the config anew.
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

const OfferRow& RowOf(OfferKind type) { return OfferRows[static_cast<int>(type)]; }
// May be null, and an offer without a pack is neither enabled nor started.
const OfferPackData* PackOf(OfferKind type) { return (Rules().*RowOf(type).Configuration).Get(); }
const std::vector<int>& TriggersOf(OfferKind type) { return (Rules().*RowOf(type).ItemsTriggers).Triggers; }

// Load creates one entity for each type. Before that none is found, and no list of conditions
// counts as satisfied.
bool AreSatisfied(OfferKind type, std::vector<Predicate> ExpirableSpecialOfferPredicates::* list) {
    for (const GameEntity entity : Game().Group(All<ExpirableSpecialOfferPredicates>())) {
        const auto& predicates = entity.Get<ExpirableSpecialOfferPredicates>();
        if (predicates.OfferType == type) return AreAllPredicatesSatisfied(predicates.*list);
    }
    return false;
}

template <class Change>
void ChangeAndSave(OfferKind type, Change change) {
    ExpirableSpecialOffersUserData& all = Game().Get<ExpirableSpecialOffersUserData>();
    std::vector<SavedOffer>& packs = all.ExpirableSpecialOfferPacks;
    auto found = std::ranges::find(packs, type, &SavedOffer::ExpirableType);
    // An offer that was never changed may have no entry yet. The result of insert must be taken
    // over, because an insertion can invalidate found.
    if (found == packs.end()) found = packs.insert(found, {.ExpirableType = type});
    change(*found);
    SavedOffers.Set(all);
}

void Activate(OfferKind type) {
    Game().Create(ActiveExpirableSpecialOffer{type});
    SpawnButtonViewIfDoesNotExist(type);
}

void StopExpirableOfferBecauseNoTimeLeft(OfferKind type) {
    StopExpirableOffer(type);
    // Restore can meet the same expired run at each launch. Without this flag the offer would move
    // on by one trigger every time, although it had not run again. StartExpirableOffer deletes the
    // flag.
    if (HasMovedOn[NameOf(type)].Get()) return;
    HasMovedOn[NameOf(type)].Set(true);
    ChangeAndSave(type, [type](SavedOffer& saved) {
        if (saved.AllItemTriggersCompleted) return;
        // With two triggers, index 0 becomes 1 after the first run. After the second, 1 + 1 < 2
        // fails, and no further run can be triggered.
        if (saved.CurrentItemTriggerIndex + 1 < std::ssize(TriggersOf(type))) {
            ++saved.CurrentItemTriggerIndex;
        } else {
            saved.AllItemTriggersCompleted = true;
        }
    });
}

void Restore(OfferKind type) {
    const SavedOffer saved = GetExpirableOfferUserData(type);
    // A duration of 0 stands for an offer that has never run. Offers that fail this test are left
    // alone, while a run that ended when the game was closed still goes on to its next trigger.
    if (saved.Bought || saved.Duration <= TimeSpan{} || !PackOf(type) || !CanContinueRunningOffer(type)) return;
    if (TimeLeft(type) > TimeSpan{}) {
        Activate(type);
    } else {
        StopExpirableOfferBecauseNoTimeLeft(type);
    }
}

bool MustStop(OfferKind type) {
    const std::optional<TimeSpan> left = TryGetActiveOfferTimeLeft(type);
    return left && (*left <= TimeSpan{} || !CanContinueRunningOffer(type));
}

OfferPresentation PresentationOf(OfferKind type) {
    // Needs a pack, for which the callers test. TimeLeft is a function, so it gives the current
    // time whenever it is asked.
    OfferPresentation offer = PackOf(type)->Presentation();
    offer.TimeLeft = [type] { return TryGetActiveOfferTimeLeft(type); };
    return offer;
}

GameEntity TryGetButtonView(OfferKind type) {
    // A button on its way out does not count, so a new one can be spawned right after a stop.
    for (const GameEntity button : Game().Group(All<ExpirableSpecialOfferButton>().None<ViewBeingDestroyed>())) {
        if (button.Get<ExpirableSpecialOfferButton>().Type == type) return button;
    }
    return {};
}

}  // namespace

void SpecialOffersGeneralService::Load() {
    for (const OfferKind type : ExpirableOfferTypes) {
        Game().Create(ExpirableSpecialOfferPredicates{
            .OfferType = type,
            .EnabledPredicates = RowOf(type).EnabledPredicates(),
            .StartPredicates = {DoesNotHaveAnyModalUiAtModalServicePredicate(), IsMainFlowPredicate(),
                                ExpirableOfferNotAlreadyBoughtPredicate(type),
                                ExpirableOfferItemsCollectedItemsTriggerPredicate(type)},
            .TickPredicates = {RowOf(type).TickPredicate()}});
    }
    // Restore reads both this row and the conditions created above, so it comes last.
    Game().Replace(SavedOffers.Get());
    for (const OfferKind type : ExpirableOfferTypes) Restore(type);
}

ExpirableSpecialOfferUserData ExpirableSpecialOffersUserDataService::GetExpirableOfferUserData(OfferKind type) {
    const std::vector<SavedOffer>& packs = Game().Get<ExpirableSpecialOffersUserData>().ExpirableSpecialOfferPacks;
    const auto found = std::ranges::find(packs, type, &SavedOffer::ExpirableType);
    // Returns a copy, so changes must go through ChangeAndSave. Without an entry the defaults come
    // back, and nothing is added to the list.
    return found == packs.end() ? SavedOffer{.ExpirableType = type} : *found;
}

// No value means that the offer is not running. A time of 0 or less means that it is still marked
// as active but must stop at the next tick.
std::optional<TimeSpan> ExpirableSpecialOffersLogicService::TryGetActiveOfferTimeLeft(OfferKind type) {
    for (const GameEntity entity : Game().Group(ActiveMatcher)) {
        if (entity.Get<ActiveExpirableSpecialOffer>().Type == type) return TimeLeft(type);
    }
    return std::nullopt;
}

bool ExpirableSpecialOffersTriggersLogicService::IsOfferEnabled(OfferKind type) {
    return Rules().SpecialOffersEnabled && PackOf(type) &&
           AreSatisfied(type, &ExpirableSpecialOfferPredicates::EnabledPredicates);
}

bool ExpirableSpecialOffersTriggersLogicService::CanStartOffer(OfferKind type) {
    return IsOfferEnabled(type) && AreSatisfied(type, &ExpirableSpecialOfferPredicates::StartPredicates);
}

bool ExpirableSpecialOffersTriggersLogicService::CanContinueRunningOffer(OfferKind type) {
    // Looks only at the tick conditions. A running offer goes on when the enabling ones no longer
    // hold, but Starter stops once the player has paid.
    return AreSatisfied(type, &ExpirableSpecialOfferPredicates::TickPredicates);
}

std::optional<int> ExpirableSpecialOffersTriggersLogicService::TryGetItemsCollectedTrigger(OfferKind type) {
    const SavedOffer saved = GetExpirableOfferUserData(type);
    const int* trigger = At(TriggersOf(type), saved.CurrentItemTriggerIndex);
    if (saved.AllItemTriggersCompleted || !trigger) return std::nullopt;
    return *trigger;
}

void ExpirableSpecialOffersTriggersLogicService::TryAddItemCollectedTowardsTrigger() {
    for (const OfferKind type : ExpirableOfferTypes) {
        // Items collected during a run do not count towards the next trigger.
        if (TryGetActiveOfferTimeLeft(type) || GetExpirableOfferUserData(type).AllItemTriggersCompleted) continue;
        if (IsOfferEnabled(type)) ChangeAndSave(type, [](SavedOffer& saved) { ++saved.ItemsCollectedTowardsTrigger; });
    }
}

void SpecialOffersGeneralService::TryStartExpirableOffers() {
    if (IsPlayerOnMapOfMode(GameMode::Journey)) return;
    for (const OfferKind type : ExpirableOfferTypes) {
        if (!TryGetActiveOfferTimeLeft(type) && CanStartOffer(type)) StartExpirableOffer(type);
    }
}

void SpecialOffersGeneralService::StartExpirableOffer(OfferKind type, std::optional<TimeSpan> duration) {
    if (!PackOf(type)) return;
    const TimeSpan length = duration.value_or(std::chrono::seconds(Rules().*RowOf(type).DurationSeconds));
    // Ends a run of the same offer first, so that one active entity is left for the type. The
    // times are saved before Activate, because the countdown on the button reads them.
    StopExpirableOffer(type);
    TimerOf(type).Begin(Now());
    HasMovedOn[NameOf(type)].Delete();
    ChangeAndSave(type, [length](SavedOffer& saved) {
        saved.StartTime.Value = Now();
        saved.Duration = length;
    });
    Activate(type);
    OpenWhenUndisturbed(
        ExpirableOfferPopup, [type] { return TryGetActiveOfferTimeLeft(type).has_value(); },
        [type] { ShowExpirablePopupView(type, true); });
}

void SpecialOffersGeneralService::StopExpirableOffer(OfferKind type) {
    for (const GameEntity entity : Game().Group(ActiveMatcher)) {
        // Only the running offer goes; its saved count, trigger and times stay.
        if (entity.Get<ActiveExpirableSpecialOffer>().Type == type) entity.Set<Destroyed>(true);
    }
    DespawnButtonView(type);
}

void SpecialOffersGeneralService::TickAllActiveExpirableOffers() {
    for (const OfferKind type : ExpirableOfferTypes) {
        TimerOf(type).Observe(PeriodOf(type), Now());
        if (!MustStop(type)) continue;
        // When the time is up, the offer moves on to its next trigger. If the tick conditions
        // fail, it just stops, even if its time is up too.
        if (CanContinueRunningOffer(type)) {
            StopExpirableOfferBecauseNoTimeLeft(type);
        } else {
            StopExpirableOffer(type);
        }
    }
}

void SpecialOffersGeneralService::BuyExpirableOffer(const IapItem& granted) {
    for (const OfferKind type : ExpirableOfferTypes) {
        if (!PackOf(type) || !PackOf(type)->Sells(granted)) continue;
        // Saved even if the offer is not running, so that it neither meets its start conditions
        // nor is restored later.
        ChangeAndSave(type, [](SavedOffer& saved) { saved.Bought = true; });
        StopExpirableOffer(type);
    }
}

void SpecialOffersPopupViewsService::ShowExpirablePopupView(OfferKind type, bool firstTimeAfterOfferHasStarted) {
    if (!PackOf(type)) return;
    OfferPresentation offer = PresentationOf(type);
    // The two locations look swapped, but the reports rely on them.
    offer.EntryPoint = firstTimeAfterOfferHasStarted ? RowOf(type).TapLocation : RowOf(type).PopupLocation;
    if (firstTimeAfterOfferHasStarted) offer.StartSound = PackOf(type)->StartSound.Key;
    ShowOfferPopup(ExpirableOfferPopup, std::move(offer));
}

void ExpirableSpecialOfferButtonViewsService::SpawnButtonViewIfDoesNotExist(OfferKind type) {
    // A repeated call adds no second button. The row added below is what lets TryGetButtonView
    // find the button by its type.
    if (TryGetButtonView(type) || !PackOf(type)) return;
    SpawnOfferButton(PresentationOf(type), [type] {
        ShowExpirablePopupView(type, false);
    }).Add(ExpirableSpecialOfferButton{type});
}

void ExpirableSpecialOfferButtonViewsService::DespawnButtonView(OfferKind type) {
    DespawnOfferButton(TryGetButtonView(type));
}
