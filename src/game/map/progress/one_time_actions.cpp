/*
 * Keeps a saved flag for each id. Saving only creates a request entity; the system later sets the
 * flag and marks the request as destroyed, so the answer changes only after it has run.
 */
#include "game/map/progress/one_time_actions.h"

#include "game/map/map_records.h"
#include "game/model/worlds/map_user_data.h"

bool WasPersistentActionPerformed(std::string_view id) { return saved::PersistentActionPerformed[id].GetAndStore(); }

void SavePersistentActionPerformed(std::string id) { Game().Create(PersistentActionPerformed{std::move(id)}); }

SavePersistentActionUserDataSystem::SavePersistentActionUserDataSystem()
    : Reactive(Added<PersistentActionPerformed>(), [](GameEntity request) {
          saved::PersistentActionPerformed[request.Get<PersistentActionPerformed>().Id].Set(true);
          request.Set<Destroyed>(true);
      }) {}
