/*
 * Copies an event's parameters into the numbered slots of its record, and makes the names under
 * which those slots are listed.
 */
#include "services/publisher/event_data.h"

#include <fmt/core.h>

#include <set>

void MapParams(const Params& parameters, EventData& record) {
    const auto fill = [](auto& slots, const auto& values) {
        // Slots past the last value are left as they were, with a null key in a new record. The
        // values must not outnumber the array's Params::MaxParameterCount slots.
        for (std::size_t i = 0; i < values.size(); ++i) slots[i] = {values[i].first, values[i].second};
    };
    fill(record.Strings, parameters.StringVals());
    fill(record.Ints, parameters.IntVals());
    fill(record.Doubles, parameters.DoubleVals());
    if (!parameters.CustomData().empty()) record.CustomData = parameters.CustomData();
}

const char* EventSlotName(std::string_view prefix, std::string_view typeName, std::size_t number) {
    // The nodes of a set never move, so a returned pointer survives later inserts, and a repeated
    // name gives the same pointer again.
    static std::set<std::string> names;
    return names.insert(fmt::format("{}_{}{}", prefix, typeName, number)).first->c_str();
}
