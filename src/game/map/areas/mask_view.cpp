#include "game/map/areas/mask_view.h"

#include "game/map/placement_records.h"

void MaskView::OnLinked() {
    Place();
    Heard.On<SelfAdded<LocalPosition3>>(LinkedEntity(), [this] { Place(); });
    Heard.On<SelfAdded<MapParent>>(LinkedEntity(), [this] { Place(); });
}

void MaskView::Place() {
    const GameEntity mask = LinkedEntity();
    if (Object* parent = mask.Get<MapParent>().Value.Get()) Owner().SetParent(parent, Keep::Local);
    Owner().SetLocal({.Position = mask.Get<LocalPosition3>().Value,
                      .Angles = {0, 0, mask.Get<Angle>().Value},
                      .Scale = Vec3(mask.Get<Scale>().Value, 1)});
}
