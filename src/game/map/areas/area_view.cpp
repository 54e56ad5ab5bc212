/*
 * Puts an area's view together and keeps clouds over it while it is locked. AddAreaView attaches
 * the components and lights; once the view is linked, OnLinked publishes its bounds, covers a
 * locked area and starts to listen. Unlocking does not part the clouds by itself: that waits until
 * the camera heads for the unlocked area or it becomes the current one.
 */
#include "game/map/areas/area_view.h"

#include "app/config/config.h"
#include "base/core/log.h"
#include "game/map/area_records.h"
#include "game/map/areas/areas_config.h"
#include "game/map/areas/locked_area_clouds.h"
#include "game/map/camera/camera_records.h"
#include "game/map/item_records.h"
#include "game/map/map_service.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/worlds/post_effect_data.h"
#include "game/model/worlds/world_data.h"
#include "ui/sound/sounds.h"

static const Logger logger{"MapAreaView"};

MapAreaView& AddAreaView(Object& area, const AreaScenery& scenery) {
    AddSceneryComponents(area, scenery.Components);
    // The components come first because one of them may be a view derived from MapAreaView.
    // GetOrAdd then returns that one, and adds a plain view only if there is none.
    MapAreaView& view = area.GetOrAdd<MapAreaView>();
    view.Background = area.Find("Background");
    view.Props = area.Find("Props");
    if (PostEffectOf(CurrentMap()).ShowsLights) view.Lights = &AddSceneryLights(area, scenery);
    return view;
}

void MapAreaView::OnLinked() {
    const GameEntity area = LinkedEntity();
    area.Replace(AreaViewBounds{Bounds()});
    if (CloudsFX) SetCloudsFxActive(true);
    if (area.Has<AreaLocked>()) Cover();
    Listeners.On<SelfAdded<AreaLocked>>(area, [this, area] {
        // An area that gets locked during play is covered with an animation. One that is still
        // initializing, or has its clouds already, is left alone.
        if (area.Has<Initializing>() || clouds) return;
        Cover();
        if (clouds) clouds->Get<LockedAreaClouds>()->Gather();
    });
    // They begin to part as soon as the camera sets out, so that it does not arrive in a white screen.
    Listeners.On<Added<CameraTargetPosition>>(Game(), [this, area](const CameraTargetPosition& target) {
        if (Bounds().Contains(target.Value.XY()) && !area.Has<AreaLocked>()) PartClouds();
    });
    Listeners.On<Added<CurrentAreaId>>(Game(), [this, area](const CurrentAreaId& current) {
        if (current.Value == area.Get<AreaId>().Value && !area.Has<AreaLocked>()) PartClouds();
    });
}

Rect MapAreaView::Bounds() const { return AuthoredAreaBounds(LinkedEntity()); }

void MapAreaView::SetCloudsFxActive(bool isActive) {
    if (!CloudsFX) return logger.Error("CloudsFX is null for Area view: {}", Owner().Name());
    const GameModeData* mode = GetCurrentMode();
    CloudsFX->SetActive(isActive && !(mode && mode->DisableCloudsFx));
}

void MapAreaView::Cover() {
    LockedAreaClouds* const cover = MakeClouds(Config<AreasConfig>().CloudsTemplate.Key, Owner());
    if (!cover) return;
    clouds = cover->Owner().Ref();
    cover->Cover(Landmarks);
    if (Lights) Lights->SetActive(false);  // they would shine on the clouds
}

void MapAreaView::PartClouds() {
    if (!clouds) return;
    CreateGameAudio("clouds-part");
    clouds->Get<LockedAreaClouds>()->Part().Forget();
    // Part goes on by itself and destroys the clouds at its end. Dropping the reference now makes
    // the second trigger return early, so the sound and the animation run once.
    clouds = {};
    if (Lights) Lights->SetActive(true);
}
