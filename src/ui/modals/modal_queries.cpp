/*
 * Looks modals up by template name and stops at the first one not marked Destroyed, so if a name
 * is open twice, a second DestroyModal reaches the other.
 */
#include "ui/modals/modal_queries.h"

#include "ecs/contexts.h"
#include "ui/views/modal_records.h"
#include "ui/views/view_records.h"

GameEntity GetModal(std::string_view name) {
    for (const GameEntity modal : Game().Group(All<Modal, Asset>().None<Destroyed>())) {
        if (modal.Get<Asset>().Value == name) return modal;
    }
    return {};
}

bool IsModalShowed(std::string_view name) { return bool(GetModal(name)); }

void DestroyModal(std::string_view name) {
    if (const GameEntity modal = GetModal(name)) modal.Set<Destroyed>(true);
}
