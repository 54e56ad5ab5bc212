// The page of maps: a card for each world in the order in which they open, the one to play next large among them.
#pragma once

#include "base/tasks/task.h"
#include "game/economy/world_cards/level_tab_data.h"
#include "game/menu/home/tab_screen.h"

class HomeLevelGridElement;

// Two cards to a row; the large one has a row of its own, and so has a card that is left alone.
std::vector<bool> WideCards(int cards, int large);

struct LevelSlot {
    bool IsWide = false;
};

class HomeLevelsPanel : public UiView {
public:
    void Describe(Names& names) override { names("Levels", Levels); }
    void Setup(const HomeLevelTabSectionData& section);

    HomeLevelGridElement* CurrentCard() const;  // null where there is no world

private:
    HomeLevelGridElement& Card(int index) const;

    List<LevelSlot> Levels;
    int current = -1;
};

class TabSwipeLevel : public TabScreen {
public:
    void OnForeground(const HomeTarget& target) override;

private:
    void OnLinked() override;
    void SetupPanel();
    Task<> ShowCurrent(Scope& shown, HomeLevelGridElement& card);

    Scope shown{"shown"};
};
