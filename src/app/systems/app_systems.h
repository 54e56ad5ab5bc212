// All that runs each frame: one list in its final order, written out beside main (src/program/systems.cpp). Execute
// runs every system, then Cleanup ends what lives one frame.
#pragma once

#include "base/core/the.h"
#include "ecs/feature.h"

class AppSystems : public Feature {
public:
    AppSystems() : Feature("AppSystems") {}
};

// The places of the list where the systems of the active game run: the usual one, before listeners hear what changed...
class ViewBarrier : public Feature {
public:
    ViewBarrier() : Feature("ViewBarrier") {}

private:
    Provide<ViewBarrier> here{*this};
};

// ...and one behind it: what changes here is heard in the next frame.
class AfterEventsBarrier : public Feature {
public:
    AfterEventsBarrier() : Feature("AfterEventsBarrier") {}

private:
    Provide<AfterEventsBarrier> here{*this};
};
