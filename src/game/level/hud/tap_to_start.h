// Where the clock of a mode waits for the player: a tap anywhere starts it.
#pragma once

#include "ui/views/ui_view.h"

class TapToStartPanel : public UiView {
public:
    void Describe(Names& names) override { names("IsWaiting", IsWaiting)("Start", &TapToStartPanel::Start); }

private:
    void OnLinked() override;
    void Start();

    Value<bool> IsWaiting;
};
