// The triggers and filters that the boosters' reactive systems share.
#pragma once

#include <functional>

#include "ecs/reactive.h"
#include "game/boosters/activation/booster_queries.h"
#include "game/boosters/activation/booster_records.h"
#include "game/map/finds.h"
#include "game/map/item_records.h"
#include "game/map/map_records.h"
#include "game/model/products/consumable_data.h"

// The filter for Added<BoosterUsed>.
template <ConsumableType type>
bool IsUseOf(GameEntity used) {
    return used.Has<BoosterUsed>() && used.Get<BoosterUsed>().Booster->Type == type;
}

// Runs once for each end of a booster. One that has been started again by then goes on.
class OnBoosterEnd : public Reactive {
public:
    OnBoosterEnd(ConsumableType type, std::function<void()> run)
        : Reactive(
              Added<BoosterEnded>(),
              [type](GameEntity end) { return end && end.Get<BoosterEnded>().Booster->Type == type; },
              [type, run = std::move(run)](GameEntity) {
                  if (!IsBoosterActive(type)) run();
              }) {}
};

// The map is left, replaced by another one or begun anew. Use it with the filter Always.
inline auto MapExited() { return Removed<MapDataRecord>() | Removed<MapPopulated>() | Added<LevelLoading>(); }
