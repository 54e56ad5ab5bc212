#include "game/trovara.h"

#include "app/systems/app_systems.h"
#include "game/empty_screen.h"
#include "game/map/loading/level_provider.h"
#include "game/map/loading/map_systems.h"
#include "game/map/saved_progress.h"

namespace {

class LevelFeature : public Feature {
public:
    LevelFeature() : Feature("LevelFeature") {}
    void Initialise() { provider.Initialise(); }

private:
    LevelProvider provider;
    Provide<LevelProvider> here{provider};
};

}  // namespace

void Trovara::AddSystems(ViewBarrier& systems, AfterEventsBarrier&) {
    systems.Add<EmptyScreenSystem>();
    systems.Add<LoadMapSystem>();
    systems.Add<AreaCollectedItemsUserDataSystem>();
    systems.Add<MapRespawnSystem>();
    systems.Add<MapPopulateSystem>();
    systems.Add<LevelFeature>();
}
