/*
 * Adds the world card and the two unlock popups to the registry as views, so a new view of this
 * folder belongs here too.
 */
#include "game/economy/world_cards/register.h"

#include "app/startup/registry.h"
#include "game/economy/world_cards/level_grid_element.h"
#include "game/economy/world_cards/unlock_map_popups.h"

void RegisterWorldCards(Registry& registry) {
    registry.AddView<HomeLevelGridElement>();
    registry.AddView<IapUnlockMapPopup>();
    registry.AddView<IapUnlockMapSuccessPopup>();
}
