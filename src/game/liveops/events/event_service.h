// Queries about time-limited events.
#pragma once

#include <optional>
#include <span>
#include <string_view>
#include <vector>

#include "game/liveops/events/event_records.h"
#include "game/map/events/event_in_play.h"

struct ConsumableCurrencyData;

bool AreEventsUnlocked();

// --- the schedule. Nothing runs before events are unlocked.

std::span<const ScheduledEvent> GetRunningEvents();
std::optional<ScheduledEvent> RunningOccurrenceOf(const TimeLimitedEventData& event);
inline bool IsOnActiveTimeSpan(const TimeLimitedEventData& event) { return RunningOccurrenceOf(event).has_value(); }
const TimeLimitedEventData* GetActiveSeasonalEvent();  // the first seasonal event that runs, or null

std::optional<ScheduledEvent> NextOccurrenceOf(const TimeLimitedEventData& event);
std::vector<ScheduledEvent> GetUpcomingEvents();  // each event that does not run, the soonest first

// --- progress

bool IsStarWon(const ScheduledEvent& occurrence, int index);
int WonStarsCount(const ScheduledEvent& occurrence);
bool AreAllStarsWon(const TimeLimitedEventData& event);  // in the occurrence that runs; further runs pay nothing
bool WasStarted(const ScheduledEvent& occurrence);

// A run that was cut off by the end of the program makes the next start free.
bool HasFreeStart(const TimeLimitedEventData& event);
int TicketsToPay(const TimeLimitedEventData& event);  // for the next start
bool CanPayEntry(const TimeLimitedEventData& event);

// Makes the next ticket the season's first again, for an event marked ResetIfStartedBefore6Months that was not started
// in the last half year.
void ResetTimeLimitedEventProgress(const TimeLimitedEventData& event);

// --- tickets

const ConsumableCurrencyData* GetSeasonTicket();  // of the running season; null without one, or if that is free
int GetCollectedTicketsToday(std::string_view eventId);
int FreeTicketsLeftToday(const TimeLimitedEventData& event);
