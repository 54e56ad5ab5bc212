// Shown when time runs out. The player continues with an hourglass or restarts the map.
#pragma once

#include "base/tasks/task.h"
#include "game/level/flow/map_popup.h"

class TimeModeTimeoutPopupView : public MapPopup {
public:
    void Describe(Names& names) override;

private:
    void OnLinked() override;
    void OnShown() override;
    void AddTime(const Act& act);
    Task<> WatchForHourglass(Scope& scope, Widget button);
    void MissOut();

    Value<bool> HasHourglass, CanMissOut;
    Value<int> SecondsToAdd;
    Widget missOut;
};
