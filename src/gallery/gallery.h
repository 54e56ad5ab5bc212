// What the game draws, moves and plays, to be looked at: City Park, and pages of letters, widgets, eases, particles
// and sounds.
#pragma once

#include <memory>
#include <string>

class Engine;

class Gallery {
public:
    explicit Gallery(Engine& engine);
    ~Gallery();

    std::string Print() const;  // what was found last, and what the camera sees, as JSON

private:
    struct State;
    std::unique_ptr<State> state;
};
