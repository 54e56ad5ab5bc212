/*
 * Creates the empty screen first and then sets the game ready.
 */
#include "game/empty_screen.h"

#include "app/systems/game_state_service.h"
#include "ui/views/create_view.h"

void EmptyScreenSystem::Initialise() {
    CreateGameScreen("EmptyScreen");
    The<GameStateService>().SetGameReady(true);
}
