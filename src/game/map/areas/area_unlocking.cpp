#include "game/map/areas/area_unlocking.h"

#include "app/config/config.h"
#include "app/device/taptic_feedback.h"
#include "base/task.h"
#include "game/content/trovara_config.h"
#include "game/content/world_data.h"
#include "game/map/area_records.h"
#include "game/map/camera/camera_service.h"
#include "game/map/loading/level_provider.h"
#include "game/map/map_queries.h"
#include "game/map/map_service.h"
#include "ui/views/create_view.h"

namespace {

struct UnlockingNow {
    UnlockingNow() { The<GameContext>().Set<AreaUnlockingInProgress>(true); }
    ~UnlockingNow() { The<GameContext>().Set<AreaUnlockingInProgress>(false); }
};

// In the time of the game: while that stands still, nothing pops up.
Task<> TellOfArea(Scope&, std::string areaId) {
    const UnlockingNow now;
    co_await Seconds(Config<TrovaraConfig>().PopupNextAreaUnlockedOpenDelay);
    TapticFeedback(ImpactFeedback::Medium);
    CreateGamePopup("Trovara UnlockNextAreaPopup", AreaId{std::move(areaId)});
}

void OpenAreas() {
    const int found = FoundCount();
    for (const GameEntity area : The<GameContext>().Group(PlayableAreas)) {
        if (!area.Has<AreaLocked>() || found < area.Get<AreaUnlockCollectCountRequirement>().Value) continue;
        area.Set<AreaLocked>(false);
        The<GameContext>().Replace(TimeSinceLastUnlockedArea{0});
        UpdateMoveArea();
        TellOfArea(The<LevelProvider>().MapLife(), area.Get<AreaId>().Value).Forget();
    }
}

}  // namespace

AreaUnlockCollectedItemsSystem::AreaUnlockCollectedItemsSystem()
    : Reactive(Added<Collected>(), [](std::span<const GameEntity>) { OpenAreas(); }) {}
