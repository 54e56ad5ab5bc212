#include "game/map/loading/map_systems.h"

#include "base/log.h"
#include "game/content/level_design.h"
#include "game/content/level_variants.h"
#include "game/content/world_data.h"
#include "game/content/world_progress.h"
#include "game/map/loading/level_provider.h"
#include "game/map/map_queries.h"
#include "game/map/map_service.h"
#include "game/map/population.h"

static const Logger logger{"Map"};

LoadMapSystem::LoadMapSystem()
    : Reactive(Added<LoadMapRequest>(), [](std::span<const GameEntity> requests) {
          const LoadMapRequest request = requests.front().Get<LoadMapRequest>();
          if (!request.MapData) return logger.Error("Invalid LoadMap Request: MapData not set");
          requests.front().Set<Destroyed>(true);
          The<LevelProvider>().LoadMap(request);
      }) {}

MapRespawnSystem::MapRespawnSystem()
    : Reactive(Added<MapRespawnRequest>(), [](std::span<const GameEntity>) {
          GameContext& game = The<GameContext>();
          const MapData& map = *CurrentMap();
          ResetProgress(map);
          game.Replace(MapVariationIndex{0});
          for (const GameEntity area : game.Group(Areas)) {
              const AreaContentData* content =
                  area.Has<AreaInteractive>() ? AreaContentFor(map, area.Get<AreaId>().Value, 0) : nullptr;
              area.Replace(
                  AreaContentDataRecord{std::make_shared<AreaContentData>(content ? *content : AreaContentData{})});
              area.Replace(AreaBatchIndex{0});
          }
          game.Create(MapPopulateRequest{});
      }) {}

MapPopulateSystem::MapPopulateSystem()
    : Reactive(Added<MapPopulateRequest>(), [](std::span<const GameEntity>) {
          GameContext& game = The<GameContext>();
          const MapData& map = *CurrentMap();
          game.Set<MapPopulated>(false);
          game.Set<MapComplete>(false);
          PopulateMap(map);
          ShuffleMap(map);
          if (!IsStarted(map)) SetStarted(map, true);
          game.NextFrame([] { The<GameContext>().Set<MapPopulated>(IsPlayingMap()); });
      }) {}
