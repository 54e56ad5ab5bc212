/*
 * Builds the default HUD and the progress popup at the start, then picks the HUD for each map as
 * its MapDataRecord is added. Two records on the HUD entities carry the state: one stays on the
 * default HUD, the other moves to the HUD in use.
 */
#include "game/level/hud/game_ui_feature.h"

#include "game/level/hud/hud_records.h"
#include "game/level/hud/trovara_game_ui_view.h"
#include "game/map/map_records.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/worlds/world_data.h"
#include "ui/views/create_view.h"

namespace {

// A HUD whose view does not exist yet sets itself up when it is linked.
void SetupHud(GameEntity hud) {
    if (auto* view = ViewOf<TrovaraGameUiView>(hud)) view->SetupMap();
}

void SwitchGameUi(const MapData& map) {
    GameContext& game = Game();
    const GameEntity usual = game.Holder<DefaultGameUi>(), before = game.Holder<MainGameUi>();
    const GameModeData& mode = ModeOf(map);
    const GameEntity next = mode.UseCustomGameUi ? CreateView(mode.CustomGameUiRef.Key) : usual;
    if (next != before) {
        before.Set<MainGameUi>(false);
        SetupHud(before);
        // A custom HUD is created anew for each map that asks for one, so the one replaced goes,
        // while the default stays for later maps.
        if (before != usual) before.Set<Destroyed>(true);
        next.Set<MainGameUi>(true);
    }
    SetupHud(next);
}

}  // namespace

void InitializeGameUiSystem::Initialise() {
    CreateView("Trovara ProgressPopup");
    CreateView("Trovara GameUi", MainGameUi{}, DefaultGameUi{});
}

SwitchGameUiSystem::SwitchGameUiSystem()
    : Reactive(Added<MapDataRecord>(), [](GameEntity map) { SwitchGameUi(*map.Get<MapDataRecord>().Value); }) {}
