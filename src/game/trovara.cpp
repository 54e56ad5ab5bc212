#include "game/trovara.h"

#include "app/systems/app_systems.h"
#include "game/empty_screen.h"

void Trovara::AddSystems(ViewBarrier& systems, AfterEventsBarrier&) { systems.Add<EmptyScreenSystem>(); }
