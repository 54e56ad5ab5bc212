// The bar at the bottom of a map: the map's name, the progress to the next area and the items list. A mode may have its
// own bar, built from the same parts.
#pragma once

#include "ui/views/ui_view.h"

struct MapData;

class BottomBarView : public UiView {
public:
    void Describe(Names& names) override;
    void OnFrame() override;

protected:
    void OnLinked() override;
    virtual void SetupMap();

private:
    void Show() { Open(true); }
    void Hide() { Open(false); }
    void Open(bool isOpen);
    void SwitchButtons();
    void SetupMapName();

    Value<std::string> MapName;
    Value<bool> CanShow, CanHide, HasItems{true}, HasTimer, HasBigTimer;
    Widget tray;
    float height = 0;  // of the part that covers the map
};

// Shows the progress towards the next area, or towards the end of the map.
class NextAreaProgressPanel : public UiView {
public:
    void Describe(Names& names) override;
    void OnFrame() override;

private:
    void OnLinked() override;
    void Refresh();

    Value<int> Found, Needed;
    Value<std::string> Goal;
    Value<float> Share;
    Value<bool> HasNextArea, HasPairs, HasObjective;
    bool isStale = false;
};
