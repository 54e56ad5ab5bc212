// The all-maps pass: a reward that unlocks every world for some days.
#pragma once

#include <optional>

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

std::optional<DateTime> TryGetExpirationDateUserdata();  // in local time; it may be past
TimeSpan TimeLeft();

}  // namespace AllMapAccessService

class AllMapsAccessFeature : public Feature {
public:
    AllMapsAccessFeature();
};
