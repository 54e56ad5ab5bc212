/*
 * Registers the tap settings under their config key, and the tap command.
 */
#include "game/map/taps/register.h"

#include "app/startup/registry.h"
#include "game/map/taps/tap_item_command.h"
#include "game/map/taps/taps_config.h"

void RegisterTaps(Registry& registry) {
    registry.AddConfig<TapsConfig>("Trovara");
    AddTapItemCommand(registry);
}
