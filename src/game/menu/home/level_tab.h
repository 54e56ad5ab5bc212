// The maps tab shows a card for each world in unlock order. The card of the world to play next is large.
#pragma once

#include "base/tasks/task.h"
#include "game/economy/world_cards/level_tab_data.h"
#include "game/menu/home/tab_screen.h"

class HomeLevelGridElement;

// Returns which cards take a full row: the large one, and any card left without a neighbour. The others go two to a
// row.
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
