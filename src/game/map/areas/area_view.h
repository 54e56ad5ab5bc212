// An area as the player sees it. The loader builds what stands there below these two before it is linked.
#pragma once

#include "ui/views/world_view.h"

class MapAreaView : public WorldView {
public:
    Object* Background = nullptr;  // covers the area
    Object* Props = nullptr;

    Rect Bounds() const;  // in the world
};
