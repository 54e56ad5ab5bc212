// The ordered list of all systems that run each frame; src/program/systems.cpp fills it. Execute runs every system,
// then Cleanup removes what lasts only one frame.
#pragma once

#include "base/core/the.h"
#include "ecs/feature.h"

class AppSystems : public Feature {
public:
    AppSystems() : Feature("AppSystems") {}
};

// The slot in the list for the active game's systems. It runs before change events are delivered to listeners.
class ViewBarrier : public Feature {
public:
    ViewBarrier() : Feature("ViewBarrier") {}

private:
    Provide<ViewBarrier> here{*this};
};

// The slot for game systems that run after the events. Listeners see its changes in the next frame.
class AfterEventsBarrier : public Feature {
public:
    AfterEventsBarrier() : Feature("AfterEventsBarrier") {}

private:
    Provide<AfterEventsBarrier> here{*this};
};
