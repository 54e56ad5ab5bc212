// The all-maps pass: a reward that unlocks every world for some days.
#pragma once

#include "base/core/clock.h"
#include "ecs/feature.h"
#include "ecs/row.h"

// On a new entity when the pass starts, is extended or ends.
struct AllMapAccessStateChanged {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "AllMapAccessStateChanged",
                                  .Events = {{On::Added, 11}},
                                  .Cleanup = {Ends::Entity, 36}};
};

namespace AllMapAccessService {

TimeSpan TimeLeft();

}  // namespace AllMapAccessService

class AllMapsAccessFeature : public Feature {
public:
    AllMapsAccessFeature();
};
