// The panels beside the map that edit the selected item or mask, and their tabs.
#pragma once

#include <optional>
#include <string_view>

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

// Where a slider of a visual tab stands for this value, from 0 to 1. None if the widget is no such slider.
std::optional<float> SliderFillFor(Widget slider, float value);
// The order slider can span more values than a pointer's position tells apart. This sets the exact value if the slider
// already stands at it within that precision.
void RefineSlider(Widget slider, float value);

void AddSettingsPanels(Registry& registry);
