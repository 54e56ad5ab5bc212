/*
 * Starts, restores and ends offers that run until a date, with one entity and one menu button for
 * each running offer. Initialise publishes the list of enabled offers, and again whenever their
 * config changes; each new list makes the second system compare all configured offers with their
 * saved flags and dates. A new find can activate an offer, which saves it as seen and asks for its
 * popup. The device clock or a granted purchase ends it through StopTimeLimitedOffer. The entity
 * holds the expiry that countdowns read, while the saved flags decide what a restart brings back.
 */
#include "game/economy/offers/time_limited_offers.h"

#include <cstdio>

#include "app/config/config.h"
#include "app/data/persistent.h"
#include "base/core/log.h"
#include "ecs/reactive.h"
#include "game/economy/automatic_popups/automatic_popups.h"
#include "game/map/device_time/device_time.h"
#include "game/map/finds.h"
#include "game/map/item_records.h"
#include "game/map/map_queries.h"
#include "game/map/map_service.h"
#include "services/purchases/iap_service.h"
#include "ui/sound/sounds.h"

using namespace TimeLimitedOfferService;

namespace {

const Logger logger{"TimeLimitedOffer"};

// The three flags are saved separately for each offer Id, so renaming an Id in the config makes
// its offer count as new.
const Persistent<bool> OfferSeen{"Game.Trovara.TimeLimitedOffer.OfferSeen.{0}"};
const Persistent<bool> OfferCompleted{"Game.Trovara.TimeLimitedOffer.OfferCompleted.{0}"};
const Persistent<bool> OfferBought{"Game.Trovara.TimeLimitedOffer.OfferBought.{0}"};

// An entity marked Destroyed stops counting at once, even while it still exists. The loop over
// expired offers relies on this to come to an end.
constexpr auto ActiveMatcher = All<ActiveTimeLimitedOffer>().None<Destroyed>();

const TrovaraTimeLimitedOfferConfig& Rules() { return Config<TrovaraTimeLimitedOfferConfig>(); }

GameEntity ActiveEntity(std::string_view id) {
    for (const GameEntity entity : Game().Group(ActiveMatcher)) {
        if (entity.Get<ActiveTimeLimitedOffer>().Id == id) return entity;
    }
    return {};
}

// Ends the offer for this run. Nothing is saved.
void Deactivate(std::string_view id) {
    if (const GameEntity active = ActiveEntity(id)) active.Set<Destroyed>(true);
    for (const GameEntity button : Game().Group(All<TimeLimitedOfferMenuButton>().None<ViewBeingDestroyed>())) {
        if (button.Get<TimeLimitedOfferMenuButton>().Id == id) DespawnOfferButton(button);
    }
}

// Needs an OfferConfig, which both ways to a running offer have tested. The lambda keeps a
// reference to the offer, so the offer must outlive the button and the popup.
OfferPresentation PresentationOf(const TimeLimitedOfferData& offer) {
    OfferPresentation presentation = offer.OfferConfig->Presentation();
    presentation.BackgroundColor = offer.OfferConfig->BackgroundColor;
    presentation.TextColor = offer.OfferConfig->TextColor;
    presentation.TimeLeft = [&offer] { return TimeLeft(offer); };
    return presentation;
}

// With an empty list of modes this is false on every map.
bool HasButtonOnThisMap() { return std::ranges::any_of(Rules().GameModesWithOfferButton, IsPlayerOnMapOfMode); }

// Gives the offer its one entity and its one button.
void CreateActiveTimeLimitedOfferEntity(const TimeLimitedOfferData& offer, DateTime expireTime) {
    // An offer that already runs only gets its new expiry. If a remote Duration goes from 3600 to
    // 7200, the countdown of the existing button gains an hour, because it reads the entity each
    // time.
    if (const GameEntity active = ActiveEntity(offer.Id)) {
        active.Replace(ActiveTimeLimitedOffer{offer.Id, expireTime});
        return;
    }
    Game().Create(ActiveTimeLimitedOffer{offer.Id, expireTime});
    logger.Info("TLO SpawnMenuButton: {}", offer.Id);
    SpawnOfferButton(
        PresentationOf(offer), [&offer] { ShowTimeLimitedOfferPopupView(offer); }, HasButtonOnThisMap)
        .Add(TimeLimitedOfferMenuButton{offer.Id});
}

class TimeLimitedOfferInitializeSystem {
public:
    void Initialise(ConfigCatalog& configs, IapService& store) {
        ListEnabledOffers();
        changes = configs.Changed.Connect([](std::string_view name) {
            if (name == "TrovaraTimeLimitedOffer") ListEnabledOffers();
        });
        grants = store.ItemGranted.Connect(MarkAsBought);
    }
    void TearDown() {
        changes.Stop();
        grants.Stop();
    }

private:
    // The record is replaced even if the list is the same, since a change of Duration alone must
    // also reach the running offers.
    static void ListEnabledOffers() { Game().Replace(EnabledTimeLimitedOffers{GetAllActiveTimeLimitedOffers()}); }

    static void MarkAsBought(const IapItem& granted) {
        // Looks through all configured offers, not just the running ones: an offer bought before
        // it started is marked too, and a product sold by two offers ends both.
        for (const AssetRef<TimeLimitedOfferData>& offer : Rules().TimeLimitedOffers) {
            if (!offer->OfferConfig || !offer->OfferConfig->Sells(granted)) continue;
            OfferBought[offer->Id].Set(true);
            StopTimeLimitedOffer(offer->Id);
        }
    }

    Connection changes, grants;
};

// Restores the running offers at the start, and follows changes of their remote values.
struct CheckIfTimeLimitedOfferIsActiveSystem : Reactive {
    CheckIfTimeLimitedOfferIsActiveSystem()
        : Reactive(Added<EnabledTimeLimitedOffers>(), [](GameEntity) {
              // Goes through the whole config instead of the enabled list, so that an offer that
              // has just been disabled is found and deactivated.
              for (const AssetRef<TimeLimitedOfferData>& offer : Rules().TimeLimitedOffers) Follow(*offer);
          }) {}

    static void Follow(const TimeLimitedOfferData& offer) {
        if (!offer.IsActiveAndRunning()) return Deactivate(offer.Id);
        // The date exists here, because IsActiveAndRunning is false without one.
        const DateTime expiry = *offer.TryGetExpireDate();
        logger.Info("TLO First Activation : {} : expireTime : {} : currentTime : {}", offer.Id, ToText(expiry),
                    ToText(DeviceTime()));
        CreateActiveTimeLimitedOfferEntity(offer, expiry);
    }
};

struct TimeLimitedOfferCheckIfActiveOffersExpiredSystem : Reactive {
    TimeLimitedOfferCheckIfActiveOffersExpiredSystem()
        : Reactive(
              Added<DeviceTimeSeconds>(), [](GameEntity) { return bool(FirstExpired()); },
              [](GameEntity) {
                  // Searches again from the beginning after each stop, so the group is not changed
                  // in the middle of a walk through it.
                  while (const GameEntity offer = FirstExpired()) {
                      // The copy keeps the id usable while stopping the offer changes the entity
                      // it came from.
                      StopTimeLimitedOffer(std::string(offer.Get<ActiveTimeLimitedOffer>().Id));
                  }
              }) {}

    static GameEntity FirstExpired() {
        for (const GameEntity entity : Game().Group(ActiveMatcher)) {
            if (entity.Get<ActiveTimeLimitedOffer>().ActiveUntil <= DeviceTime()) return entity;
        }
        return {};
    }
};

struct TimeLimitedOfferItemCollectSystem : Reactive {
    TimeLimitedOfferItemCollectSystem()
        : Reactive(Added<Collected>(), IsNewFind, [](std::span<const GameEntity>) {
              // Runs once for a batch of finds, as the condition looks at the total and not at the
              // single item.
              for (const TimeLimitedOfferData* offer : Game().Get<EnabledTimeLimitedOffers>().Value) {
                  if (offer->CheckIfNeedsToBeActivated()) Activate(*offer);
              }
          }) {}

    static void Activate(const TimeLimitedOfferData& offer) {
        const DateTime expiry = *offer.TryGetExpireDate();
        logger.Info("ActivateOffer : {}, {}", offer.Id, ToText(expiry));
        // This flag lets Follow restore the offer after a restart and keeps
        // CheckIfNeedsToBeActivated from starting it a second time.
        OfferSeen[offer.Id].Set(true);
        CreateActiveTimeLimitedOfferEntity(offer, expiry);
        // The offer may end between this request and the opening, so the time left is the
        // condition for the popup.
        OpenWhenUndisturbed(
            TimeLimitedOfferPopup, [&offer] { return TimeLeft(offer).has_value(); },
            [&offer] {
                ShowTimeLimitedOfferPopupView(offer);
                if (offer.OfferConfig->StartSound) CreateAppAudio(offer.OfferConfig->StartSound.Key);
            });
    }
};

}  // namespace

std::optional<DateTime> ParseDayFirst(const std::string& text) {
    unsigned day = 0, month = 0, year = 0, hour = 0, minute = 0, second = 0;
    // The separators are read but not counted, so three values mean a full date. "24/11/2028
    // 18:30" gives five and becomes 2028-11-24T18:30:00, the missing seconds staying 0.
    // "2028-11-24 18:30" stops after "20" with one value and is passed on as ISO text with a "T"
    // for the space. Empty text also takes that second way.
    const int read = std::sscanf(text.c_str(), "%2u%*1[/.-]%2u%*1[/.-]%4u %2u:%2u:%2u", &day, &month, &year, &hour,
                                 &minute, &second);
    const std::string iso = read < 3 ? ReplaceFirst(text, " ", "T")
                                     : fmt::format("{:04}-{:02}-{:02}T{:02}:{:02}:{:02}",
                                                   year < 100 ? year + 2000 : year, month, day, hour, minute, second);
    DateTime time;
    if (!FromText(iso, time)) return std::nullopt;
    return time;
}

bool TimeLimitedOfferData::IsActiveAndRunning() const {
    // An empty date compares as less than any time, so an offer with an unreadable date does not
    // run. Completed is not consulted: the date and the seen flag decide.
    return *IsEnabled && OfferConfig && OfferSeen[Id].Get() && TryGetExpireDate() > DeviceTime();
}

bool TimeLimitedOfferData::IsCompleted() const { return OfferCompleted[Id].Get(); }
bool TimeLimitedOfferData::IsBought() const { return OfferBought[Id].Get(); }

std::optional<DateTime> TimeLimitedOfferBlackFridayData::TryGetExpireDate() const {
    // Only a date that could be read is kept; an unreadable one is parsed again at each call.
    if (!startCacheDate) startCacheDate = ParseDayFirst(*StartDateRequirement);
    if (!startCacheDate) return std::nullopt;
    // Duration is read anew each time: a start of 24/11/2028 00:00 and 86400 seconds give
    // 25/11/2028 00:00.
    return *startCacheDate + std::chrono::seconds(*Duration);
}

bool TimeLimitedOfferBlackFridayData::IsActiveAndRunning() const {
    return TimeLimitedOfferData::IsActiveAndRunning() && !IsBought();
}

bool TimeLimitedOfferBlackFridayData::CheckIfNeedsToBeActivated() const {
    // The threshold is inclusive: with 50 required, the fiftieth find starts the offer. If the end
    // has already passed, nothing starts.
    return *IsEnabled && OfferConfig && TotalFinds() >= *TotalRequiredItemCollected && !OfferSeen[Id].Get() &&
           !IsBought() && TryGetExpireDate() > DeviceTime();
}

namespace TimeLimitedOfferService {

std::vector<const TimeLimitedOfferData*> GetAllActiveTimeLimitedOffers() {
    std::vector<const TimeLimitedOfferData*> offers;
    for (const AssetRef<TimeLimitedOfferData>& offer : Rules().TimeLimitedOffers) {
        if (*offer->IsEnabled) offers.push_back(offer.Get());
    }
    return offers;
}

std::vector<const TimeLimitedOfferData*> GetAllActiveAndRunningTimeLimitedOffers() {
    std::vector<const TimeLimitedOfferData*> offers = GetAllActiveTimeLimitedOffers();
    // Judged by saved flags and dates, whereas TimeLeft asks for the entity.
    std::erase_if(offers, [](const TimeLimitedOfferData* offer) { return !offer->IsActiveAndRunning(); });
    return offers;
}

const TimeLimitedOfferData* TryGetTimeLimitedOfferWithId(std::string_view id) {
    for (const AssetRef<TimeLimitedOfferData>& offer : Rules().TimeLimitedOffers) {
        if (offer->Id == id) return offer.Get();
    }
    return nullptr;
}

std::optional<TimeSpan> TimeLeft(const TimeLimitedOfferData& offer) {
    const GameEntity active = ActiveEntity(offer.Id);
    if (!active) return std::nullopt;
    // Can be zero or negative for a moment, until the expiry system has reacted to the clock.
    // Callers here test only whether there is a value.
    return active.Get<ActiveTimeLimitedOffer>().ActiveUntil - DeviceTime();
}

void StopTimeLimitedOffer(const std::string& id) {
    // Saved before the entity goes, for an expired offer as well as a bought one.
    OfferCompleted[id].Set(true);
    Deactivate(id);
}

void ShowTimeLimitedOfferPopupView(const TimeLimitedOfferData& offer) {
    if (TimeLeft(offer)) ShowOfferPopup(TimeLimitedOfferPopup, PresentationOf(offer));
}

}  // namespace TimeLimitedOfferService

TimeLimitedOfferFeature::TimeLimitedOfferFeature() : Feature("TimeLimitedOfferFeature") {
    Add<TimeLimitedOfferInitializeSystem>();
    Add<CheckIfTimeLimitedOfferIsActiveSystem>();
    Add<TimeLimitedOfferCheckIfActiveOffersExpiredSystem>();
    Add<TimeLimitedOfferItemCollectSystem>();
}
