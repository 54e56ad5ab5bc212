/*
 * Registers the settings and components of areas under the names that content files use for them,
 * partly through functions that each add a group of related components.
 */
#include "game/map/areas/register.h"

#include "app/startup/registry.h"
#include "game/map/areas/ambient_motion.h"
#include "game/map/areas/areas_config.h"
#include "game/map/areas/locked_area_clouds.h"
#include "game/map/areas/mask_view.h"
#include "game/map/areas/mode_scenery.h"

void RegisterAreas(Registry& registry) {
    registry.AddConfig<AreasConfig>("Trovara");
    registry.AddThing<MaskView>("MaskView");
    AddAmbientMotions(registry);
    AddLockedAreaClouds(registry);
    AddModeScenery(registry);
}
