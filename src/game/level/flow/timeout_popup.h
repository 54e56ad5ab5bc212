// Shown when time runs out. The player continues with an hourglass or restarts the map. Modes that end otherwise derive
// from it and override OnMissOutButtonClicked or Close.
#pragma once

#include "game/level/flow/map_popup.h"

class TimeModeTimeoutPopupView : public MapPopup {
public:
    void Describe(Names& names) override;
    void Show(std::function<void()> done = {}) override;
    // A key that was meant for a popup in front must not restart the map.
    bool CanGoBack() const override { return CanMissOut && TakesInput(); }
    void GoBack() override { OnMissOutButtonClicked(); }

protected:
    void OnOpened() override;
    virtual void OnMissOutButtonClicked();

private:
    void OfferMissOut();

    Value<bool> CanAddTime, CanMissOut;
    Widget missOut;
};

// Says how far the player came.
class TimeoutScoreView : public View {
public:
    void Describe(Names& names) override { names("IsClose", IsClose)("Found", Found)("Total", Total); }
    void OnEnabled() override;

private:
    Value<bool> IsClose;
    Value<int> Found, Total;
};
