/*
 * Hands the builders of the four cheat pages to the registry as functions, without calling them
 * here.
 */
#include "game/cheats/register.h"

#include "app/startup/registry.h"
#include "game/cheats/cheats.h"

void RegisterCheats(Registry& registry) {
    registry.AddDebugPage(TrovaraGeneralCheats);
    registry.AddDebugPage(BoosterCheats);
    registry.AddDebugPage(HuntFrenzyCheats);
    registry.AddDebugPage(DeviceTimeCheats);
}
