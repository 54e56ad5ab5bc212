#include "game/liveops/daily/daily_feature.h"

#include "ecs/contexts.h"
#include "ecs/reactive.h"
#include "game/level/navigation/home_records.h"
#include "game/map/map_records.h"

namespace {

// A daily challenge ends when the player leaves its map or gives up loading it. The unload is posted later in the
// frame than this system runs, so its entity is gone by now and the filter must not ask for it.
struct EndDailyChallengeSystem : Reactive {
    EndDailyChallengeSystem()
        : Reactive(
              Added<MapUnloadStarted>(), [](GameEntity) { return true; },
              [](std::span<const GameEntity>) {
                  GameContext& game = The<GameContext>();
                  if (game.Has<DailyEventMonthDataRecord>()) game.Remove<DailyEventMonthDataRecord>();
              }) {}
};

}  // namespace

DailyEventsFeature::DailyEventsFeature() : Feature("DailyEventsFeature") { Add<EndDailyChallengeSystem>(); }
