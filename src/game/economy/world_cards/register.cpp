#include "game/economy/world_cards/register.h"

#include "app/startup/registry.h"
#include "game/economy/world_cards/level_grid_element.h"

void RegisterWorldCards(Registry& registry) { registry.AddView<HomeLevelGridElement>(); }
