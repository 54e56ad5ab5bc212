/*
 * Adds two config types to the registry, each under the string passed with it.
 */
#include "game/map/music/register.h"

#include "app/startup/registry.h"
#include "game/map/music/music_records.h"
#include "game/map/music/music_switch_config.h"

void RegisterMusic(Registry& registry) {
    registry.AddConfig<MusicConfig>("Music");
    registry.AddConfig<MusicSwitchConfig>("Trovara");
}
