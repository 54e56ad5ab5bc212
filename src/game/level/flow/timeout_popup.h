// Time has run out. An hourglass lets the player go on, else the map begins again.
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
