/*
 * Decides whether nothing disturbs play on the map, and holds an action back until that is so.
 */
#include "game/map/sessions/calm_moment.h"

#include "ecs/contexts.h"
#include "game/map/area_records.h"
#include "game/map/camera/camera_service.h"
#include "game/map/loading/custom_level_provider.h"
#include "game/map/map_records.h"
#include "game/map/sessions/game_sessions.h"

bool IsCalmMoment() {
    const GameContext& game = Game();
    return IsUserOnGameplay({}) && !game.Has<MapComplete>() && !game.Has<AreaUnlockingInProgress>() &&
           !IsCameraLocked();
}

static Task<> Run(Scope&, double delaySeconds, std::function<void()> action) {
    co_await Seconds(delaySeconds);
    // The check starts after the delay, so a calm moment during the delay does not count. The
    // action follows at once when calm is found.
    co_await Until(IsCalmMoment);
    action();
}

Task<> RunWhenCalm(double delaySeconds, std::function<void()> action) {
    return Run(MapLife(), delaySeconds, std::move(action));
}
