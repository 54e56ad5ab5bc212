// The two offers that run for a time: Starter for players who have never paid, and Pro for those who have paid much.
// Each starts when enough finds have been counted towards its trigger, and waits for its next trigger when its time is
// up. Their times are local.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/core/clock.h"
#include "base/core/predicate.h"
#include "game/economy/offers/offer_pack.h"

enum class ExpirableSpecialOfferType { Starter = 0, Pro = 1 };  // the numbers are saved
constexpr ExpirableSpecialOfferType ExpirableOfferTypes[] = {ExpirableSpecialOfferType::Starter,
                                                             ExpirableSpecialOfferType::Pro};

struct ExpirableSpecialOfferConfiguration : OfferPackData {};

// A local time that is saved with its offset: 2027-01-02T03:04:05.5-08:00. Older saves end in Z and mean the local time
// as well. A time that was saved in another time zone is read as the local time of that moment.
struct SavedLocalTime {
    DateTime Value;
};
std::string ToText(SavedLocalTime time);
bool FromText(std::string_view text, SavedLocalTime& time);

struct ExpirableSpecialOfferUserData {
    ExpirableSpecialOfferType ExpirableType = {};
    bool Bought = false;
    int CurrentItemTriggerIndex = 0;
    int ItemsCollectedTowardsTrigger = 0;  // never reset, so the triggers are cumulative
    bool AllItemTriggersCompleted = false;
    SavedLocalTime StartTime = {};
    TimeSpan Duration = {};  // zero if the offer never ran, or has moved on to its next trigger
};

struct ExpirableSpecialOffersUserData {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "ExpirableSpecialOfferUserData", .Unique = true};
    std::vector<ExpirableSpecialOfferUserData> ExpirableSpecialOfferPacks;
};

// One entity for each running offer.
struct ActiveExpirableSpecialOffer {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "ActiveExpirableSpecialOffer"};
    ExpirableSpecialOfferType Type = {};
};

struct ExpirableSpecialOfferButton {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "ExpirableSpecialOfferButton", .Events = {{On::Added, 67}}};
    ExpirableSpecialOfferType Type = {};
};

// They hold the configuration's values as they were when the game started.
struct ExpirableSpecialOfferPredicates {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "TrovaraExpirableSpecialOfferPredicates",
                                  .Record = "Trovara.ExpirableSpecialOfferPredicatesComponent"};
    ExpirableSpecialOfferType OfferType = {};
    std::vector<Predicate> EnabledPredicates, StartPredicates, TickPredicates;
};

namespace ExpirableSpecialOffersUserDataService {
ExpirableSpecialOfferUserData GetExpirableOfferUserData(ExpirableSpecialOfferType type);
}

namespace ExpirableSpecialOffersLogicService {
std::optional<TimeSpan> TryGetActiveOfferTimeLeft(ExpirableSpecialOfferType type);  // nothing unless it runs
}

namespace ExpirableSpecialOffersTriggersLogicService {
bool IsOfferEnabled(ExpirableSpecialOfferType type);
bool CanStartOffer(ExpirableSpecialOfferType type);
bool CanContinueRunningOffer(ExpirableSpecialOfferType type);
std::optional<int> TryGetItemsCollectedTrigger(ExpirableSpecialOfferType type);
void TryAddItemCollectedTowardsTrigger();
}  // namespace ExpirableSpecialOffersTriggersLogicService

namespace SpecialOffersGeneralService {
void Load();  // also restores the running offers
void TryStartExpirableOffers();
// Without a duration it runs for the configured one.
void StartExpirableOffer(ExpirableSpecialOfferType type, std::optional<TimeSpan> duration = {});
void StopExpirableOffer(ExpirableSpecialOfferType type);  // changes nothing that is saved
void TickAllActiveExpirableOffers();
void BuyExpirableOffer(const IapItem& granted);  // ends the offer that sells it, if there is one
}  // namespace SpecialOffersGeneralService

namespace SpecialOffersPopupViewsService {
void ShowExpirablePopupView(ExpirableSpecialOfferType type, bool firstTimeAfterOfferHasStarted);
}

namespace ExpirableSpecialOfferButtonViewsService {
void SpawnButtonViewIfDoesNotExist(ExpirableSpecialOfferType type);
void DespawnButtonView(ExpirableSpecialOfferType type);
}  // namespace ExpirableSpecialOfferButtonViewsService

template <class F>
void Fields(F& f, ExpirableSpecialOfferConfiguration& c) {
    Fields(f, static_cast<OfferPackData&>(c));
}
