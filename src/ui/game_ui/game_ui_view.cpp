/*
 * Hides the game UI while its set of blockers is not empty. The system keeps one blocker in that
 * set while a modal counts as open, and the views listen for the set's Added event to update
 * themselves. Initialise must run first, as it creates the sets that are read here.
 */
#include "ui/game_ui/game_ui_view.h"

#include "ui/views/modal_records.h"

bool IsGameUiBlocked() { return !Game().Get<GameUiBlockers>().Value.empty(); }
SortingLayer LayerOverGameUi() { return IsGameUiBlocked() ? SortingLayer::AboveAll : SortingLayer::AboveUi; }

void GameUiView::Connect() {
    Listeners.On<Added<GameUiBlockers>>(LinkedEntity(), [this] { UpdateVisible(); });
    UpdateVisible();
}

bool GameUiView::IsVisible() const { return !IsGameUiBlocked(); }

bool IsUncovered(const Widget& widget) {
    if (!widget.IsSeen()) return false;
    // Climbs from the widget's view through the views around it. Blockers matter only if one of
    // these is a GameUiView, so a popup's own widget counts as uncovered.
    for (const View* view = widget.Owner(); view; view = view->Root().Parent().Owner()) {
        if (dynamic_cast<const GameUiView*>(view)) return !IsGameUiBlocked();
    }
    return true;
}

void DefaultGameUiView::Connect() {
    // The base call already updates through the virtual IsVisible, so both sets count from the
    // start.
    GameUiView::Connect();
    Listeners.On<Added<DefaultGameUiBlockers>>(LinkedEntity(), [this] { UpdateVisible(); });
}

bool DefaultGameUiView::IsVisible() const {
    return GameUiView::IsVisible() && Game().Get<DefaultGameUiBlockers>().Value.empty();
}

GameUiModalStackBlockerSystem::GameUiModalStackBlockerSystem()
    : Reactive(Added<Modal>() | Removed<Modal>() | Added<GameUiIgnoreModal>() | Removed<GameUiIgnoreModal>(), Always,
               [this](std::span<const GameEntity>) {
                   const bool blocks =
                       !Game().Group(All<ModalCategoryRecord>().None<GameUiIgnoreModal, Destroyed>()).IsEmpty();
                   // A second popup needs no second blocker, so the set is left untouched and
                   // raises no event.
                   if (blocks == blocker.has_value()) return;
                   blocks ? void(blocker.emplace()) : blocker.reset();
               }) {}

void GameUiModalStackBlockerSystem::Initialise(GameContext& game) {
    game.Replace(GameUiBlockers{});
    game.Replace(DefaultGameUiBlockers{});
}
