// Actions that happen only once for each player, identified by an id that the feature chooses:
//
//   if (!WasPersistentActionPerformed("ShowTooltip_Compass")) {
//       SavePersistentActionPerformed("ShowTooltip_Compass");
//       ShowTooltip();
//   }
//
// An action counts as performed from the next frame on.
#pragma once

#include "ecs/reactive.h"

#include <string>
#include <string_view>

bool WasPersistentActionPerformed(std::string_view id);
void SavePersistentActionPerformed(std::string id);

class SavePersistentActionUserDataSystem : public Reactive {
public:
    SavePersistentActionUserDataSystem();
};
