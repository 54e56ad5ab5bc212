#include "game/liveops/daily/daily_feature.h"

#include "ecs/contexts.h"
#include "ecs/subscriptions.h"
#include "game/level/navigation/home_records.h"
#include "game/map/map_records.h"

namespace {

// A daily challenge ends when its map is unloaded.
class EndDailyChallengeSystem {
public:
    void Initialise(GameContext& game) {
        heard.On<Removed<MapDataRecord>>(game, [&game] {
            if (!game.Has<MapDataRecord>() && game.Has<DailyEventMonthDataRecord>())
                game.Remove<DailyEventMonthDataRecord>();
        });
    }

private:
    Subscriptions heard;
};

}  // namespace

DailyEventsFeature::DailyEventsFeature() : Feature("DailyEventsFeature") { Add<EndDailyChallengeSystem>(); }
