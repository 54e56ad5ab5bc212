#include "game/model/config/register.h"

#include "app/startup/registry.h"
#include "game/model/config/level_config.h"
#include "game/model/config/trovara_config.h"

void RegisterSharedConfigs(Registry& registry) {
    registry.AddConfig<LevelConfig>("Level");
    registry.AddConfig<TrovaraConfig>("Trovara");
}
