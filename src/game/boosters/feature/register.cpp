/*
 * Enters the boosters' config, views and darts target into the registry under fixed text names.
 */
#include "game/boosters/feature/register.h"

#include "app/startup/registry.h"
#include "game/boosters/compass/compass_view.h"
#include "game/boosters/darts/darts_target_circle_view.h"
#include "game/boosters/lantern/lantern_config.h"
#include "game/boosters/lantern/lantern_view.h"
#include "game/boosters/magnifying_glass/magnifying_glass.h"

void RegisterBoosters(Registry& registry) {
    registry.AddConfig<TrovaraLanternBoosterConfig>("TrovaraLanternBooster");
    // The default behaviour is entered as a choice for its interface and is given no text name
    // here.
    registry.AddChoice<DefaultMagnifyingGlassBehavior, IMagnifyingGlassBehavior>();
    registry.AddView<CompassView>("Compass");
    registry.AddView<LanternView>("Lantern");
    registry.AddThing<DartsTargetCircleView>("DartsTargetCircleView");
}
