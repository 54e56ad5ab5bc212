/*
 * Picks a map's effect from the data of its mode: the entry for the map's world, or else the
 * default.
 */
#include "game/model/worlds/post_effect_data.h"

#include <algorithm>

#include "game/model/modes/game_mode_data.h"
#include "game/model/worlds/world_data.h"

PostEffect PostEffectOf(const MapData* map) {
    if (!map || !ModeOf(*map).HasPostEffects) return {};
    const PostEffectData* const data = ModeOf(*map).PostEffectData.Get();
    // A mode may have effects switched on without any data, which also gives the neutral effect.
    if (!data) return {};
    const auto isForWorld = [&](const auto& change) { return change.WorldDataRef.Get() == map->WorldData.Get(); };
    const auto own = std::ranges::find_if(data->VolumeOverrides, isForWorld);
    return own == data->VolumeOverrides.end() ? data->DefaultVolumeProfile : own->VolumeProfile;
}
