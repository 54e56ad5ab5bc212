// The records and the saved values of the time-limited events.
#pragma once

#include <vector>

#include "app/data/persistent.h"
#include "base/core/clock.h"
#include "ecs/row.h"

struct MapData;
struct TimeLimitedEventData;

// An event in one of its occurrences.
struct ScheduledEvent {
    const TimeLimitedEventData* Event = nullptr;
    DateTime Start, End;

    friend bool operator==(const ScheduledEvent&, const ScheduledEvent&) = default;
};

// The events that run for this player, in the order of the schedule. It is replaced when they change.
struct RunningEvents {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "RunningEvents", .Unique = true};
    std::vector<ScheduledEvent> Value;
};
// The player has opened the Events page since the last launch.
struct TimeLimitedEventsSeen {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "TimeLimitedEventsSeen", .Unique = true};
    static constexpr std::string_view SavedAs = "Game.Trovara.TimeLimitedEvents.Seen";
};

// --- these live one frame

struct TimeLimitedEventActivated {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "TimeLimitedEventActivated",
                                  .Events = {{On::Added, 245}},
                                  .Cleanup = {Ends::Entity, 245}};
    const TimeLimitedEventData* EventData = nullptr;
};
struct TimeLimitedEventEnded {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "TimeLimitedEventEnded",
                                  .Events = {{On::Added, 247}},
                                  .Cleanup = {Ends::Entity, 247}};
    const TimeLimitedEventData* EventData = nullptr;
};
// What runs or what comes next has changed.
struct TimeLimitedEventReschedulePerformed {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "TimeLimitedEventReschedulePerformed",
                                  .Events = {{On::Added, 248}},
                                  .Cleanup = {Ends::Entity, 248}};
};
struct StartTimeLimitedEventRequest {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "StartTimeLimitedEventRequest",
                                  .Events = {{On::Added, 240}},
                                  .Cleanup = {Ends::Entity, 41}};
    const TimeLimitedEventData* EventData = nullptr;
};
struct TimeLimitedEventStarted {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "TimeLimitedEventStarted",
                                  .Events = {{On::Added, 250}},
                                  .Cleanup = {Ends::Entity, 250}};
    const TimeLimitedEventData* EventData = nullptr;
};
struct TimeLimitedEventShowLaunchNotificationRequest {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "TimeLimitedEventShowLaunchNotificationRequest",
                                  .Events = {{On::Added, 249}},
                                  .Cleanup = {Ends::Entity, 19}};
    const TimeLimitedEventData* EventData = nullptr;  // null for the reminder
    float NotificationDelay = 0;                      // seconds
};
struct SeasonalEventFreeTicketCollected {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "SeasonalEventFreeTicketCollected",
                                  .Events = {{On::Added, 230}},
                                  .Cleanup = {Ends::Entity, 43}};
};
struct SeasonalEventExtraTicketCollected {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "SeasonalEventExtraTicketCollected",
                                  .Events = {{On::Added, 229}},
                                  .Cleanup = {Ends::Entity, 28}};
};

// --- a run

// Present from the start of a run until its map is left.
struct EventRun {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "EventRun", .Unique = true};
    ScheduledEvent Occurrence;     // its stars count for this one, even if it ends meanwhile
    const MapData* Map = nullptr;  // of the current level
    bool IsLoading = true;
    float Seconds = 0;  // the stopwatch at the end of the last completed level
    int Stars = 0;      // the stars that it held at that time
};
// The last level of the run is done and its stars are paid.
struct TimeLimitedEventComplete {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "TimeLimitedEventComplete", .Unique = true};
};
// On the entity of the popup that ends a run.
struct TimeLimitedEventCompletedData {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "TimeLimitedEventCompletedData"};
    const TimeLimitedEventData* Value = nullptr;
    float Seconds = 0;
    int Stars = 0;
    std::vector<int> PaidStars = {};  // the indices of those that were new
};

// On the entity of a launch banner.
struct EventBannerData {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "EventBannerData"};
    const TimeLimitedEventData* Event = nullptr;
    bool IsReminder = false;
};

namespace saved {

// {0} is replaced by the id of the event.
inline const Persistent<DateTime> EventStarted{"Game.Trovara.TimeLimitedEvents.{0}.Started"};
inline const Persistent<bool> EventRunOpen{"Game.Trovara.TimeLimitedEvents.{0}.RunOpen"};
inline const Persistent<int> EventTickets{"Game.Trovara.TimeLimitedEvents.{0}.TicketsCollected"};

// The stars won in one occurrence, one bit each. They are never cleared, or turning the clock back would pay them
// again.
Persistent<int> EventRewards(const ScheduledEvent& occurrence);

}  // namespace saved
