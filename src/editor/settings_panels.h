// The panels beside the map that edit the selected item or mask, and their tabs.
#pragma once

#include "engine/canvas/view.h"

class BaseLevelEditorLDElement;
class Registry;

class LevelEditorTab : public View {
public:
    // Called with null when the panel closes, and again with the same marker after an undo or redo. A button that
    // is held while the panel closes still runs its operation, which then finds no marker.
    virtual void Setup(BaseLevelEditorLDElement* marker) = 0;
};

// The class of ItemSettingsPanel and MaskSettingsPanel. The n-th button of its row TabButtons shows its n-th tab.
class SettingsPanel : public View {
public:
    void Describe(Names& names) override { names("ShowTab", &SettingsPanel::ShowTab); }
    void Setup(BaseLevelEditorLDElement* marker);  // null closes it

private:
    std::vector<LevelEditorTab*> Tabs() const;
    void ShowTab(const Act& act);

    int shownTab = 0;
};

void AddSettingsPanels(Registry& registry);
