// A game that the app can host. src/program creates the games.
#pragma once

#include <string_view>

class AfterEventsBarrier;
class ViewBarrier;

class IGame {
public:
    virtual ~IGame() = default;
    virtual std::string_view Name() const = 0;

    // Adds the game's systems to its two slots. It is called on every activation; the slots are emptied when the game
    // ends.
    virtual void AddSystems(ViewBarrier& systems, AfterEventsBarrier& afterEvents) = 0;
};
