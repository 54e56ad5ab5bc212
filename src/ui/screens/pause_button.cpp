/*
 * Pauses the game state, then opens the active game's own menu, such as "Park MainMenu", or plain
 * "MainMenu" if no game is active.
 */
#include "ui/screens/pause_button.h"

#include "app/systems/game_records.h"
#include "app/systems/round_records.h"
#include "ui/views/create_view.h"

void PauseButton::Pause() {
    const AppContext& app = The<AppContext>();
    // The leading :: is needed because inside this class Pause names the method, not the record.
    The<GameStateContext>().Set<::Pause>(true);
    const std::string game = app.Has<ActiveGame>() ? app.Holder<ActiveGame>().Get<GameRecord>().GameName + " " : "";
    CreateGameScreen(game + "MainMenu", Pooled{});
}
