/*
 * Registers the data, configs and views of the timed events, and adds a printout and a page of
 * cheats. PrintEvents copies the state of the game into plain structs, which Fields turns into
 * named JSON values; the play tests read these by paths such as events.run.level. The cheats act
 * through the same records as the game, so the usual systems answer them.
 */
#include "game/liveops/events/register.h"

#include "app/debug/debug_page.h"
#include "app/startup/registry.h"
#include "base/containers/ordered_map.h"
#include "base/records/json.h"
#include "game/liveops/events/event_conditions.h"
#include "game/liveops/events/event_service.h"
#include "game/liveops/events/ticket_spawner.h"
#include "game/map/device_time/device_time.h"
#include "game/map/level_timer_records.h"
#include "game/model/events/event_ads_config.h"
#include "game/model/events/event_data.h"
#include "ui/texts/durations.h"

namespace {

struct EventLine {
    int SecondsLeft = 0, StartsIn = 0, Stars = 0, TicketsToday = 0;
    bool FreeStart = false;
};
struct RunLine {
    std::string Id;
    int Level = 0, Seconds = 0, Stars = 0;
};
// Events holds the upcoming ones as well as those in Running. Without a run, Run is printed as
// null.
struct EventsLine {
    bool Unlocked = false;
    std::vector<std::string> Running;
    OrderedMap<std::string, EventLine> Events;
    std::optional<RunLine> Run;
};

template <class F>
void Fields(F& f, EventLine& e) {
    f("secondsLeft", e.SecondsLeft);
    f("startsIn", e.StartsIn);
    f("stars", e.Stars);
    f("freeStart", e.FreeStart);
    f("ticketsToday", e.TicketsToday);
}
template <class F>
void Fields(F& f, RunLine& r) {
    f("id", r.Id);
    f("level", r.Level);
    f("seconds", r.Seconds);
    f("stars", r.Stars);
}
template <class F>
void Fields(F& f, EventsLine& e) {
    f("unlocked", e.Unlocked);
    f("running", e.Running);
    f("events", e.Events);
    f("run", e.Run);
}

EventLine LineOf(const ScheduledEvent& occurrence, bool isRunning) {
    // One of the two times is 0, depending on whether the occurrence runs or is still to come.
    return {.SecondsLeft = isRunning ? SecondsRoundedUp(TimeUntil(occurrence.End)) : 0,
            .StartsIn = isRunning ? 0 : SecondsRoundedUp(TimeUntil(occurrence.Start)),
            .Stars = WonStarsCount(occurrence),
            .TicketsToday = GetCollectedTicketsToday(occurrence.Event->Id),
            .FreeStart = HasFreeStart(*occurrence.Event)};
}

RunLine LineOf(const EventRun& run, const GameContext& game) {
    // During a level the time and stars are read live; while loading, or once the timer has
    // stopped, the values stored in the run count.
    const bool isTiming = !run.IsLoading && game.Has<LevelTimer>() && !game.Has<LevelTimerStopped>();
    // The stored level counts from 0, so a value of 1 is printed as level 2.
    return {.Id = run.Occurrence.Event->Id,
            .Level = game.Get<TimeLimitedEventCurrentLevel>().Value + 1,
            .Seconds = static_cast<int>(isTiming ? game.Get<LevelTimer>().Value : run.Seconds),
            .Stars = isTiming ? run.Occurrence.Event->FulfilledRewardsCount() : run.Stars};
}

std::string PrintEvents() {
    const GameContext* game = Maybe<GameContext>();
    // Also covers a game whose schedule has not been read yet.
    if (!game || !game->Has<TimeLimitedEvents>()) return "{}";
    EventsLine line{.Unlocked = AreEventsUnlocked()};
    for (const ScheduledEvent& occurrence : GetRunningEvents()) {
        line.Running.push_back(occurrence.Event->Id);
        line.Events[occurrence.Event->Id] = LineOf(occurrence, true);
    }
    // Lines are kept by id: an event that is in both lists would end up with this line.
    for (const ScheduledEvent& occurrence : GetUpcomingEvents())
        line.Events[occurrence.Event->Id] = LineOf(occurrence, false);
    if (const EventRun* run = game->Find<EventRun>()) line.Run = LineOf(*run, *game);
    return WriteJson(line);
}

void ShowEventNotificationBanner() {
    if (GetRunningEvents().empty()) return;
    // Naming an event makes this a launch banner, which is marked as announced when it appears.
    Game().Create(TimeLimitedEventShowLaunchNotificationRequest{GetRunningEvents().front().Event});
}

void AddMinuteToStopwatch() {
    GameContext& game = Game();
    // Does nothing outside an event level or before its timer exists.
    if (EventInPlay() && game.Has<LevelTimer>()) game.Replace(LevelTimer{game.Get<LevelTimer>().Value + 60});
}

DebugPage TimeLimitedEventsCheats() {
    if (!Maybe<GameContext>()) return {};
    return {"Events",
            {
                {.Name = "ShowEventNotificationBanner", .Run = ShowEventNotificationBanner, .ClosesPanel = true},
                {.Name = "Add a minute", .Run = AddMinuteToStopwatch},
            }};
}

}  // namespace

void RegisterEvents(Registry& registry) {
    registry.AddChoice<TimeLimitedEventLevelConditionData, BaseConditionData>();
    registry.AddChoice<TimeLimitedEventTimeConditionData, BaseConditionData>();
    registry.AddAsset<TimeLimitedEventConditionalRewardsData>("event-stars");
    registry.AddAsset<TimeLimitedEventData>("events");
    registry.AddAsset<TimeLimitedEventVariantsData>("event-variants");
    registry.AddAssetKind<ConsumableCollectableSeasonalEventSpawnerData, ConsumableCollectableSpawnerData>(
        "pickup-spawners/tickets");
    // UpdateTimeLimitedEventsSystem compares the names of changed configs with this one, so the
    // two must stay equal.
    registry.AddConfig<EventsConfig>("TrovaraEvents");
    registry.AddConfig<EventAdsConfig>("Trovara");
    RegisterEventViews(registry);
    // The name is the first part of the paths in the play tests.
    registry.AddPrint("events", PrintEvents);
    registry.AddDebugPage(TimeLimitedEventsCheats);
}
