/*
 * Tells the registry which world types are loaded as assets or as settings, and under which name
 * each is found.
 */
#include "game/model/worlds/register.h"

#include "app/startup/registry.h"
#include "game/model/worlds/map_variations_config.h"
#include "game/model/worlds/post_effect_data.h"
#include "game/model/worlds/premium_map_data.h"
#include "game/model/worlds/world_data.h"

void RegisterWorlds(Registry& registry) {
    registry.AddAsset<WorldData>("worlds");
    registry.AddAsset<MapData>("maps");
    registry.AddAsset<AreaData>("areas");
    registry.AddAsset<MapListData>("map-lists");
    registry.AddAsset<AreaSegmentData>("area-segments");
    registry.AddAsset<PostEffectData>("post-effects");
    registry.AddAsset<PremiumMapData>("premium-maps");
    registry.AddConfig<TrovaraPremiumMapsConfig>("TrovaraPremiumMaps");
    // The name is that of the settings file Trovara.json, in which the map variations are one
    // section.
    registry.AddConfig<MapVariationsConfig>("Trovara");
}
