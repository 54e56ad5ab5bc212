// The Value of a record that may be missing:
//
//     int rank = ValueOf<LeaderboardCurrentRank>();  // of a unique record; 0 if there is none
//     float volume = ValueOf<Volume>(request, 1);    // of an entity's record; 1 if it has none
#pragma once

#include "ecs/contexts.h"

template <class Record>
auto ValueOf(decltype(Record::Value) missing = {}) {
    const Record* record = The<ecs::ContextType<Record::Row.Context>>().template Find<Record>();
    return record ? record->Value : missing;
}

template <class Record, In context>
auto ValueOf(ecs::Entity<context> entity, decltype(Record::Value) missing = {}) {
    const Record* record = entity.template Find<Record>();
    return record ? record->Value : missing;
}
