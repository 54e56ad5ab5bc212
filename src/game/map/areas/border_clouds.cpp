/*
 * Surrounds the playable areas of the current map with strips of clouds, all under one object that
 * the caller gets as a reference. The top and bottom strips are laid at once. The sides are left
 * to a component on the same object, which waits for a landscape screen. Without a mode, or in one
 * that hides the border clouds, the reference is empty.
 */
#include "game/map/areas/border_clouds.h"

#include "app/config/config.h"
#include "base/tasks/signal.h"
#include "engine/canvas/interface.h"
#include "engine/scene/objects.h"
#include "game/map/areas/areas_config.h"
#include "game/map/areas/locked_area_clouds.h"
#include "game/map/map_service.h"
#include "game/model/config/trovara_config.h"
#include "game/model/modes/game_mode_data.h"

namespace {

void Lay(Object& border, const AssetRef<Object>& clouds, Vec3 at, bool isMirrored = false) {
    LockedAreaClouds* const strip = MakeClouds(clouds.Key, border);
    if (!strip) return;
    strip->Owner().SetLocalPosition(at);
    if (isMirrored) strip->Owner().SetLocalScale({-1, 1, 1});
    strip->Cover({});
}

// Only a landscape screen can show what lies beside a map.
class SideClouds : public Component {
public:
    explicit SideClouds(const Rect& map) : map(map) {}

    void OnStart() override {
        turned = The<Interface>().OrientationChanged.Connect([this] { LayWhereSeen(); });
        // The screen may be in landscape already, and then no change of orientation would announce
        // it.
        LayWhereSeen();
    }

private:
    void LayWhereSeen() {
        // The side strips are laid once and stay when the screen turns back, so later turns must
        // not add a second set.
        if (areLaid || !The<Interface>().IsLandscape()) return;
        areLaid = true;
        const AssetRef<Object>& clouds = Config<AreasConfig>().CloudsSideTemplate;
        const float height = Config<TrovaraConfig>().AreaSize.Y;
        // Each strip is centred on a row of areas: for a map from 0 to 20 with areas 10 high, they
        // lie at 5 and 15.
        for (float y = map.Min.Y + height / 2; y < map.Max.Y; y += height) {
            Lay(Owner(), clouds, {map.Max.X, y, 0});
            Lay(Owner(), clouds, {map.Min.X, y, 0}, true);
        }
    }

    const Rect map;
    bool areLaid = false;
    Connection turned;
};

}  // namespace

ObjectRef LayBorderClouds() {
    const GameModeData* mode = GetCurrentMode();
    if (!mode || mode->HideBorderClouds) return {};
    const Rect map = PlayableAreasBounds();
    const float width = Config<TrovaraConfig>().AreaSize.X;
    Object& border = The<Objects>().New("BorderClouds");
    // One strip for each column of areas.
    for (float x = map.Min.X + width / 2; x < map.Max.X; x += width) {
        Lay(border, Config<AreasConfig>().CloudsTopTemplate, {x, map.Max.Y, 0});
        Lay(border, Config<AreasConfig>().CloudsBottomTemplate, Vec3{x, map.Min.Y, 0} + mode->CustomBorderCloudsOffset);
    }
    border.Add<SideClouds>(map);
    return border.Ref();
}
