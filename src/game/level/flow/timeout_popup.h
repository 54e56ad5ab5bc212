// Shown when time runs out. The player continues with an hourglass or restarts the map.
#pragma once

#include "game/level/flow/map_popup.h"

class TimeModeTimeoutPopupView : public MapPopup {
public:
    void Describe(Names& names) override;

private:
    void OnLinked() override;
    void OnShown() override;
    void MissOut();

    Value<bool> CanMissOut;
    Widget missOut;
};
