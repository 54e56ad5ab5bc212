// Ends the active game and starts another, or restarts it. Ending a game destroys its entities and removes its systems.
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
    // Starts the game named `first`. Without a name, a game starts by itself only if it is the only one.
    explicit GameSwitcherService(std::vector<std::unique_ptr<IGame>> games, std::string first = {});

    // The switch happens after the next frame's systems. An empty name only ends the active game. The parameters are
    // available until the switch is complete.
    void SwitchGame(std::string name, std::vector<std::any> parameters = {});
    Signal<std::string_view> GameSwitched;  // raised when the switch is requested

    // Returns null if no parameter of this type was passed.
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

// Makes the game start directly in this level, counted from 1.
struct GameSwitcherStartLevelParameter {
    int Level = 1;
};

// The last of the app's systems. It runs the whole list once more, so that all listeners see the old game end.
class SwitchGameSystem : public Reactive {
public:
    SwitchGameSystem();
};
