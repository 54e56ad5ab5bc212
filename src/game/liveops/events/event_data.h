// A time-limited event: a series of its own levels, with tickets and rewards.
#pragma once

#include "app/data/persistent.h"
#include "base/records/asset_ref.h"

#include <string>
#include <vector>

struct MapData;

struct TimeLimitedEventData {
    std::string Id;  // used in saved keys
    std::vector<AssetRef<MapData>> Levels;
    bool ResetIfStartedBefore6Months = false;  // for yearly events: resets old progress
};

struct EventsConfig {
    int EventsUnlockMapsCountRequirement = 0;  // classic maps to complete before events unlock
    int EventsMaxLevels = 0;                   // longer events are cut to this length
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
}
template <class F>
void Fields(F& f, EventsConfig& c) {
    f("EventsUnlockMapsCountRequirement", c.EventsUnlockMapsCountRequirement).Remote();
    f("EventsMaxLevels", c.EventsMaxLevels).Remote();
}
