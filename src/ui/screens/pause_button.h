// Stops play and opens the game's main menu, whose play button lets it go on.
#pragma once

#include "ui/views/ui_view.h"

class PauseButton : public UiView {
public:
    void Describe(Names& names) override { names("Pause", &PauseButton::Pause); }

private:
    void Pause();
};
