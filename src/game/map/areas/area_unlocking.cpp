#include "game/map/areas/area_unlocking.h"

#include <algorithm>

#include "app/config/config.h"
#include "app/device/taptic_feedback.h"
#include "base/tasks/task.h"
#include "game/level/flow/new_area_popup.h"
#include "game/map/area_records.h"
#include "game/map/camera/camera_service.h"
#include "game/map/loading/level_provider.h"
#include "game/map/map_queries.h"
#include "game/map/map_records.h"
#include "game/map/map_service.h"
#include "game/menu/home/home_records.h"
#include "game/menu/home/main_menu_service.h"
#include "game/model/config/trovara_config.h"
#include "game/model/worlds/world_data.h"
#include "ui/views/create_view.h"

namespace {

struct UnlockingNow {
    UnlockingNow() { The<GameContext>().Set<AreaUnlockingInProgress>(true); }
    ~UnlockingNow() { The<GameContext>().Set<AreaUnlockingInProgress>(false); }
};

// By now the player knows the game: one area of one world, as the configuration counts them, tells of the challenges.
bool TellsOfChallenges(GameEntity area) {
    const TrovaraConfig& config = Config<TrovaraConfig>();
    if (!IsTabAvailable(UiTab::Challenges) || The<GameContext>().Has<ChallengesSeen>()) return false;
    const auto world = std::ranges::find(config.Worlds, CurrentMap()->WorldData.Get(), &AssetRef<WorldData>::Get);
    return area.Get<AreaIndex>().Value + 1 == config.SpecialHardPopupOnAreaNumber && world != config.Worlds.end() &&
           world - config.Worlds.begin() + 1 == config.SpecialHardPopupOnMapNumber;
}

// In the time of the game: while that stands still, nothing pops up.
Task<> TellOf(Scope&, GameEntity area) {
    const UnlockingNow now;
    co_await Seconds(Config<TrovaraConfig>().PopupNextAreaUnlockedOpenDelay);
    TapticFeedback(ImpactFeedback::Medium);
    const GameEntity popup = CreateGamePopup("Trovara UnlockNextAreaPopup", AreaId{area.Get<AreaId>().Value});
    if (!TellsOfChallenges(area)) co_return;
    The<GameContext>().Set<MainMenuNotificationEnabled>(true);
    The<GameContext>().Set<ChallengesTabNotificationEnabled>(true);
    if (Config<TrovaraConfig>().SpecialHardPopupEnabled) popup.Add(UiNextPopup{"ChallengesUnlockedPopup"});
}

void OpenAreas() {
    const int found = FoundCount();
    for (const GameEntity area : The<GameContext>().Group(PlayableAreas)) {
        if (!area.Has<AreaLocked>() || found < area.Get<AreaUnlockCollectCountRequirement>().Value) continue;
        area.Set<AreaLocked>(false);
        The<GameContext>().Replace(TimeSinceLastUnlockedArea{0});
        UpdateMoveArea();
        TellOf(The<LevelProvider>().MapLife(), area).Forget();
    }
}

}  // namespace

AreaUnlockCollectedItemsSystem::AreaUnlockCollectedItemsSystem()
    : Reactive(Added<Collected>(), [](std::span<const GameEntity>) { OpenAreas(); }) {}
