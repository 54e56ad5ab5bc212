/*
 * Holds the editor's popups, the rows they show and two helpers for dropdowns. A popup fills its
 * lists from the editor or the map categories, and a click finds its entry again by row number, so
 * a list must keep the order in which it was shown. The choice then goes to the editor and the
 * popup closes itself. EditorPopups keeps track of the active popup and of the frame in which it
 * was closed.
 */
#include "editor/popups.h"

#include "base/records/fields.h"
#include "base/text/text.h"
#include "editor/level_editor.h"
#include "engine/device/device.h"
#include "engine/scene/camera.h"
#include "game/map/camera/camera_service.h"
#include "game/model/items/item_data.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/worlds/level_variants.h"
#include "game/model/worlds/world_data.h"
#include "ui/texts/localization.h"
#include "ui/widgets/dropdown.h"

template <class F>
void Fields(F& f, LevelEditorMapSelectionCategoryElement& c) {
    f("Name", c.Category.Name);
    f("Icon", c.Category.Icon.Key);
    f("Info", c.Info);
}

// The Map pointer is not among the named fields; ChooseMap reads it from the row itself.
template <class F>
void Fields(F& f, LevelEditorMapSelectionMapElement& m) {
    f("Name", m.Name);
    f("Count", m.Count);
    f("IsBorrowed", m.IsBorrowed);
    f("HasSeparator", m.HasSeparator);
}

namespace {

// A family is the first two parts of a name such as "event-fair-1" or "event_fair_1".
bool AreOfDifferentFamilies(std::string one, std::string other) {
    std::ranges::replace(one, '_', '-');
    std::ranges::replace(other, '_', '-');
    const std::vector<std::string_view> a = Split(one, '-'), b = Split(other, '-');
    return a.size() >= 2 && b.size() >= 2 && (a[0] != b[0] || a[1] != b[1]);
}

// Counts the items the current variant would have with this item as its exclusive one. A selected
// area narrows the count to that area, and gives 0 if the metadata does not have it.
int ExclusiveItemsCount(const LevelEditor& editor, const ItemData& item) {
    const auto metadata =
        LevelDesignMetadata::Generate(LevelContentOf(*editor.CurrentMap(), editor.CurrentVariationIndex(), item.Id));
    if (editor.GetSelectedAreaId().empty()) return metadata.TotalItems;
    const LevelDesignAreaMetadata* area = metadata.FindAreaMetadataById(editor.GetSelectedAreaId());
    return area ? area->ItemsCount : 0;
}

}  // namespace

// Empties active before hiding the popup, so a nested call would find nothing left to close. The
// frame is noted only if a popup was really open.
void EditorPopups::CloseActivePopup() {
    View* popup = std::exchange(active, {}).Owner();
    if (!popup) return;
    popup->SetShown(false);
    canvas.End(*popup);
    closedFrame = The<Clock>().Frame();
}

// Compares by value even if the two types differ in sign, so a negative closedFrame cannot match a
// frame number by conversion.
bool EditorPopups::WasClosedThisFrame() const { return std::cmp_equal(closedFrame, The<Clock>().Frame()); }

void PopupMapActions::Describe(Names& names) {
    names("AddItem", &PopupMapActions::AddItem)("AddMask", &PopupMapActions::AddMask);
}

// Goes from the map to the screen and from there to the canvas, so the popup stays at its place on
// the map when the camera moves.
void PopupMapActions::OnLate() { Root().PlaceAt(OwnCanvas().FromScreen(MapCamera().ToScreen(position)), {0, 0}); }

void PopupMapActions::AddItem() {
    Editor().AddRandomItem(position);
    Close();
}

void PopupMapActions::AddMask() {
    // The masks are switched on first, because a new mask marker takes its visibility from this
    // switch and would otherwise start hidden.
    Editor().Display.SetMasksVisible(true);
    Editor().AddMask(position);
    Close();
}

void LevelEditorConfirmPanel::Confirm() {
    // The listeners run while the panel is still open; it closes after them.
    OnConfirm.Raise();
    Close();
}

void LevelEditorClosePanel::Describe(Names& names) {
    names("SaveAndQuit", &LevelEditorClosePanel::SaveAndQuit)("Quit", [] { The<Device>().Quit(); });
}

// An error is shown on the main screen.
void LevelEditorClosePanel::SaveAndQuit() {
    // Quits only after a successful save. If saving fails, just the panel closes and the editor
    // stays open with its edits.
    if (Editor().Save()) The<Device>().Quit();
    Close();
}

void LevelEditorMapSelectionPopup::Describe(Names& names) {
    using Self = LevelEditorMapSelectionPopup;
    names("HasCategory", HasCategory)("CategoriesGrid", CategoriesGrid)("MapsList", MapsList);
    names("ShowCategories", &Self::ShowCategories)("ChooseCategory", &Self::ChooseCategory);
    names("ChooseMap", &Self::ChooseMap);
}

// Returns to the first step, the choice of a category, and counts the maps anew for each text.
void LevelEditorMapSelectionPopup::ShowCategories() {
    HasCategory = false;
    std::vector<LevelEditorMapSelectionCategoryElement> elements;
    for (const MapSelectionCategory& category : MapSelectionCategories()) {
        const std::string count = std::to_string(category.GetAllMaps().size());
        elements.push_back({category, Localized(category.Info, {{"count", count}})});
    }
    CategoriesGrid.Show(std::move(elements));
}

void LevelEditorMapSelectionPopup::ChooseCategory(const Act& act) {
    std::vector<LevelEditorMapSelectionMapElement> elements;
    for (const MapData* map : CategoriesGrid[act.Row].Category.GetAllMaps()) {
        // A map that borrows its variants from another is shown with the lender's mode, as "id ->
        // mode".
        const MapData* lender = map->LevelVariantsReference.Get();
        // The row is complete before it is added, so elements.back() is still the previous map.
        // The first row has no predecessor and gets no separator.
        elements.push_back(
            {.Map = map,
             .Name = lender ? fmt::format("{} -> {}", map->Id, ModeOf(*lender).Name) : map->Id,
             .Count = TotalItemsCount(*map),
             .IsBorrowed = lender != nullptr,
             .HasSeparator = !elements.empty() && AreOfDifferentFamilies(elements.back().Map->Id, map->Id)});
    }
    MapsList.Show(std::move(elements));
    HasCategory = true;
}

void LevelEditorMapSelectionPopup::ChooseMap(const Act& act) {
    Editor().OpenMap(*MapsList[act.Row].Map);
    Close();
}

LevelEditorCollectableItemUI LevelEditorCollectableItemUI::For(const ItemData& item, int count, bool isSelected) {
    // An entirely white picture is dimmed to grey, while others keep their own colours. Green for
    // the selected entry takes precedence over both.
    const char* tint = item.IsFullWhite ? "#999999" : "#FFFFFF";
    return {&item, item.Id, item.Icon.Key, isSelected ? "#00FF00" : tint, count, isSelected};
}

void LevelEditorExclusiveItemSelectionPanel::Describe(Names& names) {
    names("Container", Container)("Pick", &LevelEditorExclusiveItemSelectionPanel::Pick);
}

void LevelEditorExclusiveItemSelectionPanel::OnCreated() {
    const LevelEditor& editor = Editor();
    std::vector<LevelEditorCollectableItemUI> entries;
    for (const ItemData* item : editor.GetAllItems()) {
        if (item->HideFromExclusiveItemsLevels) continue;
        entries.push_back(LevelEditorCollectableItemUI::For(*item, ExclusiveItemsCount(editor, *item), false));
    }
    // Puts the most frequent items first; the stable sort keeps the editor's order among equal
    // counts. Counts of 3, 7 and 3 become 7, 3, 3, with the two threes in their old order.
    std::ranges::stable_sort(entries, std::greater(), &LevelEditorCollectableItemUI::Count);
    Container.Show(std::move(entries));
}

void LevelEditorExclusiveItemSelectionPanel::Pick(const Act& act) {
    // The entry carries its item, so the row leads to the right one even after sorting.
    Editor().SetCurrentLevelExclusiveItemGroup(*Container[act.Row].Item);
    Close();
}

// Starts at the named widget and follows the first child downwards until an owner is a Dropdown,
// so the name may belong to a frame around it. Siblings further along are not searched.
Dropdown& DropdownIn(const View& view, std::string_view name) {
    const Widget widget = view.Root().Find(name);
    for (Widget at = widget; at; at = at.Child(0)) {
        if (auto* dropdown = dynamic_cast<Dropdown*>(at.Owner())) return *dropdown;
    }
    Fail("'{}' has no dropdown '{}'", view.TemplateName(), name);
}

// The options go in before the value, because chosen is an index into the new list.
void SetOptions(Dropdown& dropdown, const std::vector<std::string>& texts, int chosen) {
    std::vector<DropdownOption> options;
    for (const std::string& text : texts) options.push_back({.Id = text, .Text = text});
    dropdown.SetOptions(std::move(options));
    dropdown.SetValue(chosen);
}
