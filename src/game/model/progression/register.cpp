/*
 * Registers the progression config under its own name and the unlock settings as part of Trovara.
 */
#include "game/model/progression/register.h"

#include "app/startup/registry.h"
#include "game/model/progression/progression_data.h"
#include "game/model/progression/unlocks_config.h"

void RegisterProgression(Registry& registry) {
    registry.AddConfig<TrovaraProgressionConfig>("TrovaraProgression");
    registry.AddConfig<UnlocksConfig>("Trovara");
}
