/*
 * Adds the update popup's settings to the registry, and its view under the template name that
 * opens it.
 */
#include "game/menu/updates/register.h"

#include "app/startup/registry.h"
#include "game/menu/updates/updates_config.h"
#include "ui/system_popups/force_update_popup_view.h"

void RegisterUpdates(Registry& registry) {
    registry.AddConfig<UpdatesConfig>("Trovara");
    registry.AddView<TrovaraForceUpdatePopupView>("Trovara ForceUpdatePopup");
}
