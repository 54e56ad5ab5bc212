/*
 * Fills the tabs that edit the selected marker: its item, its parent prop and the share of it that
 * is seen. SettingsPanel hands the marker to its tabs through Setup and then turns one of them on.
 * The tabs keep the bare pointer between calls, so their handlers test it before they use it.
 * Edits go through the editor or the marker, and the visibility tab waits for OnLate to measure.
 */
#include "editor/settings_panels.h"

#include "app/startup/registry.h"
#include "base/containers/lists.h"
#include "editor/element_grid.h"
#include "editor/level_editor.h"
#include "editor/popups.h"
#include "editor/props.h"
#include "editor/visibility.h"
#include "editor/visual_tabs.h"
#include "engine/input/input.h"
#include "engine/scene/sprite_view.h"
#include "game/model/items/item_data.h"
#include "game/model/items/items.h"
#include "game/model/modes/game_mode_data.h"
#include "ui/texts/localization.h"
#include "ui/widgets/dropdown.h"

namespace {

// Offers the items that may replace the marker's own. The grid shows ids only, and Pick finds the
// item behind a row again in candidates.
class PopupItemSettingsTabItem : public LevelEditorTab {
public:
    void Describe(Names& names) override {
        names("ItemName", ItemName)("HasFilter", HasFilter)("Grid", Grid);
        names("Pick", &PopupItemSettingsTabItem::Pick)("CanCopy", CanCopy);
        names("Copy", &PopupItemSettingsTabItem::Copy)("Remove", &PopupItemSettingsTabItem::Remove);
    }

    void Setup(BaseLevelEditorLDElement* element) override {
        // The cast is unchecked, so this tab may be given only item markers; null passes through
        // it as null.
        marker = static_cast<LevelEditorItemSpawner*>(element);
        if (!marker) return;
        CanCopy = Editor().CanDuplicate(*marker);
        HasFilter = Editor().Mode().HasLevelEditorItemsFilter;
        // The filter starts from the marker's own item, not from the editor's CurrentItemsFilter.
        const std::string_view filter = HasFilter ? FilterOf(*Editor().ItemList(), marker->Item()) : "";
        if (HasFilter) SetupFilter(filter);
        SetupItemsGrid(filter);
    }

private:
    void SetupFilter(std::string_view chosen) {
        std::vector<std::string> names;
        for (const AssetRef<ItemListData>& list : Editor().ItemList()->ItemLists) names.push_back(list.Key);
        Dropdown& dropdown = DropdownIn(*this, "ItemsFilterDropdown");
        SetOptions(dropdown, names, static_cast<int>(std::ranges::find(names, chosen) - names.begin()));
        // The handler outlives this call, so it holds its own copy of the names. The choice is
        // stored in the editor even with no marker left; only the grid needs one.
        filterChanged = dropdown.Changed.Connect([this, names](int index) {
            Editor().CurrentItemsFilter = names[index];
            if (marker) SetupItemsGrid(names[index]);
        });
    }

    // A generic spawner gets no list, so its own item ends up as the sole candidate. A special
    // item is offered all items whatever the filter says, and other items those of the filter.
    void SetupItemsGrid(std::string_view filter) {
        candidates.clear();
        if (!marker->IsGenericSpawner()) {
            candidates = marker->Item().IsSpecialItem ? Editor().GetAllItems() : Editor().GetOfferedItems(filter);
        }
        // A filter may leave out the marker's item; adding it gives the current choice a place in
        // the grid.
        if (std::ranges::find(candidates, &marker->Item()) == candidates.end()) candidates.push_back(&marker->Item());
        // Stays the same while items are picked, and changes only when the candidates are
        // collected anew.
        firstId = marker->PlacementId();
        ShowItems();
    }

    void ShowItems() {
        std::vector<GridElement> elements;
        for (const ItemData* item : candidates) {
            elements.push_back(
                {item->Id, item->Icon.Key, item->IsFullWhite ? "#999999" : "#FFFFFF", item->IsSpecialItem});
        }
        ShowGrid(Grid, std::move(elements), firstId, marker->PlacementId());
        ItemName = Localized(marker->IsGenericSpawner() ? "Editor.GenericItem" : TextKey(marker->Item()));
    }

    void Pick(const Act& act) {
        if (!marker) return;
        // The search result is used untested, which holds as long as Grid is filled from
        // candidates. The reference is to the item data and not to an entry of the list, so
        // refilling the list during the replacement does not harm it.
        const ItemData& item = **std::ranges::find(candidates, Grid[act.Row].Id, &ItemData::Id);
        if (&item != &marker->Item()) Editor().ReplaceItem(*marker, item);
        if (marker) ShowItems();  // under a group filter the replaced item is hidden, and no longer selected
    }

    void Copy() {
        if (marker) marker->Duplicate();
    }

    void Remove() {
        if (marker) Editor().RemoveItem(*marker);
    }

    Value<std::string> ItemName;
    Value<bool> HasFilter, CanCopy;
    List<GridElement> Grid;
    LevelEditorItemSpawner* marker = nullptr;
    std::vector<const ItemData*> candidates;
    std::string firstId;
    Connection filterChanged;
};

// Attaches an item or a mask to a prop under it.
class BasePopupSettingsParentTab : public LevelEditorTab {
public:
    void Describe(Names& names) override {
        names("ParentName", ParentName)("AttachInfo", AttachInfo)("HasParent", HasParent);
        names("Attach", &BasePopupSettingsParentTab::Attach)("Unattach", &BasePopupSettingsParentTab::Unattach);
    }

    void Setup(BaseLevelEditorLDElement* element) override {
        marker = element;
        // With no marker, an empty connection takes the place of the one to the former marker.
        moved = marker ? marker->OnMoved.Connect([this] { Refresh(); }) : Connection();
        AttachInfo = "";
        Refresh();
    }

    // Refresh does nothing while the tab is off, so moves made in the meantime are caught up with
    // here.
    void OnEnabled() override { Refresh(); }

private:
    void Refresh() {
        if (!marker || !IsOn()) return;
        availableParents.clear();
        std::vector<std::string> names;
        // The size given is empty, so props are looked for at the marker's position itself, not
        // over the extent of its picture.
        for (const SpriteView* prop : PropsTouching(Editor(), Rect::Around(marker->WorldPosition(), {}))) {
            // Both lists grow in step, so that the index chosen in the dropdown also finds the
            // prop.
            availableParents.push_back(prop->Owner().Ref());
            names.push_back(prop->Owner().Name());
        }
        Dropdown& dropdown = DropdownIn(*this, "ParentDropdown");
        SetOptions(dropdown, names, dropdown.ChosenIndex());
        // A parent that cannot be found is shown by its path, so that it can be dropped.
        HasParent = !marker->ParentPath().empty();
        ParentName = marker->Parent() ? marker->Parent()->Name() : HasParent ? marker->ParentPath() : "None";
    }

    void Attach() {
        const ObjectRef* prop = At(availableParents, DropdownIn(*this, "ParentDropdown").ChosenIndex());
        // With no prop to attach to, the message is all that changes: the parent stays and no undo
        // step is added.
        AttachInfo = prop ? "" : "No parent nearby";
        if (prop) SetParent(prop->Get());
    }

    void Unattach() { SetParent(nullptr); }

    // Null detaches the marker. The undo step takes the placement as it is at that moment, so it
    // has to be recorded before the parent changes.
    void SetParent(Object* prop) {
        if (!marker) return;
        marker->RecordUndo();
        marker->SetParent(prop);
        Refresh();
    }

    Value<std::string> ParentName, AttachInfo;
    Value<bool> HasParent;
    BaseLevelEditorLDElement* marker = nullptr;
    std::vector<ObjectRef> availableParents;
    Connection moved;
};

class PopupItemSettingsTabVisibility : public LevelEditorTab {
public:
    void Describe(Names& names) override { names("Share", Share)("ShareText", ShareText); }

    void Setup(BaseLevelEditorLDElement* element) override {
        marker = static_cast<LevelEditorItemSpawner*>(element);
        measured.reset();
    }

    // An empty value equals no placement, so the next OnLate measures again. Other things on the
    // map may have changed while the tab was off, which comparing placements would not show.
    void OnEnabled() override { measured.reset(); }

    void OnLate() override {
        // One measurement can draw the scene three times, so it waits until the placement differs
        // and the pointer is up: a drag is measured once, at its end.
        if (!marker || measured == marker->Placement() || The<Input>().PointerIsDown()) return;
        // Set even if there turns out to be no result, so that a "?" is not tried again in each
        // frame.
        measured = marker->Placement();
        const std::optional<float> share = MeasureVisibleShare(*marker);
        Share = share.value_or(0);
        ShareText = share ? fmt::format("{:.0f}%", 100 * *share) : "?";
    }

private:
    Value<float> Share;
    Value<std::string> ShareText;
    LevelEditorItemSpawner* marker = nullptr;
    std::optional<CollectableItemInfo> measured;
};

}  // namespace

std::vector<LevelEditorTab*> SettingsPanel::Tabs() const {
    std::vector<LevelEditorTab*> tabs;
    // Parts that are not tabs take no number: of a tab, a label and a tab, the last has index 1.
    for (View* part : Parts()) {
        if (auto* tab = dynamic_cast<LevelEditorTab*>(part)) tabs.push_back(tab);
    }
    return tabs;
}

void SettingsPanel::Setup(BaseLevelEditorLDElement* marker) {
    // The tabs get the marker before one is shown, so a Refresh caused by showing it already works
    // on the new marker.
    for (LevelEditorTab* tab : Tabs()) tab->Setup(marker);
    // Takes the same way as a click on the button, which reopens the tab that was shown last.
    ShowTab({.Widget = (*this)["TabButtons"].Child(shownTab)});
    SetShown(marker != nullptr);
}

void SettingsPanel::ShowTab(const Act& act) {
    shownTab = act.Widget.Index();
    const std::vector<LevelEditorTab*> tabs = Tabs();
    for (int i = 0; i < std::ssize(tabs); ++i) {
        tabs[i]->SetShown(i == shownTab);
        (*this)["TabButtons"].Child(i).SetLook(i == shownTab ? "second" : "quiet");
    }
}

void AddSettingsPanels(Registry& registry) {
    registry.AddView<SettingsPanel>("ItemSettingsPanel");
    registry.AddView<SettingsPanel>("MaskSettingsPanel");
    registry.AddView<PopupItemSettingsTabItem>("PopupItemSettingsTabItem");
    registry.AddView<PopupItemSettingsTabVisibility>("PopupItemSettingsTabVisibility");
    registry.AddView<BasePopupSettingsParentTab>("BasePopupSettingsParentTab");
    AddVisualTabs(registry);
}
