#include "game/model/progression/register.h"

#include "app/startup/registry.h"
#include "game/model/progression/progression_data.h"

void RegisterProgression(Registry& registry) { registry.AddConfig<TrovaraProgressionConfig>("TrovaraProgression"); }
