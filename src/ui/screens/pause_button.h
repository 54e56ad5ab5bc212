// Pauses play and opens the main menu, whose play button resumes it.
#pragma once

#include "ui/views/ui_view.h"

class PauseButton : public UiView {
public:
    void Describe(Names& names) override { names("Pause", &PauseButton::Pause); }

private:
    void Pause();
};
