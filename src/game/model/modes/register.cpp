/*
 * Tells the registry which record types belong to "modes" and "cameras", and adds the mode timers
 * to the "Trovara" config.
 */
#include "game/model/modes/register.h"

#include "app/startup/registry.h"
#include "game/model/modes/camera_settings_data.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/modes/mode_timers_config.h"

void RegisterModeData(Registry& registry) {
    registry.AddAsset<GameModeData>("modes");
    registry.AddAsset<CameraSettingsData>("cameras");
    registry.AddConfig<ModeTimersConfig>("Trovara");
}
