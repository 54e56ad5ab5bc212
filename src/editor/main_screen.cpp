/*
 * Shows the state of the LevelEditor as bound values and lists, and turns the designer's actions
 * into calls on it. Control runs in a loop: an action changes the editor, the editor raises a
 * signal, and a handler connected in OnCreated reads the new state back. RefreshAll is the centre
 * of that loop, with smaller refreshes for the history and the display switches. The filteredId
 * ties the lists to the map, since it filters the map's items, marks the matching entries and
 * names the group that StepGroup walks through.
 */
#include "editor/main_screen.h"

#include "app/config/config.h"
#include "base/math/random.h"
#include "base/records/fields.h"
#include "editor/counts.h"
#include "editor/level_editor.h"
#include "game/map/map_service.h"
#include "game/model/items/item_data.h"
#include "game/model/levels/area_unlocks.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/worlds/world_data.h"
#include "ui/widgets/dropdown.h"

namespace {

const ItemData& GenericItem() { return *Config<LevelEditorConfig>().GenericItemData; }

bool HasGenericPlaces(GameMode type) {
    using enum GameMode;
    constexpr GameMode Modes[] = {Classic,      EliteHunt,     ClassicBlackAndWhite, EliteHuntBlackAndWhite,
                                  ClassicNight, EliteHuntNight};
    return std::ranges::find(Modes, type) != std::end(Modes);
}

// The index counts from 0, so 0 gives "Zone A" and 2 gives "Zone C".
std::string ZoneName(int index) { return fmt::format("Zone {:c}", 'A' + index); }

}  // namespace

// Binds each key to a value, a list or an action. The keys are plain strings, so the compiler
// cannot notice when one no longer agrees with its user.
void LevelEditorUI::Describe(Names& names) {
    using Self = LevelEditorUI;
    names("MapName", MapName)("Error", Error)("Batch", Batch)("Batches", Batches);
    names("AreaItems", AreaItems)("MapItems", MapItems)("ShuffledItems", ShuffledItems)("HasOneZone", HasOneZone);
    names("ClosedZone", ClosedZone)("FindsNeeded", FindsNeeded)("FindsBefore", FindsBefore);
    names("CanUndo", CanUndo)("CanRedo", CanRedo)("IsUnsaved", IsUnsaved)("IsFiltered", IsFiltered);
    names("HasSpecial", HasSpecial)("HasGeneric", HasGeneric)("HasExclusive", HasExclusive);
    names("IsMenuOpen", IsMenuOpen)("IsInfoOpen", IsInfoOpen)("AreSwitchesOpen", AreSwitchesOpen);
    names("MasksVisible", MasksVisible)("EffectsVisible", EffectsVisible)("AnimationsRun", AnimationsRun);
    names("Items", Items)("SpecialItems", SpecialItems)("GenericItems", GenericItems);

    names("Pick", &Self::Pick)("PrevGroupItem", &Self::PrevGroupItem)("NextGroupItem", &Self::NextGroupItem);
    names("ToggleMenu", &Self::ToggleMenu)("ToggleMapInfo", &Self::ToggleMapInfo);
    names("ToggleSwitches", &Self::ToggleSwitches)("HideError", &Self::HideError);
    names("CopyVariant", &Self::CopyVariant)("AskToClear", &Self::AskToClear)("OpenChecker", &Self::OpenChecker);
    names("AddSpecialItem", &Self::AddSpecialItem);
    names("AddGenericItem", [] { Editor().AddItem(GenericItem()); });
    // Despite its key, this only opens the selection popup; the map is opened once a row is chosen
    // there.
    names("LoadMap", &Self::OpenMapSelection);
    names("ChangeExclusiveItem", [] { The<EditorPopups>().Open("LevelEditorExclusiveItemSelectionPanel"); });
    names("Save", [] { Editor().Save(); });
    names("UndoStep", [] { Editor().History.Undo(); });
    names("RedoStep", [] { Editor().History.Redo(); });
    names("PrevBatch", [] { Editor().SpawnPrevBatch(); });
    names("NextBatch", [] { Editor().SpawnNextBatch(); });
    // The three switches act on Display and leave MasksVisible, EffectsVisible and AnimationsRun
    // alone. Those follow through the signals connected in OnCreated, so they also stay right when
    // something else changes the display.
    names("SwitchMasks", [] { Editor().Display.SetMasksVisible(!Editor().Display.AreMasksVisible()); });
    names("SwitchEffects", [] { Editor().Display.SetEffectsActive(!Editor().Display.AreEffectsActive()); });
    names("SwitchAnimations", [] { Editor().Display.SetStaticLevel(!Editor().Display.AreAnimationsActive()); });
}

void LevelEditorUI::OnCreated() {
    LevelEditor& editor = Editor();
    // The batch is still the same one here, so the filter may stay and the dropdowns need no new
    // options.
    for (Signal<>* changed : {&editor.OnBatchChanged, &editor.History.OnUndoRedo}) {
        changed->Connect(Life, [this] { RefreshAll(); });
    }
    // After these signals the old filter may name an item that the new content lacks, so it is
    // dropped first. RefreshAll comes last because it reads the filter.
    for (Signal<>* loaded : {&editor.OnMapLoaded, &editor.OnBatchSpawned, &editor.OnMapCleared}) {
        loaded->Connect(Life, [this] {
            filteredId.clear();
            SetupAreas();
            SetupVariations();
            RefreshAll();
        });
    }
    // The variants are listed again because a save may have changed how many there are. Only a
    // message about saving is taken back, since a successful save says nothing about other errors.
    editor.OnSaved.Connect(Life, [this] {
        SetupVariations();
        IsUnsaved = false;
        if (Error->starts_with("Save error")) HideError();
    });
    // The new item may differ from the filtered one, so the filter is lifted to show it among the
    // others.
    editor.OnItemAdded.Connect(Life, [this] { FilterBy({}); });
    editor.OnShuffledItemChanged.Connect(Life, [this] { RefreshMapInfo(); });
    editor.Display.OnMasksVisibilityChanged.Connect(Life, [this](bool isOn) { MasksVisible = isOn; });
    editor.Display.OnEffectsVisibilityChanged.Connect(Life, [this](bool isOn) { EffectsVisible = isOn; });
    editor.Display.OnStaticLevelActivityChanged.Connect(Life, [this](bool isOn) { AnimationsRun = isOn; });
    editor.OnError.Connect(Life, [this] { Error = Editor().LastError(); });
    editor.History.OnHistoryChanged.Connect(Life, [this] { RefreshHistory(); });
    // A recorded step is an edit in itself, so the flag is set without asking the editor. After an
    // undo or redo, RefreshAll asks HasUnsavedEdits instead.
    editor.History.OnRecorded.Connect(Life, [this] { IsUnsaved = true; });
    // The signals report only later changes, so the state that already exists is read once here.
    Error = editor.LastError();
    RefreshSwitches();
    RefreshHistory();
}

void LevelEditorUI::OnStart() {
    // Option 0 is "All zones", so the editor's area index is one lower: option 0 selects -1, and
    // "Zone A" at option 1 selects 0.
    DropdownIn(*this, "AreasDropdown").Changed.Connect(Life, [](int index) { Editor().SelectArea(index - 1); });
    DropdownIn(*this, "VariationsDropdown").Changed.Connect(Life, [this](int index) {
        Editor().SelectVariation(index);
        SetupVariations();  // the editor stays on a variant whose edits it cannot save
    });
}

// The order matters: a filter whose last item has gone is cleared first, because both the map
// filter and the list entries read filteredId afterwards. The batch index counts from 0 and is
// shown from 1.
void LevelEditorUI::RefreshAll() {
    if (GetSpawnersCount() == 0) filteredId.clear();
    Editor().FilterCollectables(filteredId);
    RefreshBatchCollectables();
    RefreshMapInfo();
    Batch = Editor().CurrentBatchIndex() + 1;
    Batches = Editor().GetBatchesCount();
    IsUnsaved = Editor().HasUnsavedEdits();
}

void LevelEditorUI::SetupAreas() {
    const LevelEditor& editor = Editor();
    std::vector<std::string> zones{"All zones"};
    // A mode with pair gameplay offers no single zones, which leaves "All zones" as the sole
    // option.
    const int zoneCount = editor.Mode().HasPairGameplay ? 0 : static_cast<int>(editor.GetPlayableAreas().size());
    for (int i = 0; i < zoneCount; ++i) zones.push_back(ZoneName(i));
    SetOptions(DropdownIn(*this, "AreasDropdown"), zones, editor.CurrentAreaIndex() + 1);
}

// Lists the variants by number and then "New". With two variants "New" has index 2, one past the
// last variant, and that index goes to SelectVariation as it is. A map without variants still gets
// "Variant 1", so "New" is never alone.
void LevelEditorUI::SetupVariations() {
    const LevelEditor& editor = Editor();
    std::vector<std::string> variants;
    for (int i = 0; i < std::max(editor.GetVariantsCount(), 1); ++i)
        variants.push_back(fmt::format("Variant {}", i + 1));
    variants.emplace_back("New");
    SetOptions(DropdownIn(*this, "VariationsDropdown"), variants, editor.CurrentVariationIndex());
}

// Builds the three lists anew from the current batch. An entry counts as selected when its item's
// id equals filteredId, so this must run after a change of filter.
void LevelEditorUI::RefreshBatchCollectables() {
    const LevelEditor& editor = Editor();
    const auto entryOf = [this](const ItemData& item, int count) {
        return LevelEditorCollectableItemUI::For(item, count, item.Id == filteredId);
    };
    std::vector<LevelEditorCollectableItemUI> entries, special;
    int placed = 0;
    for (const CollectableGroupInfo& group : GetMapGroups(editor)) {
        const ItemData* item = FindItemDataById(group.CollectableId);
        // A group whose item is unknown has nothing to show, and its count is left out of the
        // total as well.
        if (!item) continue;
        entries.push_back(entryOf(*item, group.CollectableCount));
        placed += group.CollectableCount;
    }
    Items.Show(std::move(entries));

    const GameModeData& mode = editor.Mode();
    HasExclusive = mode.UseExclusiveItemGroupPerLevel;
    HasSpecial = IsSpecial(mode.Type) || mode.UseExclusiveItemGroupPerLevel;
    const std::vector<const ItemData*> offered = HasExclusive ? editor.GetAvailableItems() : editor.GetAllItems();
    // One entry stands for all items on offer: it has the picture of the first, but the count of
    // everything placed. With groups of 3 and 5 it shows 8.
    if (HasSpecial && !offered.empty()) special.push_back(entryOf(*offered.front(), placed));
    SpecialItems.Show(std::move(special));
    HasGeneric = HasGenericPlaces(mode.Type);
    GenericItems.Show({entryOf(GenericItem(), GetGenericItemCount(editor))});
    IsFiltered = !filteredId.empty();
}

void LevelEditorUI::RefreshMapInfo() {
    const LevelEditor& editor = Editor();
    // Without an open map the name is empty.
    MapName = editor.CurrentMap() ? editor.CurrentMap()->Id : "";
    HasOneZone = editor.LoadedAreas().size() == 1;
    // A batch size is given only when exactly one area is loaded; with several areas, or with no
    // batch, AreaItems is 0.
    const BatchContentData* batch = HasOneZone ? editor.LoadedAreas().front()->Batch() : nullptr;
    AreaItems = batch ? static_cast<int>(batch->Collectables.size()) : 0;
    MapItems = GetMapItemsCount(editor);
    ShuffledItems = GetShuffledItemsCount(editor);
    WarnOfClosedZone();
}

// Collects the item count of each playable area and asks AreasOutOfReach which zones stay closed.
// The list stays empty for a mode without unlock requirements.
void LevelEditorUI::WarnOfClosedZone() {
    std::vector<int> itemsInAreas;
    if (Editor().Mode().HasAreaUnlockRequirements) {
        for (const AreaData* area : Editor().GetPlayableAreas()) {
            itemsInAreas.push_back(PlayedItemsCount(Editor().GetAreaContentData(area->Id)));
        }
    }
    const std::vector<AreaOutOfReach> closed = AreasOutOfReach(itemsInAreas);
    // The counts were added in the order in which SetupAreas names the zones, so index 1 is "Zone
    // B" in both places.
    ClosedZone = closed.empty() ? "" : ZoneName(closed.front().Index);
    // The two numbers keep their old values when no zone is closed, so they mean something only
    // while ClosedZone is not empty.
    if (closed.empty()) return;
    FindsNeeded = closed.front().Needed;
    FindsBefore = closed.front().Available;
}

void LevelEditorUI::RefreshHistory() {
    CanUndo = Editor().History.IsUndoAvailable();
    CanRedo = Editor().History.IsRedoAvailable();
}

void LevelEditorUI::RefreshSwitches() {
    MasksVisible = Editor().Display.AreMasksVisible();
    EffectsVisible = Editor().Display.AreEffectsActive();
    AnimationsRun = Editor().Display.AreAnimationsActive();
}

// An entry's text is its item's id, whichever of the three lists it is in.
void LevelEditorUI::Pick(const Act& act) {
    const std::string id = act.Widget.Text();
    // Picking the filtered item a second time lifts the filter.
    FilterBy(id == filteredId ? "" : id);
    // Uses the member and not the local id, because RefreshAll may have cleared the filter if the
    // map has no such item.
    Editor().FocusGroupItem(filteredId, 0);
}

void LevelEditorUI::FilterBy(std::string itemId) {
    filteredId = std::move(itemId);
    RefreshAll();
}

int LevelEditorUI::GetSpawnersCount() const {
    return static_cast<int>(Editor().GetSpawnersByItemId(filteredId).size());
}

// Moves the focus through the markers of the filtered item and wraps at both ends. With three
// markers, a step on from 2 gives 0, and a step back from 0 gives 2. With none, the index becomes
// 0 either way.
void LevelEditorUI::StepGroup(int by) {
    const int count = GetSpawnersCount(), next = focusedGroupItemIndex + by;
    focusedGroupItemIndex = by > 0 && next >= count ? 0 : next < 0 ? std::max(count - 1, 0) : next;
    Editor().FocusGroupItem(filteredId, focusedGroupItemIndex);
}

// Draws at random from the same list whose first item RefreshBatchCollectables shows as the
// special entry. HasExclusive is the value which that method set last.
void LevelEditorUI::AddSpecialItem() {
    const std::vector<const ItemData*> items = HasExclusive ? Editor().GetAvailableItems() : Editor().GetAllItems();
    if (!items.empty()) Editor().AddItem(*The<RandomServices>().Game.Element(items));
}

// A large popup has the colour of the panels, and would be hard to tell from them.
void LevelEditorUI::ClosePanels() {
    IsMenuOpen = false;
    IsInfoOpen = false;
    AreSwitchesOpen = false;
    Editor().UnselectCurrentSelection();
}

void LevelEditorUI::OpenMapSelection() {
    ClosePanels();
    The<EditorPopups>().Open("LevelEditorMapSelectionPopup");
}

void LevelEditorUI::CopyVariant() {
    ClosePanels();
    Editor().CopyVariation();
}

void LevelEditorUI::AskToClear() {
    ClosePanels();
    auto& panel = The<EditorPopups>().Open<LevelEditorConfirmPanel>("LevelEditorConfirmPanel");
    // Nothing is cleared until the panel raises OnConfirm; closing it in another way leaves the
    // map as it is.
    panel.OnConfirm.Connect(Life, [] { Editor().ClearMapContent(); });
}

// Returns true if the editor can close at once. Otherwise it opens a panel and returns false; that
// panel then quits by itself, so the caller has nothing to wait for.
bool LevelEditorUI::MayClose() {
    if (!Editor().HasUnsavedEdits()) return true;
    ClosePanels();
    The<EditorPopups>().Open("LevelEditorClosePanel");
    return false;
}

void LevelEditorUI::OpenChecker() {
    ClosePanels();
    The<EditorPopups>().Open("UIVisibilitySanityChecker");
}
