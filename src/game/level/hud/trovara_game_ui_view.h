// The HUD around a map. It exists for the whole game and hides while a screen or popup is open.
#pragma once

#include "game/level/hud/bottom_panel.h"
#include "ui/game_ui/game_ui_view.h"

class TrovaraGameUiView : public GameUiView {
public:
    void Describe(Names& names) override;
    bool IsVisible() const override;

private:
    void OnLinked() override;
    void SetupMap();
    void SetupBar();
    void ShowButtons();
    void CloseScores();
    void OpenModes();
    void OpenStore();

    Value<bool> HasTopTimer, HasRightSide{true}, HasModes, HasStore, HasNoAds;
    Widget panel, modes, store;
    BottomPanel bottomPanel{WhileLinked};
    GameEntity bar, scores;
};

// The button that leaves the map. Some modes ask for confirmation first.
class HomeButton : public UiView {
public:
    void Describe(Names& names) override { names("GoHome", &HomeButton::GoHome); }

private:
    void OnLinked() override;
    void GoHome();
    void TellOfNews(bool isOn);

    Tween calling;
};
