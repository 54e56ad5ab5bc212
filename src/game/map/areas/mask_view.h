// A shape in which, or outside which, items can be seen. It is not seen itself.
#pragma once

#include "ui/views/world_view.h"

class MaskView : public WorldView {
public:
    void OnLinked() override;

private:
    void Place();
};
