// Stands where the home screen will: it reports that the game is ready.
#pragma once

struct EmptyScreenSystem {
    void Initialise();
};
