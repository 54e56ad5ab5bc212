// What the back key does: the newest entry, which stays where it is. Whoever is on the screen has one as long as it is
// there.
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
    explicit GoBackEntry(std::function<void()> run);  // none: the key does nothing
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
