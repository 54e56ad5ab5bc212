// Nested in a button, it makes the button jump and shine when nothing has been found for a while:
//
//   booster magnifier -> Use
//     HighlightWhenUncollectedItems
#pragma once

#include "ui/views/ui_view.h"

class HighlightWhenUncollectedItems : public UiView {
public:
    float Seconds = 30;  // of play without a find

private:
    void OnLinked() override;
    void Highlight();

    float lastTime = 0;
};
