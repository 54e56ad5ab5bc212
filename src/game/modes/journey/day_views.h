// What the player sees during a day: the curtains, the customers behind their counter and the goal's counter.
#pragma once

#include "ui/views/ui_view.h"

class Registry;

// The curtains cover the whole screen until the day begins.
class JourneyModeMapBoundsDoor : public UiView {
public:
    void Describe(Names& names) override { names("LeftDoor", LeftDoor)("RightDoor", RightDoor); }

    double Initialize();  // opens them, and returns the seconds that this takes

private:
    Widget LeftDoor, RightDoor;
};

void RegisterJourneyDayViews(Registry& registry);
