// Asks for confirmation before leaving a map whose mode has ConfirmQuit, or a hunt frenzy.
#pragma once

#include <functional>

#include "game/level/flow/map_popup.h"
#include "game/model/modes/game_mode.h"

// Hands in what a mode does when the player confirms, in place of going home. It must lead home itself.
struct MapQuitRule {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "MapQuitRule"};
    GameMode Mode = {};
    std::function<void()> Quit;
};

class HomeConfirmPopupView : public MapPopup {
public:
    void Describe(Names& names) override { names("Question", Question)("GoHome", &HomeConfirmPopupView::GoHome); }

private:
    void OnOpened() override;
    void GoHome();

    Widget Question;
};
