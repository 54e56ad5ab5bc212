// The home screen: a bar above, a page, and a tab for each page below.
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
    void RoundBegins() override {}  // it goes when a map is there
    void ShowTabs();
    void ChangeTab(const Act& act);
    int IndexOf(UiTab tab) const;
    void OpenTab(UiTab tab, bool animated);
    void ShowNoAds();
    void SlideTo(View& page, float side);
    View& PageOf(UiTab tab);
    void ShowSteps();
    void GoBackOneStep();

    Value<int> Coins;
    Value<bool> HasSteps, HasNoAds;
    List<TabRow> Tabs;
    Widget Pages;

    std::map<UiTab, View*> pages;  // those that were open once
    std::optional<UiTab> open;
    Scope slide{"slide"};
    std::optional<GoBackEntry> stepBack;
};
