#include "game/level/flow/map_popup.h"

#include "game/map/map_exit.h"
#include "game/map/map_records.h"

void MapPopup::OnLinked() {
    const GameContext& game = Game();
    const auto end = [this] {
        // While it fades away, its entity is gone already.
        if (GameEntity entity = LinkedEntity()) entity.Set<Destroyed>(true);
    };
    if (!game.Has<MapDataRecord>() || game.Has<LevelLoading>()) return end();
    OnMapExit(Listeners, end);
    OnOpened();
}
