// A showcase of the engine: the City Park map, and pages of text, widgets, eases, particles and sounds.
#pragma once

#include <memory>
#include <string>

class Engine;

class Gallery {
public:
    explicit Gallery(Engine& engine);
    ~Gallery();

    std::string Print() const;  // the last item found and the camera's view, as JSON

private:
    struct State;
    std::unique_ptr<State> state;
};
