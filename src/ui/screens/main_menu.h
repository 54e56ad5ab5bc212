// A main menu, and the base class of those that offer more or less. Register it as "<game> MainMenu" for a game with a
// PauseButton. The first one shown marks the game as ready, which removes the splash screen.
#pragma once

#include "ui/modals/modal_stage_view.h"

class MainMenuView : public ModalStageView {
public:
    void Describe(Names& names) override;
    void Show(std::function<void()> done = {}) override;

protected:
    void OpenSettings();
    void Play();                             // resumes a paused round, or starts a new one
    virtual void RoundBegins() { Close(); }  // called whenever a round starts or resumes

private:
    void OnLinked() override;

    Value<bool> HasStorePage, HasInstagram;
};
