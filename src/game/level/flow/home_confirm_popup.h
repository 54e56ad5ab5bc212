// Asks for confirmation before leaving a map whose mode has ConfirmQuit.
#pragma once

#include "game/level/flow/map_popup.h"

class HomeConfirmPopupView : public MapPopup {
public:
    void Describe(Names& names) override { names("Question", Question)("GoHome", &HomeConfirmPopupView::GoHome); }

private:
    void OnLinked() override;
    void GoHome();

    Widget Question;
};
