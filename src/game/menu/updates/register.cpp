#include "game/menu/updates/register.h"

#include "app/startup/registry.h"
#include "ui/system_popups/force_update_popup.h"

void RegisterUpdates(Registry& registry) { registry.AddView<UpdatePopup>("Trovara ForceUpdatePopup"); }
