// The base class of main menus. The first one shown marks the game as ready, which removes the splash screen.
#pragma once

#include "ui/modals/modal_stage_view.h"

class MainMenuView : public ModalStageView {
public:
    void Show(std::function<void()> done = {}) override;

protected:
    void OpenSettings();
    void Play();                             // resumes a paused round, or starts a new one
    virtual void RoundBegins() { Close(); }  // called whenever a round starts or resumes
};
