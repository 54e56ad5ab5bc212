// Ends one game and begins another, or the same anew. All entities that a game makes belong to it and end with it; so
// do its systems, whose places in the app's list are emptied.
#pragma once

#include <any>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "app/systems/game.h"
#include "base/tasks/signal.h"
#include "ecs/reactive.h"

class GameSwitcherService {
public:
    explicit GameSwitcherService(std::vector<std::unique_ptr<IGame>> games);

    // At the end of the next frame's systems. A name that no game has ends the active one and begins none. The
    // parameters are there until the switch is done.
    void SwitchGame(std::string name, std::vector<std::any> parameters = {});
    Signal<std::string_view> GameSwitched;  // when it is asked for

    // Null where none of this type was passed.
    template <class T>
    const T* Parameter() const {
        for (const std::any& parameter : parameters) {
            if (const T* found = std::any_cast<T>(&parameter)) return found;
        }
        return nullptr;
    }
    void ClearParameters() { parameters.clear(); }

private:
    const std::vector<std::unique_ptr<IGame>> games;
    std::vector<std::any> parameters;
};

// For the game whose level begins at once, counted from 1.
struct GameSwitcherStartLevelParameter {
    int Level = 1;
};

// The last of the app's systems: it runs the whole list once more inside itself, so that everybody hears of the end.
class SwitchGameSystem : public Reactive {
public:
    SwitchGameSystem();
};
