// The HUD around a map. It exists for the whole game and hides while a screen or popup is open.
#pragma once

#include <optional>

#include "base/tasks/task.h"
#include "game/level/hud/bottom_panel.h"
#include "game/level/hud/mode_colors.h"
#include "ui/game_ui/game_ui_view.h"
#include "ui/modals/go_back.h"

struct MapData;
class BaseBottomBarView;

// Holds the column at the top right, where other features put their buttons.
class TopUiAreaView : public UiView {
public:
    void Describe(Names& names) override { names("RightSideGroup", RightSideGroup); }

    Widget RightSideGroup;
};

class TrovaraGameUiView : public GameUiView {
public:
    void Describe(Names& names) override;
    bool IsVisible() const override;
    void UpdateVisible() override;

    // Sets the HUD up for the map in play if its entity has MainGameUi. Otherwise it gives up its bar and its panel.
    void SetupMap();

    // The current bar; null while this is not the main HUD.
    BaseBottomBarView* BottomBarView() const;
    ::TopUiAreaView* TopUiAreaView() const { return Part<::TopUiAreaView>(); }

    void RefreshLayout();
    void RefreshLayoutDelayed(double seconds);
    void UpdateProgress();

protected:
    void OnLinked() override;
    void OnRebuilt() override;

private:
    void SetupBar(const MapData& map);
    void CloseBar();
    void ShowItems();
    Task<> SetupItemsList(Scope& waiting);
    Task<> HideBehindScreen(Scope& waiting);
    void ShowButtons();
    void CloseScores();
    void OpenModes();
    void OpenStore();

    Value<bool> HasTopTimer, HasLeftSide{true}, HasRightSide{true}, HasModes, HasStore, HasStoreNews;
    ThemeableButton buttons;
    Widget panel, besidePanel, store;
    BottomPanel bottomPanel{WhileLinked};
    GameEntity bar, scores;
    Scope waitingForMenu{"items list"}, waitingForScreen{"screen over the HUD"};
    std::optional<GoBackEntry> backKey;
};

// The HUD whose entity has MainGameUi; null until its view exists.
TrovaraGameUiView* MainHud();

// Moves a view of the game's canvas directly above the HUD in use. Popups stay in front of it, even older ones.
void PlaceOverHud(Widget view);

// The button that leaves the map. Some modes ask for confirmation first.
class HomeButton : public UiView {
public:
    void Describe(Names& names) override;
    void GoHome();

private:
    void OnLinked() override;
    void TellOfNews(bool isOn);
    void ShowNews();

    Value<bool> HasNews;
    ThemeableButton colors;
    Tween calling;
};
