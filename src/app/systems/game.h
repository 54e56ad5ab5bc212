// What the app can host. There is one, Trovara; it is made beside main.
#pragma once

#include <string_view>

class AfterEventsBarrier;
class ViewBarrier;

class IGame {
public:
    virtual ~IGame() = default;
    virtual std::string_view Name() const = 0;

    // Fills the game's places in the app's list, anew each time it is activated. They are empty again when it ends.
    virtual void AddSystems(ViewBarrier& systems, AfterEventsBarrier& afterEvents) = 0;
};
