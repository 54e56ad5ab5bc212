/*
 * Fills the popup's single list of rows and acts on clicks in it. Each change of page or choice
 * ends in Show, which builds the rows for the current page from the checker's reports and hands
 * them to the list. The chosen maps outlive a change of page and are what Evaluate measures. A
 * click on a report line sets the reported map, which has to happen before the item page is shown.
 */
#include "editor/visibility_pages.h"

#include "base/containers/lists.h"
#include "base/records/fields.h"
#include "editor/level_editor.h"
#include "editor/visibility.h"
#include "game/model/worlds/world_data.h"

// Map, Area and Index are not among the named fields. Pick reads them straight from the row.
template <class F>
void Fields(F& f, VisibilityRow& r) {
    f("CategoryText", r.CategoryText);
    f("Name", r.Name);
    f("Detail", r.Detail);
    f("Share", r.Share);
    f("Percent", r.Percent);
    f("IsChosen", r.IsChosen);
    f("HasShare", r.HasShare);
}

namespace {

VisibilitySanityChecker& Checker() { return The<VisibilitySanityChecker>(); }

// A map that borrows its designs has nothing of its own to measure.
std::vector<const MapData*> OwnMaps(const MapSelectionCategory& category) {
    // The erasure works on this local list, so the category keeps its borrowing maps.
    std::vector<const MapData*> maps = category.GetAllMaps();
    std::erase_if(maps, [](const MapData* map) { return static_cast<bool>(map->LevelVariantsReference); });
    return maps;
}

std::vector<const MapData*> AllOwnMaps() {
    std::vector<const MapData*> maps;
    for (const MapSelectionCategory& category : MapSelectionCategories()) {
        std::ranges::copy(OwnMaps(category), std::back_inserter(maps));
    }
    return maps;
}

// The detail is a text key that ends in the state's name, such as @Editor.Report.OUTDATED, so
// renaming a state changes the key. HasShare stays false until a caller fills in a share.
VisibilityRow RowOf(const MapData& map) {
    return {.Map = &map, .Name = map.Id, .Detail = fmt::format("@Editor.Report.{}", NameOf(Checker().StateOf(map)))};
}

}  // namespace

void VisibilityRow::InitializeUI(const MapSelectionCategory& category) {
    CategoryText = category.Name;
    // In UTF-8 the small accented letters of Latin-1 are C3 A0 to C3 BE. Like a to z, they lie 32 after their capitals.
    unsigned char previous = 0;
    for (char& letter : CategoryText) {
        // A plain char may be signed, and then the bytes from 0x80 up would compare as negative
        // numbers.
        const auto code = static_cast<unsigned char>(letter);
        // The exchange stands first because it must run for every byte, even when the rest of the
        // condition is skipped. For example, é is C3 A9, and A9 less 32 is 89, which gives É. The
        // range stops before ÿ (C3 BF), because 32 less would be ß.
        const bool isAccented = std::exchange(previous, code) == 0xC3 && code >= 0xA0 && code <= 0xBE;
        if (isAccented || (code >= 'a' && code <= 'z')) letter = static_cast<char>(code - 32);
    }
}

void UIVisibilitySanityChecker::Describe(Names& names) {
    using Self = UIVisibilitySanityChecker;
    names("IsSelecting", IsSelecting)("HasChosen", HasChosen)("Rows", Rows);
    names("SelectMaps", &Self::SelectMaps)("ListMaps", &Self::ListMaps)("ShowReports", &Self::ShowReports);
    names("ShowSelection", &Self::ShowSelection)("Evaluate", &Self::Evaluate)("Pick", &Self::Pick);
}

void UIVisibilitySanityChecker::OnCreated() {
    // The open map may borrow its designs. It then has no line here, and Evaluate leaves it out.
    chosen.insert(Editor().CurrentMap());
    ShowSelection();
}

void UIVisibilitySanityChecker::Show(Page next) {
    // The scroll position is reset only on a change of page, so ticking a map far down the list
    // does not lose the place.
    if (std::exchange(page, next) != next) (*this)["Rows"].SetScroll({0, 1});
    IsSelecting = page == Page::NewEvaluationMapSelection;
    HasChosen = !chosen.empty();
    std::vector<VisibilityRow> rows = IsSelecting                   ? MapSelectionRows()
                                      : page == Page::MapListReport ? MapReportRows()
                                                                    : ItemRows();
    // The share is rounded here for all three pages, so 0.456 shows as 46.
    for (VisibilityRow& row : rows) row.Percent = static_cast<int>(std::lround(row.Share * 100));
    Rows.Show(std::move(rows));
}

std::vector<VisibilityRow> UIVisibilitySanityChecker::MapSelectionRows() const {
    const bool isByCategory = listType == UIVisibilitySanityCheckerSelectMapsMapListType::MAPS_BY_CATEGORY;
    std::vector<VisibilityRow> rows;
    for (const MapSelectionCategory& category : MapSelectionCategories()) {
        const std::size_t first = rows.size();
        for (const MapData* map : OwnMaps(category)) rows.emplace_back(RowOf(*map)).IsChosen = chosen.contains(map);
        // The heading goes on the category's first row. A category that added no row must be
        // passed over, as rows[first] would lie past the end.
        if (isByCategory && first < rows.size()) rows[first].InitializeUI(category);
    }
    // Sorting is left to the flat list, because it would part the headings from their categories.
    if (!isByCategory) std::ranges::sort(rows, {}, &VisibilityRow::Name);
    return rows;
}

// A map's bar shows its least visible item.
std::vector<VisibilityRow> UIVisibilitySanityChecker::MapReportRows() const {
    using enum UIVisibilitySanityCheckerLoadedMapsType;
    const std::vector<const MapData*> maps = loadedMaps == CURRENT               ? std::vector{Editor().CurrentMap()}
                                             : loadedMaps == LAST_EVALUATED_MAPS ? Checker().LastEvaluatedMaps()
                                                                                 : AllOwnMaps();
    std::vector<VisibilityRow> rows;
    for (const MapData* map : maps) {
        // The current map can be null, hence the test before the lookup. Maps without a report get
        // no line.
        const MapVisibilityReportData* report = map ? Checker().ReportOf(*map) : nullptr;
        if (!report) continue;
        VisibilityRow& row = rows.emplace_back(RowOf(*map));
        // A report can be empty, and the minimum of an empty range is undefined.
        row.HasShare = !report->Items.empty();
        if (row.HasShare)
            row.Share = std::ranges::min(report->Items, {}, &CollectableVisibilityReportData::Share).Share;
    }
    return rows;
}

std::vector<VisibilityRow> UIVisibilitySanityChecker::ItemRows() const {
    std::vector<VisibilityRow> rows;
    // Both pointers are followed unchecked. This page is entered from a line of MapReportRows,
    // which lists only maps that have a report.
    for (const CollectableVisibilityReportData& item : Checker().ReportOf(*reported)->Items) {
        rows.push_back({.Name = item.Id,
                        .Detail = fmt::format("{} {}", item.Area, item.Index),
                        .Share = item.Share,
                        .HasShare = true,
                        .Area = item.Area,
                        .Index = item.Index});
    }
    // The least visible items come first, and equal shares keep the report's order. The heading is
    // set after the sort, or it would move away with its row.
    std::ranges::stable_sort(rows, {}, &VisibilityRow::Share);
    if (!rows.empty()) rows.front().CategoryText = reported->Id;
    return rows;
}

void UIVisibilitySanityChecker::SelectMaps(const Act& act) {
    using enum UIVisibilitySanityCheckerSelectMapsButtonType;
    const auto button = static_cast<UIVisibilitySanityCheckerSelectMapsButtonType>(act.Widget.Index());
    chosen.clear();
    for (const MapData* map : AllOwnMaps()) {
        // A report that could not be written to disk counts as due, like a missing or outdated
        // one. UNSELECT_ALL matches neither test below, so the cleared set stays empty.
        const bool isDue = Checker().StateOf(*map) != MapVisibilityReportStateType::READY;
        if (button == SELECT_ALL || (button == SELECT_ALL_TO_UPDATE && isDue)) chosen.insert(map);
    }
    ShowSelection();
}

void UIVisibilitySanityChecker::ListMaps(const Act& act) {
    listType = static_cast<UIVisibilitySanityCheckerSelectMapsMapListType>(act.Widget.Index());
    ShowSelection();
}

void UIVisibilitySanityChecker::ShowReports(const Act& act) {
    loadedMaps = static_cast<UIVisibilitySanityCheckerLoadedMapsType>(act.Widget.Index());
    Show(Page::MapListReport);
}

void UIVisibilitySanityChecker::Evaluate() {
    // Filtering the full list keeps the order of the categories. The set itself is ordered by
    // address, which can differ from run to run.
    std::vector<const MapData*> maps = AllOwnMaps();
    std::erase_if(maps, [this](const MapData* map) { return !chosen.contains(map); });
    Checker().Evaluate(maps);
    loadedMaps = UIVisibilitySanityCheckerLoadedMapsType::LAST_EVALUATED_MAPS;
    Show(Page::MapListReport);
}

void UIVisibilitySanityChecker::Pick(const Act& act) {
    // The row is copied because the calls below can refill the list it comes from.
    const VisibilityRow row = Rows[act.Row];
    if (page == Page::NewEvaluationMapSelection) {
        // Erasing returns 0 if the map was not chosen, so one click ticks it and the next unticks
        // it.
        if (!chosen.erase(row.Map)) chosen.insert(row.Map);
        return ShowSelection();
    }
    if (page == Page::MapListReport) {
        reported = row.Map;
        return Show(Page::CollectableListReport);
    }
    // An item of the map on screen is selected, so that it can be mended at once.
    LevelEditor& editor = Editor();
    if (editor.CurrentMap() != reported) return;
    // The item's area may not be shown while the editor is on a single zone, so all zones are
    // opened and the area is looked up again.
    if (!editor.GetEditorArea(row.Area)) editor.SelectArea(LevelEditor::AllZones);
    const LevelEditorArea* area = editor.GetEditorArea(row.Area);
    BaseLevelEditorLDElement* const* marker = area ? At(area->Markers(PlacementKind::Item), row.Index) : nullptr;
    if (!marker || !*marker) return;
    (*marker)->Select();
    Close();
}
