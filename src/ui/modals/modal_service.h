// Which screens and popups are open. They are opened by the calls in ui/views/create_view.h.
#pragma once

#include <string>
#include <string_view>

#include "base/tasks/task.h"
#include "ui/views/modal_records.h"
#include "ui/views/stage_view.h"

class ModalService {
public:
    // Whether a modal is open or about to open. Queued popups do not count.
    bool HasAnyModalUi() const;
    GameEntity GetTopModalEntity() const;  // popups are above screens

    // Finds a modal by the class of its view.
    template <class V>
    GameEntity GetModalEntity() const {
        return Find([](GameEntity entity) { return ViewOf<V>(entity) != nullptr; });
    }
    template <class V>
    GameEntity GetModalEntity(ModalCategory category) const {
        return Find([category](GameEntity entity) {
            return entity.Get<ModalCategoryRecord>().Value == category && ViewOf<V>(entity);
        });
    }
    template <class V>
    GameEntity GetScreenEntity() const {
        return GetModalEntity<V>(ModalCategory::Screen);
    }
    template <class V>
    GameEntity GetPopupEntity() const {
        return GetModalEntity<V>(ModalCategory::Popup);
    }
    template <class V>
    bool HasModal() const {
        return bool(GetModalEntity<V>());
    }
    template <class V>
    bool HasScreen() const {
        return bool(GetScreenEntity<V>());
    }
    template <class V>
    bool HasPopup() const {
        return bool(GetPopupEntity<V>());
    }

    template <class V>
    void CloseModal() {
        if (const GameEntity entity = GetModalEntity<V>()) entity.Set<Destroyed>(true);
    }
    void CloseAllModals(ModalCategory category);
    void CloseAllScreens() { CloseAllModals(ModalCategory::Screen); }
    void CloseAllPopups() { CloseAllModals(ModalCategory::Popup); }

    // Completes once a popup of this class has been opened and closed again.
    template <class V>
    Task<> AwaitUntilPopupShowsAndHides(Scope&) {
        co_await Until([this] { return HasPopup<V>(); });
        co_await Until([this] { return !HasPopup<V>(); });
    }
    Task<> AwaitUntilCloses(Scope& scope, GameEntity modal);

    // "settings" for "Trovara SettingsScreen"; "game" while nothing covers the map, "ad" during one.
    std::string ScreenName() const;

private:
    GameEntity Find(const std::function<bool(GameEntity)>& fits) const;
};
