/*
 * Keeps a map's statistics by replacing records on the game context when a second of play, a click
 * or a new map arrives. The counting systems leave a missing record alone, so something else has
 * to create it first.
 */
#include "game/map/progress/play_statistics.h"

#include "engine/input/pointers.h"
#include "game/map/input_records.h"

UpdateMapTotalDurationSystem::UpdateMapTotalDurationSystem()
    : Reactive(Added<SecondsOnGamePlay>(), [](GameEntity) {
          GameContext& game = Game();
          const MapTotalDuration* total = game.Find<MapTotalDuration>();
          // A completed map keeps its duration, though seconds of play may still be added.
          if (total && !game.Has<MapComplete>()) game.Replace(MapTotalDuration{total->Value + 1});
      }) {}

ResetCurrentSessionDurationSystem::ResetCurrentSessionDurationSystem()
    : Reactive(Added<MapPopulated>(), [](GameEntity) { Game().Replace(CurrentSessionDuration{}); }) {}

ResetTimeSinceLastCollectedItemSystem::ResetTimeSinceLastCollectedItemSystem()
    : Reactive(Added<MapDataRecord>(), [](GameEntity) { Game().Replace(TimeSinceLastCollectedItem{}); }) {}

TotalClicksCounterSystem::TotalClicksCounterSystem()
    : Reactive(Added<InputClick>(), [](std::span<const GameEntity>) {
          GameContext& game = Game();
          const MapTotalClicks* clicks = game.Find<MapTotalClicks>();
          if (!clicks || !game.Has<MapDataRecord>() || game.Has<LevelLoading>()) return;
          // Clicks of one frame arrive together and add 1, and none is added while an input is
          // over the interface.
          if (!The<Pointers>().IsAnyInputOverInterface()) game.Replace(MapTotalClicks{clicks->Value + 1});
      }) {}
