#include "game/level/wrong_taps/register.h"

#include "app/startup/registry.h"
#include "game/level/wrong_taps/wrong_tap_marks.h"

void RegisterWrongTapMarks(Registry& registry) { registry.AddThing<WrongTapView>("WrongTapView"); }
