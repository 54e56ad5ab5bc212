#include "game/map/taps/register.h"

#include "app/startup/registry.h"
#include "game/map/taps/tap_item_command.h"
#include "game/map/taps/wrong_taps.h"

void RegisterTaps(Registry& registry) {
    registry.AddThing<WrongTapView>("WrongTapView");
    AddTapItemCommand(registry);
}
