/*
 * Settles the order of events and cleanups by giving each a numbered place, and reports those that
 * collide. The noted rows are turned into lists of holders, where Placed fills in the places that
 * the rows leave open; lookups, the clash check and the printed table all work on such lists. The
 * two lookups keep the list from the first call that needs it, so the rows must have been noted by
 * then.
 */
#include "ecs/places.h"

#include <algorithm>
#include <string>
#include <vector>

#include "base/core/enums.h"
#include "base/core/error.h"
#include "ecs/record_type.h"

namespace ecs {
namespace {

// A static inside a function is created on first use, so rows can be noted while the globals of
// other files are still being initialized.
std::vector<const Row*>& NotedRows() {
    static std::vector<const Row*> rows;
    return rows;
}

}  // namespace

// Keeps the address, so the row must outlive the list. The result lets a call serve as the
// initializer of a variable.
bool NoteUsedRow(const Row& row) {
    NotedRows().push_back(&row);
    return true;
}

// Noting another row may move the storage and leave this span dangling.
std::span<const Row* const> UsedRows() { return NotedRows(); }

namespace {

struct Holder {
    int Place;
    const Row* Record;
    std::string_view Change;
};

// Contexts are bit masks: App | Game shares with Game, but App alone does not.
bool Share(const Row& one, const Row& other) { return (one.Context & other.Context) != In{}; }

bool IsFree(const std::vector<Holder>& holders, const Row& row, int place) {
    return place > AnyPlace && place <= LastPlace && std::ranges::none_of(holders, [&](const Holder& holder) {
               return holder.Place == place && Share(*holder.Record, row);
           });
}

// Gives those without a place the last free ones, in the order of their names.
std::vector<Holder> Placed(std::vector<Holder> holders) {
    // These pointers stay valid because `holders` is not resized below.
    std::vector<Holder*> placeless;
    for (Holder& holder : holders) {
        if (holder.Place == AnyPlace) placeless.push_back(&holder);
    }
    // Sorting makes the result independent of the order in which the rows were noted.
    std::ranges::sort(placeless, {},
                      [](const Holder* holder) { return std::pair(holder->Record->Name, holder->Change); });
    for (Holder* holder : placeless) {
        // Each choice is stored before the next search and so counts as taken. Two holders without
        // a common context can both get LastPlace; if they share one, the second gets LastPlace -
        // 1.
        int place = LastPlace;
        while (place > AnyPlace && !IsFree(holders, *holder->Record, place)) --place;
        if (place == AnyPlace) Fail("there is no place left for '{}': raise LastPlace", holder->Record->Name);
        holder->Place = place;
    }
    return holders;
}

std::vector<Holder> EventsOf(std::span<const Row* const> rows) {
    std::vector<Holder> events;
    for (const Row* row : rows) {
        for (const Event& event : row->Events) {
            if (event.Change != On::Nothing) events.push_back({event.Place, row, NameOf(event.Change)});
        }
    }
    return Placed(std::move(events));
}

std::vector<Holder> CleanupsOf(std::span<const Row* const> rows) {
    std::vector<Holder> cleanups;
    for (const Row* row : rows) {
        const Cleanup& cleanup = row->Cleanup;
        if (cleanup.Target != Ends::Nothing) cleanups.push_back({cleanup.Place, row, NameOf(cleanup.Target)});
    }
    return Placed(std::move(cleanups));
}

// Compares rows by address, so a copy of a row is not found.
int PlaceAmong(const std::vector<Holder>& holders, const Row& row, std::string_view change) {
    for (const Holder& holder : holders) {
        if (holder.Record == &row && holder.Change == change) return holder.Place;
    }
    Fail("'{}' has no {}", row.Name, change);
}

// Tries the higher place first at each distance: around 5, the order is 6, 4, 7, 3. IsFree rejects
// places out of range, and 0 means that none is free.
int NearestFree(const std::vector<Holder>& holders, const Row& row, int wanted) {
    for (int distance = 1; distance < LastPlace; ++distance) {
        if (IsFree(holders, row, wanted + distance)) return wanted + distance;
        if (IsFree(holders, row, wanted - distance)) return wanted - distance;
    }
    return 0;
}

void AddClashes(const std::vector<Holder>& holders, std::string_view what, std::string& clashes) {
    for (std::size_t i = 0; i < holders.size(); ++i) {
        const auto& [place, row, change] = holders[i];
        // Looking only at earlier holders reports each pair once, with the earlier one named
        // first.
        for (std::size_t j = 0; j < i; ++j) {
            if (holders[j].Place != place || !Share(*holders[j].Record, *row)) continue;
            if (!clashes.empty()) clashes += "; ";
            clashes += fmt::format("'{}' and '{}' both have {} at place {}; the nearest free one is {}",
                                   holders[j].Record->Name, row->Name, what, place, NearestFree(holders, *row, place));
        }
    }
}

}  // namespace

int PlaceOf(const Row& row, On when) {
    // An event that the row does not declare also goes on to the search, which then fails with the
    // names of the record and the change.
    if (const Event* event = FindEvent(row, when); event && event->Place != AnyPlace) return event->Place;
    static const std::vector<Holder> events = EventsOf(UsedRows());
    return PlaceAmong(events, row, NameOf(when));
}

int CleanupPlaceOf(const Row& row) {
    if (row.Cleanup.Place != AnyPlace) return row.Cleanup.Place;
    static const std::vector<Holder> cleanups = CleanupsOf(UsedRows());
    return PlaceAmong(cleanups, row, NameOf(row.Cleanup.Target));
}

void CheckPlaces(std::span<const Row* const> rows) {
    std::string clashes;
    AddClashes(EventsOf(rows), "an event", clashes);
    AddClashes(CleanupsOf(rows), "a cleanup", clashes);
    if (!clashes.empty()) Fail("{}", clashes);
}

std::string PlacesText(std::span<const Row* const> rows) {
    std::string text;
    const auto add = [&text](In context, std::string_view what, std::vector<Holder> holders) {
        // Contexts are filtered after the places are chosen, so the table shows the places chosen
        // among all the rows. A record of two contexts is listed under both.
        std::erase_if(holders, [context](const Holder& holder) { return (holder.Record->Context & context) == In{}; });
        if (holders.empty()) return;
        std::ranges::sort(holders, {}, &Holder::Place);
        text += fmt::format("{} of {}\n", what, NameOf(context));
        for (const Holder& holder : holders) {
            text += fmt::format("{:>5}  {:<12} {}\n", holder.Place, holder.Change, holder.Record->Name);
        }
    };
    for (const In context : {In::App, In::Audio, In::BattlePass, In::Config, In::Game, In::GameState, In::Input}) {
        add(context, "Events", EventsOf(rows));
        add(context, "Cleanups", CleanupsOf(rows));
    }
    return text;
}

}  // namespace ecs
