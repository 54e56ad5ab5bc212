// Checks that the order of events and cleanups is unambiguous. A world notices a shared place only when it has met both
// records, which may be hours into a game, so the program checks all of its records at the start.
#pragma once

#include <span>
#include <string>

#include "ecs/row.h"

namespace ecs {

// The rows of all records that any code in this program uses, whether or not that code has run yet.
std::span<const Row* const> UsedRows();

// The place of a declared event, and that of the cleanup. Where the row names none, it is a free one near the end,
// which is the same in each run of this program.
int PlaceOf(const Row& row, On when);
int CleanupPlaceOf(const Row& row);

// The same, without a search where the row names the place.
template <Record T, On when>
int PlaceIn() {
    if constexpr (constexpr int place = FindEvent(T::Row, when)->Place; place != AnyPlace) {
        return place;
    } else {
        static const int chosen = PlaceOf(T::Row, when);
        return chosen;
    }
}

// Fails, naming every pair and the nearest free place, if two events or two cleanups of one context have the same
// place.
void CheckPlaces(std::span<const Row* const> rows);

// The events of each context in the order in which they are told, and its cleanups, with the record of each.
std::string PlacesText(std::span<const Row* const> rows);

}  // namespace ecs
