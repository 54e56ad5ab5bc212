// Turns a placed item into another kind of item, in the same place. Its view carries the request out.
#pragma once

#include "ecs/row.h"

struct ItemData;

struct JourneyItemUpdateRequest {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "JourneyItemUpdateRequest",
                                  .Events = {{On::SelfAdded, 96}},
                                  .Cleanup = {Ends::Record, 23}};
    const ItemData* Value = nullptr;
    int Index = 0;  // its new CollectableIndex
};
