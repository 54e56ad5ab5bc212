// The target circle on an item, and the dart that flies into it before the item is found.
#pragma once

#include "engine/scene/object.h"

double SecondsUntilDartCollects();  // from the circle's appearance

class DartsTargetCircleView : public Component {
public:
    void OnStart() override;
};
