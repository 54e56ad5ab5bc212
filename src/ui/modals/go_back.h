// What the back key does. A view that reacts to the key holds an entry. The key runs the newest entry of the view in
// front, whichever view was opened last.
#pragma once

#include <functional>
#include <vector>

#include "ecs/contexts.h"

class GoBackEntry;
class Input;
class View;

struct GoBackActions {
    static constexpr ecs::Row Row{.Context = In::App, .Name = "GoBackActions", .Unique = true};
    std::vector<const GoBackEntry*> Value;  // the most recent one last
};

class GoBackEntry {
public:
    // The owner lies directly on a canvas. While it is hidden, covered or closing, the key does not reach it. `run` is
    // never empty: [] {} keeps the key from what lies below.
    GoBackEntry(const View& owner, std::function<void()> run);
    ~GoBackEntry();
    GoBackEntry(const GoBackEntry&) = delete;
    GoBackEntry& operator=(const GoBackEntry&) = delete;

    const View* const Owner;
    const std::function<void()> Run;
};

struct GoBackSystem {
    void Initialise(AppContext& app);
    void Execute(AppContext& app, Input& input);
};
