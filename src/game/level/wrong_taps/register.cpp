/*
 * Registers the config section and the view that wrong-tap marks need, each under its name.
 */
#include "game/level/wrong_taps/register.h"

#include "app/startup/registry.h"
#include "game/level/wrong_taps/wrong_tap_view.h"
#include "game/level/wrong_taps/wrong_taps_config.h"

void RegisterWrongTapMarks(Registry& registry) {
    registry.AddConfig<WrongTapsConfig>("Trovara");
    registry.AddThing<WrongTapView>("WrongTapView");
}
