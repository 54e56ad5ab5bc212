// What all main menus share. The first one that is shown says that the game is ready, and the splash screen goes.
#pragma once

#include "ui/modals/modal_view.h"

class MainMenuView : public ModalView {
public:
    void Show(std::function<void()> done = {}) override;

protected:
    void Play();                             // goes on with what stands still, else begins a round
    virtual void RoundBegins() { Close(); }  // whoever began it, or let it go on
};
