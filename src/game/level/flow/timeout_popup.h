// Shown when time runs out. The player continues with an hourglass or restarts the map. Modes that end otherwise derive
// from it and override OnMissOutButtonClicked or Close.
#pragma once

#include <optional>

#include "game/level/flow/map_popup.h"

class TimeModeTimeoutPopupView : public MapPopup {
public:
    void Describe(Names& names) override;
    void Show(std::function<void()> done = {}) override;

protected:
    void OnOpened() override;
    void OnShown() override;
    void OnLeaving() override;
    virtual void OnMissOutButtonClicked();  // also by the back key, once the button shows

private:
    void OfferMissOut();

    Value<bool> CanAddTime, CanMissOut;
    Widget missOut;
    std::optional<GoBackEntry> backKey;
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
