#include "game/map/areas/area_view.h"

#include "app/config/config.h"
#include "engine/scene/templates.h"
#include "game/map/area_records.h"
#include "game/map/areas/locked_area_clouds.h"
#include "game/map/item_records.h"
#include "game/model/config/trovara_config.h"
#include "game/model/worlds/world_data.h"
#include "ui/sound/sounds.h"

Rect MapAreaView::Bounds() const {
    const Rect whole = Rect::Around(Owner().WorldPosition().XY(), Config<TrovaraConfig>().AreaSize);
    const AreaDataRecord* area = LinkedEntity().Find<AreaDataRecord>();
    if (!area || !area->Value->IsAreaSegmented) return whole;
    const Rect part = area->Value->AreaSegment->AreaSegment, all{{0, 0}, {1, 1}};
    const Vec2 from = all.Clamp(part.Min), size = all.Clamp(part.Size());
    return {whole.Min + whole.Size() * from, whole.Min + whole.Size() * (from + size)};
}

void MapAreaView::OnLinked() {
    const GameEntity area = LinkedEntity();
    if (area.Has<AreaLocked>()) Cover();
    Heard.On<SelfAdded<AreaLocked>>(area, [this, area] {
        if (!area.Has<Initializing>() && !clouds) Cover().Gather();
    });
    Heard.On<Added<CurrentAreaId>>(The<GameContext>(), [this, area](const CurrentAreaId& current) {
        if (current.Value == area.Get<AreaId>().Value && !area.Has<AreaLocked>()) PartClouds();
    });
}

LockedAreaClouds& MapAreaView::Cover() {
    clouds = The<Templates>().Make(Config<TrovaraConfig>().CloudsTemplate.Key, &Owner()).Ref();
    LockedAreaClouds& cover = *clouds->Get<LockedAreaClouds>();
    cover.Cover(Landmarks);
    return cover;
}

void MapAreaView::PartClouds() {
    if (!clouds) return;
    CreateGameAudio("clouds-part");
    clouds->Get<LockedAreaClouds>()->Part().Forget();
    clouds = {};
}
