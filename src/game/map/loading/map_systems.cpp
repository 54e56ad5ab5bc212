/*
 * Reacts to requests to load, respawn and populate a map. Loading is handed to the level provider;
 * a respawn resets the map in play and ends with a populate request, which the third system
 * answers with a task spread over several frames. The last two ignore requests when no map is in
 * play, so their handlers use CurrentMap without a check.
 */
#include "game/map/loading/map_systems.h"

#include <optional>

#include "base/core/log.h"
#include "game/map/camera/camera_records.h"
#include "game/map/camera/camera_service.h"
#include "game/map/loading/custom_level_provider.h"
#include "game/map/loading/population.h"
#include "game/map/map_queries.h"
#include "game/map/map_service.h"
#include "game/model/modes/camera_settings_data.h"
#include "game/model/progression/world_progress.h"
#include "game/model/worlds/map_user_data.h"
#include "game/model/worlds/world_data.h"

static const Logger logger{"Map"};

// A request may arrive just as the map is left.
static bool IsOfMapInPlay(GameEntity) { return IsPlayingMap(); }

LoadMapSystem::LoadMapSystem()
    : Reactive(Added<LoadMapRequest>(), [](std::span<const GameEntity> requests) {
          // Holds a copy, since the request entities are marked as destroyed in the loop. Of three
          // requests where the first has no map, the second is loaded and the third dropped.
          std::optional<LoadMapRequest> first;
          for (const GameEntity request : requests) {
              const LoadMapRequest& wanted = request.Get<LoadMapRequest>();
              if (!wanted.MapData) logger.Error("Invalid LoadMap Request: MapData not set");
              if (wanted.MapData && !first) first = wanted;
              request.Set<Destroyed>(true);
          }
          if (first) The<CustomLevelProvider>().LoadMap(*first);
      }) {}

MapRespawnSystem::MapRespawnSystem()
    : Reactive(Added<MapRespawnRequest>(), IsOfMapInPlay, [](std::span<const GameEntity>) {
          GameContext& game = Game();
          const MapData& map = *CurrentMap();
          ResetProgress(map);
          game.Replace(MapVariationIndex{0});
          // Must come before AdaptDesignsToMode, which works on the designs chosen here.
          for (const GameEntity area : game.Group(AreaMatcher)) ChooseDesign(area);
          The<CustomLevelProvider>().AdaptDesignsToMode(map);
          game.Holder<CameraRecord>().Replace(CameraTargetPosition{Vec3(PositionOf(*map.Areas.front()))});
          constexpr float Seconds = 1.5f;
          game.Replace(CameraZoomTarget{CurrentCameraSettings().InitialZoom, Seconds});
          game.Create(MapPopulateRequest{});
      }) {}

MapPopulateSystem::MapPopulateSystem()
    : Reactive(Added<MapPopulateRequest>(), IsOfMapInPlay, [this](std::span<const GameEntity>) {
          // Ends a population that is still running, so that two never work on the map at once;
          // the new one ends with the map.
          run.Reopen(MapLife());
          Populate(run).Forget();
      }) {}

Task<> MapPopulateSystem::Populate(Scope&) {
    GameContext& game = Game();
    const MapData& map = *CurrentMap();
    game.Set<MapPopulated>(false);
    game.Set<MapComplete>(false);
    Population population(map);
    while (population.HideNext()) co_await NextFrame();
    // Populating a map that has already been started leaves the global level as it is.
    if (!IsStarted(map)) {
        SetStarted(map, true);
        saved::GlobalMapLevel.Set(saved::GlobalMapLevel.Get() + 1);
    }
    co_await NextFrame();
    game.Set<MapPopulated>(true);
}
