// An invisible mask. Items can be set to show only inside or only outside it.
#pragma once

#include "ui/views/world_view.h"

class MaskView : public WorldView {
public:
    void OnLinked() override;

private:
    void Place();
};
