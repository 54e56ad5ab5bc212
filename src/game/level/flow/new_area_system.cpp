/*
 * Reacts to an unlocked area by recording its coins at once and opening the announcement after a
 * short delay. The popup finds its area through the AreaId put on its entity. For one configured
 * area it also lights the notifications of the challenges and may queue their popup behind the
 * first. A debt left from an earlier session is paid at the start, later ones when a map is left.
 */
#include "game/level/flow/new_area_system.h"

#include <algorithm>

#include "app/config/config.h"
#include "app/device/taptic_feedback.h"
#include "base/tasks/task.h"
#include "game/level/flow/flow_config.h"
#include "game/level/flow/new_area_popup.h"
#include "game/level/navigation/home_records.h"
#include "game/level/navigation/main_menu_service.h"
#include "game/map/area_records.h"
#include "game/map/loading/custom_level_provider.h"
#include "game/map/map_exit.h"
#include "game/map/map_records.h"
#include "game/map/map_service.h"
#include "game/model/config/trovara_config.h"
#include "game/model/menus/page_rules.h"
#include "game/model/worlds/world_data.h"
#include "ui/views/create_view.h"

namespace {

// Sets the flag for as long as the object lives. As a local of the coroutine it also clears the
// flag when the coroutine is destroyed during its delay.
struct UnlockingNow {
    UnlockingNow() { Game().Set<AreaUnlockingInProgress>(true); }
    ~UnlockingNow() { Game().Set<AreaUnlockingInProgress>(false); }
};

// The configuration names one area of one world, whose popup is followed by the introduction of the challenges.
bool IntroducesChallenges(GameEntity area) {
    const FlowConfig& config = Config<FlowConfig>();
    const std::vector<AssetRef<WorldData>>& worlds = Config<TrovaraConfig>().Worlds;
    if (!IsTabAvailable(UiTab::Challenges) || Game().Has<ChallengesSeen>()) return false;
    if (RulesOfTab(UiTab::Challenges).CurrentLock()) return false;  // the all-maps pass opens worlds out of turn
    const auto world = std::ranges::find(worlds, CurrentMap()->WorldData.Get(), &AssetRef<WorldData>::Get);
    // The configuration counts from 1 and the code from 0. Area number 2 on map number 1 means
    // AreaIndex 1 in the first world of the list. A world that is not listed never matches.
    return area.Get<AreaIndex>().Value + 1 == config.SpecialHardPopupOnAreaNumber && world != worlds.end() &&
           world - worlds.begin() + 1 == config.SpecialHardPopupOnMapNumber;
}

// The delay runs in game time, so no popup opens while the game is paused.
Task<> ShowNewAreaPopup(Scope&, GameEntity area) {
    const UnlockingNow now;
    co_await Seconds(Config<FlowConfig>().PopupNextAreaUnlockedOpenDelay);
    TapticFeedback(ImpactFeedback::Medium);
    const GameEntity popup = CreateGamePopup("Trovara UnlockNextAreaPopup", AreaId{area.Get<AreaId>().Value});
    if (!IntroducesChallenges(area)) co_return;
    // The notifications are set even if the popup about the challenges is switched off.
    Game().Set<MainMenuNotificationEnabled>(true);
    Game().Set<ChallengesTabNotificationEnabled>(true);
    if (Config<FlowConfig>().SpecialHardPopupEnabled) popup.Add(UiNextPopup{"ChallengesUnlockedPopup"});
}

}  // namespace

AnnounceNewAreaSystem::AnnounceNewAreaSystem()
    : Reactive(Added<AreaJustUnlocked>(), [](GameEntity area) {
          // The debt comes first, so that the coins are not lost if the map is left before the
          // delayed popup has opened.
          OweNewAreaCoins();
          ShowNewAreaPopup(MapLife(), area).Forget();
      }) {}

void AnnounceNewAreaSystem::Initialise() {
    PayNewAreaCoins();
    OnMapExit(listeners, PayNewAreaCoins);
}
