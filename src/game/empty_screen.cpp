#include "game/empty_screen.h"

#include "app/systems/game_state_service.h"
#include "base/the.h"
#include "engine/canvas/interface.h"

void EmptyScreenSystem::Initialise() {
    canvas.emplace(The<Interface>(), CanvasSettings{.Name = "Game"}).Make("EmptyScreen");
    The<GameStateService>().SetGameReady(true);
}
