// For tests: the services that things in the world need, without a window.
#pragma once

#include "base/core/the.h"
#include "engine/draw/pages.h"
#include "engine/draw/picture.h"
#include "engine/scene/lifecycle.h"
#include "engine/scene/objects.h"
#include "engine/scene/stage.h"

struct TestWorld {
    ~TestWorld() { TheObjects.Clear(); }

    Provided<Lifecycle> TheLifecycle;
    Pages ThePages;
    Provided<Pictures> ThePictures{ThePages, "/nowhere"};
    Provided<Stage> TheStage;
    Provided<Objects> TheObjects;
};
