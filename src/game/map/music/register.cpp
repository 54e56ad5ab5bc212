#include "game/map/music/register.h"

#include "app/startup/registry.h"
#include "game/map/music/music_records.h"

void RegisterMusic(Registry& registry) { registry.AddConfig<MusicConfig>("Music"); }
