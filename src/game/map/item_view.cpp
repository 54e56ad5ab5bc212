/*
 * Builds an item's picture from its records when the view is linked, and hides it once the item is
 * collected.
 */
#include "game/map/item_view.h"

#include "engine/scene/sprite_view.h"
#include "engine/scene/templates.h"
#include "game/content/item_data.h"
#include "game/map/item_records.h"
#include "game/map/placement_records.h"

void CollectableView::OnLinked() {
    const GameEntity item = LinkedEntity();
    const float scale = item.Get<ScaleMultiplier>().Value;
    // A negative x scale mirrors the item: at 0.5, a flipped one gets (-0.5, 0.5, 1).
    Owner().SetLocal({.Position = item.Get<LocalPosition3>().Value,
                      .Angles = {0, 0, item.Get<Angle>().Value},
                      .Scale = {item.Get<Flipped>().Value ? -scale : scale, scale, 1}});
    Object& shown = The<Templates>().Make(item.Get<ItemDataRecord>().Value->Template.Key, &Owner());
    for (SpriteView* sprite : shown.AllDown<SpriteView>()) {
        Sprite& change = sprite->Change();
        change.Layer = item.Get<SortingLayerRecord>().Value;
        change.Order = item.Get<SortingOrder>().Value;
        change.Masking = item.Get<SpriteMaskInteraction>().Value;
    }
    // The template was made under the owner, so switching off the owner hides the whole picture.
    Heard.On<SelfAdded<Collected>>(item, [this] { Owner().SetActive(false); });
}
