// A time-limited event: a run of levels on one stopwatch, with stars to win. The feature is in game/liveops/events.
#pragma once

#include <algorithm>
#include <string>
#include <vector>

#include "base/math/math.h"
#include "base/records/asset_ref.h"
#include "ecs/row.h"
#include "game/model/events/event_schedule.h"
#include "game/model/products/conditional_rewards.h"
#include "game/model/products/consumable_data.h"
#include "game/model/worlds/event_level_data.h"

class Object;
struct Picture;

// One star of an event.
struct TimeLimitedEventConditionalRewardsData : ConditionalRewardsData {};

struct TimeLimitedEventData {
    using Stars = std::vector<AssetRef<TimeLimitedEventConditionalRewardsData>>;
    static constexpr int StarsCount = 3;

    std::string Id;                 // used in saved keys
    std::string Name, Description;  // keys of texts
    Color MainColor;
    AssetRef<Picture> Card, Icon;
    std::vector<EventLevelData> Levels;
    Stars Rewards;                             // the easiest first; read them through GetRewards
    bool ResetIfStartedBefore6Months = false;  // for yearly events: resets old progress
    BuyCost EntryCost;                         // its currency is the event's ticket
    AssetRef<Object> TicketItemTemplate;       // a free ticket as a pickup

    static const TimeLimitedEventData* FindById(std::string_view id);  // null if there is none

    int LevelsCount() const;
    bool IsFreeEntry() const { return EntryCost.BuyType == BuyType::Free; }
    bool IsSeasonal() const;  // by the mode of its levels

    // The experiment with fewer rewards replaces those of the weekend hunt.
    const Stars& GetRewards() const;
    int FulfilledRewardsCount() const;  // the stars that the run in play still holds
};

// The list of all events. Of an event with variants it holds the current one.
struct TimeLimitedEvents {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "TimeLimitedEvents", .Unique = true};
    std::vector<const TimeLimitedEventData*> Value;
};

// The versions of one event.
struct TimeLimitedEventVariantsData {
    std::vector<AssetRef<TimeLimitedEventData>> Variants;
    IntRcValueReference Version = 0;

    // The version is clamped to the list. Returns null if there are no variants.
    const TimeLimitedEventData* GetCurrentVariant() const {
        if (Variants.empty()) return nullptr;
        return Variants[std::clamp(*Version, 0, static_cast<int>(Variants.size()) - 1)].Get();
    }
};

struct EventsConfig {
    int EventsUnlockMapsCountRequirement = 0;  // classic maps to complete before events unlock
    int EventsMaxLevels = 0;                   // longer events are cut to this length
    int StPatrickVersion = 0;                  // version 2 gives the lantern
    int SeasonalEventFreeTicketSpawnTimer = 0, SeasonalEventFreeTicketRetrySpawnTimer = 0;  // seconds
    int SeasonalEventFreeTicketsPerDay = 0;
    bool SeasonalDoubleTicketRV = false;
    bool SeasonalEventForceEnableBundles = false;  // sells the tickets of all seasons at any time
    int EventsReminderFindsBetween = 0, EventsReminderMaxTimes = 0;
    std::vector<EventScheduleRow> Schedules;
};

template <class F>
void Fields(F& f, TimeLimitedEventConditionalRewardsData& r) {
    Fields(f, static_cast<ConditionalRewardsData&>(r));
}
template <class F>
void Fields(F& f, TimeLimitedEventData& e) {
    f("Id", e.Id);
    f("Name", e.Name);
    f("Description", e.Description);
    f("MainColor", e.MainColor);
    f("Card", e.Card);
    f("Icon", e.Icon);
    f("Levels", e.Levels);
    f("Rewards", e.Rewards);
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
    f("SeasonalEventFreeTicketsPerDay", c.SeasonalEventFreeTicketsPerDay).Remote();
    f("SeasonalDoubleTicketRV", c.SeasonalDoubleTicketRV).Remote();
    f("SeasonalEventForceEnableBundles", c.SeasonalEventForceEnableBundles).Remote();
    f("EventsReminderFindsBetween", c.EventsReminderFindsBetween).Remote();
    f("EventsReminderMaxTimes", c.EventsReminderMaxTimes).Remote();
    f("Schedules", c.Schedules).Remote();
}
