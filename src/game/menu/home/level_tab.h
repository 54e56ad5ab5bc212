// The Home page: a strip that chooses a section, and that section's worlds in unlock order. The card of the world to
// play next is large.
#pragma once

#include "base/tasks/task.h"
#include "game/economy/world_cards/level_tab_data.h"
#include "game/menu/home/tab_screen.h"

class HomeLevelGridElement;
struct MapData;

inline constexpr std::string_view MainSection = "Default";
void AddMainSection();

// Returns which cards take a full row: the large one, and any card left without a neighbour. The others go two to a
// row.
std::vector<bool> WideCards(int cards, int large);

struct LevelSlot {
    bool IsWide = false;
};
template <class F>
void Fields(F& f, LevelSlot& s) {
    f("IsWide", s.IsWide);
}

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

// A button of the template HomeSectionButton.
struct SectionRow {
    std::string Id, Icon;
    bool IsChosen = false, IsLocked = false, HasNews = false;
};
template <class F>
void Fields(F& f, SectionRow& r) {
    f("Icon", r.Icon);
    f("IsChosen", r.IsChosen);
    f("IsLocked", r.IsLocked);
    f("HasNews", r.HasNews);
}

class TabSwipeLevel : public TabScreen {
public:
    void Describe(Names& names) override;
    void OnForeground(const HomeTarget& target) override;

    const std::string& SectionId() const { return sectionId; }
    Widget SectionButton(std::string_view id) const;

private:
    void OnLinked() override;
    void ChangeSection(const Act& act);
    void OpenSection(std::string id, const MapData* scrollTo);
    void Refresh();
    void ShowStrip(const std::vector<HomeSection>& sections);
    void ShowPanel(const HomeLevelTabSectionData& section);
    Task<> ScrollToCard(Scope& shown, const MapData* map);
    void ScrollToLine(Widget card);

    List<SectionRow> Sections;
    Value<bool> IsOpen{true}, IsMainSection{true};
    Widget Scroller, Panels, Strip;

    std::string sectionId{MainSection};
    HomeLevelsPanel* panel = nullptr;
    Scope shown{"shown"};
};

// The cards in a view that are not hidden, in display order.
std::vector<HomeLevelGridElement*> CardsIn(const View& view);
