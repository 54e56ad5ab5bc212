// Shows the level number, counted from 1.
#pragma once

#include "ui/views/ui_view.h"

class CurrentLevelView : public UiView {
public:
    void Describe(Names& names) override { names("Level", Level); }

private:
    void OnLinked() override;

    Value<int> Level;
};
