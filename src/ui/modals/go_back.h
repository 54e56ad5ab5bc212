// The stack of back-key handlers. The key runs the newest one without removing it. A visible screen or popup holds one.
#pragma once

#include <functional>
#include <vector>

#include "ecs/contexts.h"

class GoBackEntry;
class Input;

struct GoBackActions {
    static constexpr ecs::Row Row{.Context = In::App, .Name = "GoBackActions", .Unique = true};
    std::vector<const GoBackEntry*> Value;  // the most recent one last
};

class GoBackEntry {
public:
    explicit GoBackEntry(std::function<void()> run);  // with an empty function the key does nothing
    ~GoBackEntry();
    GoBackEntry(const GoBackEntry&) = delete;
    GoBackEntry& operator=(const GoBackEntry&) = delete;

    void Run() const {
        if (run) run();
    }

private:
    const std::function<void()> run;
};

struct GoBackSystem {
    void Initialise(AppContext& app);
    void Execute(AppContext& app, Input& input);
};
