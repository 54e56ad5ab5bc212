// A hidden item as the player sees it.
#pragma once

#include "ui/views/world_view.h"

class CollectableView : public WorldView {
public:
    void OnLinked() override;
};
