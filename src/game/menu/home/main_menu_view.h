// The home screen: a top bar, the open page and the tab buttons below.
#pragma once

#include <map>
#include <optional>

#include "base/tasks/task.h"
#include "game/level/navigation/home_records.h"
#include "ui/screens/main_menu.h"

class TabScreen;

struct TabRow {
    std::string Title, Icon;
    UiTab Type = {};
    bool HasNews = false;
};

class TrovaraMainMenuView : public MainMenuView {
public:
    void Describe(Names& names) override;

    UiTab OpenTab() const { return open.value_or(UiTab::Home); }
    View& OpenPage() const { return *front; }  // or its lock
    const List<TabRow>& TabRows() const { return Tabs; }

private:
    void OnLinked() override;
    void OnRebuilt() override;
    void OnShown() override { AskForPopups(); }
    void RoundBegins() override {}  // it closes when a map is loaded instead
    void ShowTabs();
    void ChangeTab(const Act& act);
    int IndexOf(UiTab tab) const;
    void MoveToWantedTab(bool animated);
    void MoveToTab(UiTab tab, bool animated, const HomeTarget& target = {});
    void Refresh();
    void SlideTo(View& page, float side);
    View& PageOf(UiTab tab);
    View& MakePage(std::string_view templateName);
    void RemakePages();
    void ShowSteps();
    void GoBackOneStep();
    bool IsHomePageInFront() const;
    void AskForPopups();
    Task<> OpenPopupWhenReady(Scope& asking);

    Value<bool> HasSteps;
    List<TabRow> Tabs;
    Widget Pages;

    std::map<UiTab, View*> pages;  // created when first opened
    std::map<UiTab, View*> locks;  // likewise, for pages that are still closed
    std::optional<UiTab> open;
    View* front = nullptr;
    Scope slide{"slide"}, asking{"asking for popups"};
    std::optional<GoBackEntry> stepBack;
};
