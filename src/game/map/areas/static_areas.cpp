/*
 * Stills an area as soon as it is added, when both the map's mode and the configuration ask for
 * it. The switch covers clouds, moving props and particles, and works in both directions.
 */
#include "game/map/areas/static_areas.h"

#include "app/config/config.h"
#include "engine/scene/particle_view.h"
#include "game/map/area_records.h"
#include "game/map/areas/ambient_motion.h"
#include "game/map/areas/area_view.h"
#include "game/map/map_service.h"
#include "game/model/config/black_and_white_config.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/worlds/world_data.h"

DeactivateAnimationsInAreasSystem::DeactivateAnimationsInAreasSystem()
    : Reactive(Added<Area>(), [](GameEntity area) {
          const MapData* map = CurrentMap();
          MapAreaView* view = ViewOf<MapAreaView>(area);
          const bool isStatic =
              map && ModeOf(*map).IsStaticMap && Config<BlackAndWhiteConfig>().IsBlackAndWhiteMapsStatic;
          if (view && isStatic) SetAllAnimationsInArea(*view, false);
      }) {}

void SetAllAnimationsInArea(MapAreaView& area, bool active) {
    area.SetCloudsFxActive(active);
    SetMoving(*area.Props, active);
    // Emitters on inactive objects are included, or they would keep their old setting when
    // activated later.
    for (ParticleView* view : area.Props->AllDown<ParticleView>(Inactive::Include)) view->Particles.Emits = active;
}
