#include "game/map/taps/register.h"

#include "app/startup/registry.h"
#include "game/map/taps/tap_item_command.h"

void RegisterTaps(Registry& registry) { AddTapItemCommand(registry); }
