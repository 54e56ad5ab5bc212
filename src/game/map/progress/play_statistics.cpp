#include "game/map/progress/play_statistics.h"

#include "base/core/clock.h"
#include "engine/input/pointers.h"
#include "game/map/input_records.h"
#include "game/map/item_records.h"
#include "ui/modals/modal_service.h"

void PlaySecondsSystem::Execute(GameContext& game, const Clock& clock) {
    if (!game.Has<MapPopulated>() || game.Has<LevelLoading>() || The<ModalService>().HasAnyModalUi()) return;
    passed += clock.Delta();
    if (passed < 1) return;
    passed -= 1;
    const SecondsOnGamePlay* before = game.Find<SecondsOnGamePlay>();
    game.Replace(SecondsOnGamePlay{before ? before->Seconds + 1 : 1});
}

UpdateMapTotalDurationSystem::UpdateMapTotalDurationSystem()
    : Reactive(Added<SecondsOnGamePlay>(), [](GameEntity) {
          GameContext& game = The<GameContext>();
          const MapTotalDuration* total = game.Find<MapTotalDuration>();
          if (total && !game.Has<MapComplete>()) game.Replace(MapTotalDuration{total->Value + 1});
      }) {}

ResetCurrentSessionDurationSystem::ResetCurrentSessionDurationSystem()
    : Reactive(Added<MapPopulated>(), [](GameEntity) { The<GameContext>().Replace(CurrentSessionDuration{}); }) {}

ResetTimeSinceLastCollectedItemSystem::ResetTimeSinceLastCollectedItemSystem()
    : Reactive(Added<MapDataRecord>(), [](GameEntity) { The<GameContext>().Replace(TimeSinceLastCollectedItem{}); }) {}

TotalClicksCounterSystem::TotalClicksCounterSystem()
    : Reactive(Added<InputClick>(), [](std::span<const GameEntity>) {
          GameContext& game = The<GameContext>();
          const MapTotalClicks* clicks = game.Find<MapTotalClicks>();
          if (!clicks || !game.Has<MapDataRecord>() || game.Has<LevelLoading>()) return;
          if (!The<Pointers>().IsAnyInputOverInterface()) game.Replace(MapTotalClicks{clicks->Value + 1});
      }) {}
