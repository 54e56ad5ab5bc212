// The bar at the bottom of a map: the map's name, the progress to the next area and the items list. A mode may have its
// own bar, built from the same parts.
#pragma once

#include "ui/views/ui_view.h"

class BoosterButton;
struct MapData;

// What every bar has: the map's name, the buttons that show and hide it, and the height that the camera keeps clear.
// That is the height of its widget "Tray", or of the whole bar if it has none. On a landscape screen the tray stands
// beside the map and has its width kept clear. The HUD calls the virtual functions.
class BaseBottomBarView : public UiView {
public:
    void Describe(Names& names) override;
    void OnFrame() override;

    virtual void SetupMap(const MapData& map);
    virtual void SetupItemsList() {}  // the map is populated, and no menu covers it
    virtual void Refresh() {}
    virtual void UpdateProgress() {}

    std::vector<BoosterButton*> BoosterButtons() const;
    Widget Tray();

protected:
    void OnLinked() override;                               // overrides must call it
    virtual std::string TitleOf(const MapData& map) const;  // asked for again when the language changes

    Value<std::string> MapName;

private:
    void Show() { Open(true); }
    void Hide() { Open(false); }
    void Open(bool isOpen);
    void SwitchButtons();

    Value<bool> CanShow, CanHide;
    Widget tray;
    Vec2 size;  // of the part that covers the map: its height at the bottom, or its width at the side
    bool wasLandscape = false;
};

// The default bar. Its parts follow the progress by themselves.
class BottomBarView : public BaseBottomBarView {
public:
    void Describe(Names& names) override;
    void SetupMap(const MapData& map) override;
    void SetupItemsList() override;
    void Refresh() override;

protected:
    void OnLinked() override;
    std::string TitleOf(const MapData& map) const override;

private:
    void SetupRoad();

    Value<bool> HasItems{true}, HasTimer, HasBigTimer, HasRoad;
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
    Value<std::string> Goal, Look{"plain"}, Paint{"white"};
    Value<float> Share;
    Value<bool> HasNextArea, HasPairs, HasObjective;
};
