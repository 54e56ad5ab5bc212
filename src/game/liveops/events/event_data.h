// A time-limited event: a series of its own levels, with tickets and rewards.
#pragma once

#include "app/data/persistent.h"
#include "base/records/asset_ref.h"
#include "game/model/products/consumable_data.h"

#include <string>
#include <vector>

class Object;
struct MapData;

struct TimeLimitedEventData {
    std::string Id;  // used in saved keys
    std::vector<AssetRef<MapData>> Levels;
    bool ResetIfStartedBefore6Months = false;  // for yearly events: resets old progress
    BuyCost EntryCost;                         // its currency is the event's ticket
    AssetRef<Object> TicketItemTemplate;       // a free ticket as a pickup

    bool IsFreeEntry() const { return EntryCost.BuyType == BuyType::Free; }
};

// The versions of one event.
struct TimeLimitedEventVariantsData {
    std::vector<AssetRef<TimeLimitedEventData>> Variants;
    IntRcValueReference Version = 0;

    // An unknown version falls back to the first. Returns null if there are no variants.
    const TimeLimitedEventData* GetCurrentVariant() const {
        if (Variants.empty()) return nullptr;
        return Variants[*Version >= 0 && *Version < std::ssize(Variants) ? *Version : 0].Get();
    }
};

struct EventsConfig {
    int EventsUnlockMapsCountRequirement = 0;  // classic maps to complete before events unlock
    int EventsMaxLevels = 0;                   // longer events are cut to this length
    int StPatrickVersion = 0;                  // version 2 gives the lantern
    int SeasonalEventFreeTicketSpawnTimer = 0, SeasonalEventFreeTicketRetrySpawnTimer = 0;  // seconds
};

namespace saved {

// {0} is replaced by the id of the event.
inline const Persistent<DateTime> EventStarted{"Game.Trovara.TimeLimitedEvents.{0}.Started"};
inline const Persistent<int> EventTickets{"Game.Trovara.TimeLimitedEvents.{0}.TicketsCollected"};
inline const Persistent<int> EventRewards{"Game.Trovara.TimeLimitedEvents.{0}.RewardsProgress"};

}  // namespace saved

template <class F>
void Fields(F& f, TimeLimitedEventData& e) {
    f("Id", e.Id);
    f("Levels", e.Levels);
    f("ResetIfStartedBefore6Months", e.ResetIfStartedBefore6Months);
    f("EntryCost", e.EntryCost);
    f("TicketItemTemplate", e.TicketItemTemplate);
}
template <class F>
void Fields(F& f, TimeLimitedEventVariantsData& v) {
    f("Variants", v.Variants);
    f("Version", v.Version);
}
template <class F>
void Fields(F& f, EventsConfig& c) {
    f("EventsUnlockMapsCountRequirement", c.EventsUnlockMapsCountRequirement).Remote();
    f("EventsMaxLevels", c.EventsMaxLevels).Remote();
    f("StPatrickVersion", c.StPatrickVersion).Remote();
    f("SeasonalEventFreeTicketSpawnTimer", c.SeasonalEventFreeTicketSpawnTimer).Remote();
    f("SeasonalEventFreeTicketRetrySpawnTimer", c.SeasonalEventFreeTicketRetrySpawnTimer).Remote();
}
