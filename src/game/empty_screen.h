// Stands where the home screen will: it reports that the game is ready.
#pragma once

#include <optional>

#include "engine/canvas/canvas.h"

class EmptyScreenSystem {
public:
    void Initialise();
    void TearDown() { canvas.reset(); }

private:
    std::optional<Canvas> canvas;
};
