/*
 * Registers the settings menu, which consists of the settings screen alone.
 */
#include "game/menu/settings/register.h"

#include "app/startup/registry.h"
#include "game/menu/settings/settings_screen_view.h"

void RegisterSettings(Registry& registry) { AddSettingsScreen(registry); }
