#include "game/level/hud/game_ui_feature.h"

#include "game/level/hud/hud_records.h"
#include "game/map/map_records.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/worlds/world_data.h"
#include "ui/game_ui/game_ui_view.h"
#include "ui/views/create_view.h"

namespace {

// Only one is shown, whatever else is open.
void MakeMain(GameEntity screen) {
    GameContext& game = The<GameContext>();
    const GameEntity before = game.Holder<MainGameUi>();
    if (before == screen) return;
    if (before) before.Set<MainGameUi>(false);
    screen.Set<MainGameUi>(true);
    for (const GameEntity changed : {before, screen}) {
        if (auto* view = ViewOf<GameUiView>(changed)) view->UpdateVisible();
    }
}

void SwitchGameUi(const MapData& map) {
    GameContext& game = The<GameContext>();
    const GameEntity usual = game.Holder<DefaultGameUi>(), before = game.Holder<MainGameUi>();
    const GameModeData& mode = ModeOf(map);
    MakeMain(mode.UseCustomGameUi ? CreateView(mode.CustomGameUiRef.Key) : usual);
    if (before != usual) before.Set<Destroyed>(true);
}

}  // namespace

void InitializeGameUiSystem::Initialise() {
    CreateView("Trovara ProgressPopup");
    CreateView("Trovara GameUi", MainGameUi{}, DefaultGameUi{});
}

SwitchGameUiSystem::SwitchGameUiSystem()
    : Reactive(Added<MapDataRecord>(), [](GameEntity map) { SwitchGameUi(*map.Get<MapDataRecord>().Value); }) {}
