// Shown in modes whose timer waits for the player. A tap anywhere starts the timer, and so does a booster.
#pragma once

#include "ui/views/ui_view.h"

class TapToStarTimerPanelView : public UiView {
public:
    void Describe(Names& names) override {
        names("IsWaiting", IsWaiting)("Call", call)("Start", &TapToStarTimerPanelView::Start);
    }

private:
    void OnLinked() override;
    void Start();

    Value<bool> IsWaiting;
    Widget call;
};
