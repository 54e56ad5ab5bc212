// The visibility checker's popup. Its three pages choose the maps to measure, list their reports, and list the items of
// one report.
#pragma once

#include <set>
#include <string>

#include "editor/popups.h"

enum class UIVisibilitySanityCheckerPageType { NewEvaluationMapSelection, MapListReport, CollectableListReport };
enum class UIVisibilitySanityCheckerLoadedMapsType { CURRENT, LAST_EVALUATED_MAPS, ALL_MAPS_SAVED };
enum class UIVisibilitySanityCheckerSelectMapsButtonType { SELECT_ALL_TO_UPDATE, SELECT_ALL, UNSELECT_ALL };
enum class UIVisibilitySanityCheckerSelectMapsMapListType { MAPS_BY_CATEGORY, ALL_MAPS };

// A line of any of the three pages.
struct VisibilityRow {
    const MapData* Map = nullptr;
    std::string CategoryText;  // a heading above the line
    std::string Name, Detail;
    float Share = 0;
    int Percent = 0;
    bool IsChosen = false, HasShare = false;
    std::string Area;  // of an item
    int Index = 0;

    void InitializeUI(const MapSelectionCategory& category);
};

class UIVisibilitySanityChecker : public LevelEditorPopup {
public:
    void Describe(Names& names) override;
    void OnCreated() override;

private:
    using Page = UIVisibilitySanityCheckerPageType;

    void Show(Page next);
    std::vector<VisibilityRow> MapSelectionRows() const;
    std::vector<VisibilityRow> MapReportRows() const;
    std::vector<VisibilityRow> ItemRows() const;

    // The buttons of a row stand in the order of their enumeration.
    void SelectMaps(const Act& act);
    void ListMaps(const Act& act);
    void ShowReports(const Act& act);
    void ShowSelection() { Show(Page::NewEvaluationMapSelection); }
    void Evaluate();
    void Pick(const Act& act);

    Value<bool> IsSelecting, HasChosen;
    List<VisibilityRow> Rows;
    Page page = Page::NewEvaluationMapSelection;
    UIVisibilitySanityCheckerSelectMapsMapListType listType{};
    UIVisibilitySanityCheckerLoadedMapsType loadedMaps{};
    std::set<const MapData*> chosen;
    const MapData* reported = nullptr;  // on the third page
};
