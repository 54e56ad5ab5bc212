// Lies in a button and makes it jump and shine when nothing has been found for a while:
//
//     booster magnifier -> Use
//       HighlightWhenUncollectedItems
#pragma once

#include "ui/views/ui_view.h"

class HighlightWhenUncollectedItems : public UiView {
public:
    void OnFrame() override;

    float Seconds = 30;  // of play

private:
    void OnLinked() override;
    void Highlight();

    float lastTime = 0;
};
