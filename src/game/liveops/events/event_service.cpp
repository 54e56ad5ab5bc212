/*
 * Answers which events run, which come next, which stars are won and what the next start costs.
 * What runs is read from the RunningEvents record in the game context, while later starts are
 * worked out from the config's schedule rows and the device clock. Progress is kept in saved
 * values: stars for one occurrence, but the start time, the open run and the tickets for the
 * event's id.
 */
#include "game/liveops/events/event_service.h"

#include <algorithm>
#include <bit>

#include "app/config/config.h"
#include "base/text/text.h"
#include "game/economy/inventory_records.h"
#include "game/map/device_time/device_time.h"
#include "game/model/events/event_data.h"
#include "game/model/progression/world_progress.h"

// The key joins the event's id with the start's text up to its 'T', so a rerun from another date
// has its own stars. Another key format would lose sight of the stars already saved.
Persistent<int> saved::EventRewards(const ScheduledEvent& occurrence) {
    const std::string start = ToText(occurrence.Start);
    return Persistent<int>(fmt::format("Game.Trovara.TimeLimitedEvents.{}.RewardsProgress.{}", occurrence.Event->Id,
                                       start.substr(0, start.find('T'))));
}

bool AreEventsUnlocked() {
    return CompletedWorldsCount(ProgressionType::Default) >= Config<EventsConfig>().EventsUnlockMapsCountRequirement;
}

// The span owns nothing. RunningOccurrenceOf returns a copy for callers that keep an occurrence.
std::span<const ScheduledEvent> GetRunningEvents() {
    const RunningEvents* running = Game().Find<RunningEvents>();
    return running ? running->Value : std::span<const ScheduledEvent>();
}

std::optional<ScheduledEvent> RunningOccurrenceOf(const TimeLimitedEventData& event) {
    for (const ScheduledEvent& running : GetRunningEvents()) {
        if (running.Event->Id == event.Id) return running;
    }
    return std::nullopt;
}

const TimeLimitedEventData* GetActiveSeasonalEvent() {
    for (const ScheduledEvent& running : GetRunningEvents()) {
        if (running.Event->IsSeasonal()) return running.Event;
    }
    return nullptr;
}

std::optional<ScheduledEvent> NextOccurrenceOf(const TimeLimitedEventData& event) {
    std::optional<ScheduledEvent> soonest;
    for (const EventScheduleRow& row : Config<EventsConfig>().Schedules) {
        const std::optional<EventOccurrence> next = NextOccurrence(row, event.Id, DeviceTimeUtc());
        // Several rows may schedule one event. The strict comparison keeps the earlier row when
        // two starts are equal.
        if (next && (!soonest || next->Start < soonest->Start)) soonest = {&event, next->Start, next->End};
    }
    return soonest;
}

std::vector<ScheduledEvent> GetUpcomingEvents() {
    std::vector<ScheduledEvent> upcoming;
    for (const TimeLimitedEventData* event : Game().Get<TimeLimitedEvents>().Value) {
        const std::optional<ScheduledEvent> next = NextOccurrenceOf(*event);
        if (next && !IsOnActiveTimeSpan(*event)) upcoming.push_back(*next);
    }
    std::ranges::stable_sort(upcoming, {}, &ScheduledEvent::Start);
    return upcoming;
}

// Each star is one bit: 0b101 means that stars 0 and 2 are won, a count of 2. std::popcount takes
// only unsigned types.
static unsigned WonStars(const ScheduledEvent& occurrence) {
    return static_cast<unsigned>(saved::EventRewards(occurrence).Get());
}

bool IsStarWon(const ScheduledEvent& occurrence, int index) { return (WonStars(occurrence) >> index & 1) != 0; }
int WonStarsCount(const ScheduledEvent& occurrence) { return std::popcount(WonStars(occurrence)); }

bool AreAllStarsWon(const TimeLimitedEventData& event) {
    const std::optional<ScheduledEvent> running = RunningOccurrenceOf(event);
    return running && WonStarsCount(*running) == std::ssize(event.GetRewards());
}

// The start is saved per event, so it counts for this occurrence only from Start up to, but not
// including, End.
bool WasStarted(const ScheduledEvent& occurrence) {
    const DateTime started = saved::EventStarted[occurrence.Event->Id].Get();
    return occurrence.Start <= started && started < occurrence.End;
}

bool HasFreeStart(const TimeLimitedEventData& event) {
    const EventRun* run = Game().Find<EventRun>();
    // An open flag while this very event is in play belongs to the current run and makes nothing
    // free.
    return saved::EventRunOpen[event.Id].Get() && !(run && run->Occurrence.Event == &event);
}

int TicketsToPay(const TimeLimitedEventData& event) {
    return event.IsFreeEntry() || HasFreeStart(event) ? 0 : event.EntryCost.CurrencyAmount;
}

bool CanPayEntry(const TimeLimitedEventData& event) {
    const int tickets = TicketsToPay(event);
    // Zero is tested first, so the currency of an event with free entry is not read.
    return tickets == 0 || HeldAmount(event.EntryCost.CurrencyData->Type) >= tickets;
}

static void ResetTicketsCollected(const TimeLimitedEventData& event) { saved::EventTickets[event.Id].Delete(); }

void ResetTimeLimitedEventProgress(const TimeLimitedEventData& event) {
    constexpr std::chrono::days HalfAYear{180};
    const DateTime started = saved::EventStarted[event.Id].Get();
    // Exactly 180 days still keeps the tickets. The saved stars are not touched.
    if (event.ResetIfStartedBefore6Months && DeviceTimeUtc() - started > HalfAYear) ResetTicketsCollected(event);
}
