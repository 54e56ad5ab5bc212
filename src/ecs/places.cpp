#include "ecs/places.h"

#include <map>
#include <string>
#include <vector>

#include "base/core/error.h"
#include "ecs/record_type.h"

namespace ecs {
namespace {

std::vector<const Row*>& NotedRows() {
    static std::vector<const Row*> rows;
    return rows;
}

}  // namespace

bool NoteUsedRow(const Row& row) {
    NotedRows().push_back(&row);
    return true;
}

std::span<const Row* const> UsedRows() { return NotedRows(); }

void CheckPlaces(std::span<const Row* const> rows) {
    std::string clashes;
    const auto take = [&](std::vector<const Row*>& holders, const Row& row, std::string_view what, int place) {
        for (const Row* other : holders) {
            if ((other->Context & row.Context) == In{}) continue;
            if (!clashes.empty()) clashes += "; ";
            clashes += fmt::format("'{}' and '{}' both have {} at place {}", other->Name, row.Name, what, place);
        }
        holders.push_back(&row);
    };

    std::map<int, std::vector<const Row*>> events, cleanups;  // by place
    for (const Row* row : rows) {
        for (const Event& event : row->Events) {
            if (event.When != On::Nothing) take(events[event.Place], *row, "an event", event.Place);
        }
        const Cleanup& cleanup = row->Cleanup;
        if (cleanup.What != Ends::Nothing) take(cleanups[cleanup.Place], *row, "a cleanup", cleanup.Place);
    }
    if (!clashes.empty()) Fail("{}", clashes);
}

}  // namespace ecs
