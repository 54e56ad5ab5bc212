#include "game/map/map_exit.h"

#include "ecs/subscriptions.h"
#include "game/map/map_records.h"

void OnMapExit(Subscriptions& heard, const std::function<void()>& run) {
    const GameContext& game = Game();
    heard.On<Removed<MapDataRecord>>(game, run);
    heard.On<Added<LevelLoading>>(game, run);
}
