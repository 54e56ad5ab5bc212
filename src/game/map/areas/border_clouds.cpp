#include "game/map/areas/border_clouds.h"

#include "app/config/config.h"
#include "engine/scene/objects.h"
#include "game/map/areas/areas_config.h"
#include "game/map/areas/locked_area_clouds.h"
#include "game/map/map_service.h"
#include "game/model/config/trovara_config.h"
#include "game/model/modes/game_mode_data.h"

ObjectRef LayBorderClouds() {
    const GameModeData* mode = GetCurrentMode();
    if (!mode || mode->HideBorderClouds) return {};
    const TrovaraConfig& config = Config<TrovaraConfig>();
    const Rect map = PlayableAreasBounds();
    Object& border = The<Objects>().New("BorderClouds");
    const auto lay = [&](const AssetRef<Object>& clouds, Vec3 at) {
        LockedAreaClouds* const strip = MakeClouds(clouds.Key, border);
        if (!strip) return;
        strip->Owner().SetLocalPosition(at);
        strip->Cover({});
    };
    // One strip for each column of areas.
    for (float x = map.Min.X + config.AreaSize.X / 2; x < map.Max.X; x += config.AreaSize.X) {
        lay(Config<AreasConfig>().CloudsTopTemplate, {x, map.Max.Y, 0});
        lay(Config<AreasConfig>().CloudsBottomTemplate, Vec3{x, map.Min.Y, 0} + mode->CustomBorderCloudsOffset);
    }
    return border.Ref();
}
