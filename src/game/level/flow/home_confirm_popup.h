// Asks before a map is left, where its mode wants that.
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
