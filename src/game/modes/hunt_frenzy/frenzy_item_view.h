// An item of a hunt frenzy on the map; its template is "HuntFrenzyItem".
#pragma once

#include "game/level/hud/flying_elements.h"
#include "game/map/item_records.h"
#include "game/map/items/collectable_view.h"
#include "game/model/items/item_data.h"

class CollectableHuntFrenzyItemView : public CollectableView {
protected:
    // The item has no card, so its icon goes to the bottom bar's own button. The flight has no duration.
    void ShowFound() override {
        CollectableView::ShowFound();
        const ItemDataRecord* item = LinkedEntity().Find<ItemDataRecord>();
        if (!item) return;
        SpawnFlyingItem(item->Value->Id, {.Picture = item->Value->Icon.Key,
                                          .StartInWorld = Owner().WorldPosition().XY(),
                                          .TargetElementId = "BottomPanelShowButton",
                                          .ShowTrail = true});
    }
};
