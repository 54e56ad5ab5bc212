// One tab button of the home screen, which has a top bar, the open page and the tab buttons below.
#pragma once

#include <map>
#include <optional>

#include "game/level/navigation/home_records.h"
#include "ui/screens/main_menu.h"

class TabScreen;

struct TabRow {
    std::string Title, Icon;
    UiTab Type = {};
};

class TrovaraMainMenuView : public MainMenuView {
public:
    void Describe(Names& names) override;

private:
    void OnLinked() override;
    void RoundBegins() override {}  // it closes when a map is loaded instead
    void ShowTabs();
    void ChangeTab(const Act& act);
    int IndexOf(UiTab tab) const;
    void OpenTab(UiTab tab, bool animated);
    void SlideTo(View& page, float side);
    View& PageOf(UiTab tab);
    void ShowSteps();
    void GoBackOneStep();

    Value<bool> HasSteps;
    List<TabRow> Tabs;
    Widget Pages;

    std::map<UiTab, View*> pages;  // created when first opened
    std::optional<UiTab> open;
    Scope slide{"slide"};
    std::optional<GoBackEntry> stepBack;
};
