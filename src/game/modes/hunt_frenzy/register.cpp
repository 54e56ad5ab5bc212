#include "game/modes/hunt_frenzy/register.h"

#include "app/startup/registry.h"
#include "game/modes/hunt_frenzy/frenzy_item_view.h"

void RegisterHuntFrenzy(Registry& registry) {
    registry.AddThing<CollectableHuntFrenzyItemView>("CollectableHuntFrenzyItemView");
}
