// The editor's two bars: above the map the toolbar, below it the items of the batch. They keep no copy of the design.
#pragma once

#include <string>

#include "editor/popups.h"

class LevelEditorUI : public View {
public:
    void Describe(Names& names) override;
    void OnCreated() override;
    void OnStart() override;

    bool MayClose();  // asks the designer if there are unsaved edits

private:
    void RefreshAll();
    void SetupAreas();
    void SetupVariations();
    void RefreshBatchCollectables();
    void RefreshMapInfo();
    void WarnOfClosedZone();
    void RefreshHistory();
    void RefreshSwitches();

    void Pick(const Act& act);
    void FilterBy(std::string itemId);
    int GetSpawnersCount() const;  // of the filtered item
    void StepGroup(int by);
    void PrevGroupItem() { StepGroup(-1); }
    void NextGroupItem() { StepGroup(1); }
    void AddSpecialItem();

    void ToggleMenu() { IsMenuOpen = !IsMenuOpen; }
    void ToggleMapInfo() { IsInfoOpen = !IsInfoOpen; }
    void ToggleSwitches() { AreSwitchesOpen = !AreSwitchesOpen; }
    void ClosePanels();
    void OpenMapSelection();
    void CopyVariant();
    void AskToClear();
    void OpenChecker();
    void HideError() { Error = ""; }

    Value<std::string> MapName, Error;
    Value<int> Batch, Batches, AreaItems, MapItems, ShuffledItems;
    Value<std::string> ClosedZone;  // the first that no player can open; empty if all open
    Value<int> FindsNeeded, FindsBefore;
    Value<bool> HasOneZone, CanUndo, CanRedo, IsUnsaved, IsFiltered, HasSpecial, HasGeneric, HasExclusive;
    Value<bool> IsMenuOpen{false}, IsInfoOpen{false}, AreSwitchesOpen{false};
    Value<bool> MasksVisible, EffectsVisible, AnimationsRun;
    List<LevelEditorCollectableItemUI> Items, SpecialItems, GenericItems;
    std::string filteredId;
    int focusedGroupItemIndex = 0;
};
