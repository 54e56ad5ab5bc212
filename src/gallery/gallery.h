// What the engine draws, moves and plays, to be looked at: City Park, and pages of letters, widgets, eases, particles
// and sounds.
#pragma once

#include <memory>

class Engine;

class Gallery {
public:
    explicit Gallery(Engine& engine);
    ~Gallery();

private:
    struct State;
    std::unique_ptr<State> state;
};
