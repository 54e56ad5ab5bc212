/*
 * Makes the item components available under the names that templates use for them, and adds the
 * collect effect.
 */
#include "game/map/items/register.h"

#include "app/startup/registry.h"
#include "game/map/items/collect_effect.h"
#include "game/map/items/collectable_marks.h"
#include "game/map/items/collectable_view.h"

void RegisterItems(Registry& registry) {
    registry.AddThing<CollectableMarks>("CollectableMarks");
    registry.AddThing<CollectableView>("CollectableView");
    AddCollectEffect(registry);
}
