#include "ui/modals/modal_service.h"

static auto Modals() { return The<GameContext>().Group(All<ModalCategoryRecord>().None<Destroyed>()); }

bool ModalService::HasAnyModalUi() const { return !Modals().IsEmpty(); }

GameEntity ModalService::GetTopModalEntity() const {
    const ModalHistory* history = The<GameContext>().Find<ModalHistory>();
    return history && !history->Value.empty() ? history->Value.back() : GameEntity();
}

GameEntity ModalService::Find(const std::function<bool(GameEntity)>& fits) const {
    for (const GameEntity entity : Modals()) {
        if (fits(entity)) return entity;
    }
    return {};
}

void ModalService::CloseAllModals(ModalCategory category) {
    for (const GameEntity entity : Modals()) {
        if (entity.Get<ModalCategoryRecord>().Value == category) entity.Set<Destroyed>(true);
    }
}

Task<> ModalService::AwaitUntilCloses(Scope&, GameEntity modal) {
    co_await Until([modal] { return !modal || modal.Has<Destroyed>(); });
}
