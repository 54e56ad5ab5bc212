/*
 * Checks the content of the time-limited events and reports faults with file and line instead of
 * stopping at the first bad event. CheckEvents goes through the asset records, asks FaultOf about
 * each event, and then checks the schedule once as a whole. The schedule check looks for
 * incomplete rows, unknown ids and seasons that overlap when the rows are played forward in time.
 */
#include "game/liveops/events/event_check.h"

#include <map>

#include "app/assets/asset_files.h"
#include "app/assets/assets.h"
#include "app/config/config.h"
#include "base/files/files.h"
#include "base/records/problems.h"
#include "game/model/config/less_free_boosters_config.h"
#include "game/model/events/event_data.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/worlds/world_data.h"

namespace {

// An event that only replaces another one needs no dates of its own.
bool HasDates(const TimeLimitedEventData& event) {
    // Compares addresses, so the reference must lead to this very object and not to one with an
    // equal Id.
    const auto isIt = [&event](const AssetRef<TimeLimitedEventData>& other) { return other.Get() == &event; };
    return std::ranges::any_of(Config<LessFreeBoostersConfig>().LessRewardsForHuntFeverEventData, isIt) ||
           std::ranges::any_of(Config<EventsConfig>().Schedules, [&event](const EventScheduleRow& row) {
               return std::ranges::find(row.Ids, event.Id) != row.Ids.end();
           });
}

// Returns what is wrong with the event, or nothing.
std::string_view FaultOf(const TimeLimitedEventData& event) {
    // The first fault wins, so an event shows its next one only after this is mended. The results
    // are all literals, so the returned view stays valid.
    if (event.Levels.empty()) return "has no levels";
    for (const EventLevelData& level : event.Levels) {
        // A missing map and a map without a mode both end as null here and get the same message.
        const GameModeData* mode = level.Map.Get() ? level.Map->GameMode.Get() : nullptr;
        if (!mode || !IsTimeLimitedEvent(mode->Type)) return "has a level whose map is not in an event mode";
    }
    const auto pays = [](const auto& star) { return star.Get() && !star->BaseRewards.empty(); };
    // The count must match exactly; a fourth star is as wrong as a missing one.
    if (event.Rewards.size() != TimeLimitedEventData::StarsCount || !std::ranges::all_of(event.Rewards, pays)) {
        return "needs three stars, each with a reward";
    }
    const BuyCost& cost = event.EntryCost;
    const bool costsTickets = cost.BuyType == BuyType::Currency && cost.CurrencyData && cost.CurrencyAmount > 0;
    if (!event.IsFreeEntry() && !costsTickets) return "must be free or cost tickets";
    if (!HasDates(event)) return "has no dates: none of the Schedules in config/TrovaraEvents.json names its Id";
    return event.Name.empty() ? "has no Name" : "";
}

// Four years after the last row has begun, every date of a yearly row has come, in a leap year too.
std::vector<EventOccurrence> OccurrencesOf(const std::string& id, const std::vector<EventScheduleRow>& rows) {
    // Needs at least one row, because the maximum of an empty range is undefined. The 4 * 366 =
    // 1464 days exceed the 1461 of four years with a leap day.
    const DateTime until = std::ranges::max(rows, {}, &EventScheduleRow::Start).Start + std::chrono::days{4 * 366};
    std::vector<EventOccurrence> occurrences;
    for (const EventScheduleRow& row : rows) {
        // Searches from just before the row's start, so that an occurrence at exactly that moment
        // is found too. The loop then moves on from each start to the next.
        auto next = NextOccurrence(row, id, row.Start - TimeSpan{1});
        for (; next && next->Start < until; next = NextOccurrence(row, id, next->Start)) occurrences.push_back(*next);
    }
    return occurrences;
}

void CheckSchedule(const std::string& file, Problems& problems) {
    // An unreadable file gives an empty text, which only costs the line numbers; the faults are
    // still reported.
    const std::string text = ReadFile(file).value_or("");
    const std::vector<EventScheduleRow>& rows = Config<EventsConfig>().Schedules;
    // Serves both as the set of known ids and as the list of seasons below.
    std::map<std::string, bool> isSeasonal;
    for (const auto& [key, event] : Assets<TimeLimitedEventData>()) isSeasonal[event.Id] = event.IsSeasonal();

    for (const EventScheduleRow& row : rows) {
        if (!row.IsComplete()) problems.Add(file, LineOf(text, {"Schedules"}), "a schedule needs Ids, Every and Lasts");
        for (const std::string& id : row.Ids) {
            if (!isSeasonal.contains(id))
                problems.Add(file, LineOf(text, {id}), "the schedule names the unknown event '{}'", id);
        }
    }
    // OccurrencesOf must not be called without rows.
    if (rows.empty()) return;

    std::vector<EventOccurrence> seasons;
    for (const auto& [id, isSeason] : isSeasonal) {
        if (isSeason) std::ranges::copy(OccurrencesOf(id, rows), std::back_inserter(seasons));
    }
    std::ranges::sort(seasons, {}, &EventOccurrence::Start);
    // Neighbours are enough: sorted by start, if a later season begins before one ends, so does
    // the one right after it. A season may begin at the moment another ends. Only the first
    // overlap is reported.
    const auto overlap =
        std::ranges::adjacent_find(seasons, [](const auto& a, const auto& b) { return b.Start < a.End; });
    if (overlap == seasons.end()) return;
    problems.Add(file, LineOf(text, {overlap[1].Id}), "the seasons '{}' and '{}' overlap", overlap[0].Id,
                 overlap[1].Id);
}

}  // namespace

void CheckEvents(const AssetFiles& assets, const std::string& scheduleFile, Problems& problems) {
    assets.ForEach([&](const AssetFiles::Record& record) {
        // A record is an event only if the event found under its key is the same object. Other
        // records get an empty fault and are skipped.
        const TimeLimitedEventData* event = Assets<TimeLimitedEventData>().Find(record.Key);
        const std::string_view fault = event == record.Value ? FaultOf(*event) : "";
        if (fault.empty()) return;
        const std::string file(record.File);
        problems.Add(file, LineOf(ReadFile(file).value_or(""), {record.Key}), "{}: {}", record.Key, fault);
    });
    CheckSchedule(scheduleFile, problems);
}
