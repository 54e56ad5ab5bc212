/*
 * Ties one callback to two events, the removal of MapDataRecord and the arrival of LevelLoading,
 * so it can run more than once.
 */
#include "game/map/map_exit.h"

#include "ecs/subscriptions.h"
#include "game/map/map_records.h"

void OnMapExit(Subscriptions& listeners, const std::function<void()>& run) {
    const GameContext& game = Game();
    listeners.On<Removed<MapDataRecord>>(game, run);
    listeners.On<Added<LevelLoading>>(game, run);
}
