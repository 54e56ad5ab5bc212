/*
 * Adds the area unlock settings to the registry under "Trovara".
 */
#include "game/model/levels/register.h"

#include "app/startup/registry.h"
#include "game/model/levels/area_unlocks_config.h"

void RegisterLevelRules(Registry& registry) { registry.AddConfig<AreaUnlocksConfig>("Trovara"); }
