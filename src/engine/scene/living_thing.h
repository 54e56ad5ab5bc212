// Animates its object's sprite with a Motion, such as a swaying tree or a turning wheel. It is skipped while off
// screen.
#pragma once

#include "engine/scene/motion.h"
#include "engine/scene/object.h"

class SpriteView;

class LivingThing : public Component {
public:
    explicit LivingThing(Motion motion) : motion(std::move(motion)) {}

    void OnStart() override;
    void OnFrame() override;
    void OnMoved() override { isReachStale = true; }

private:
    bool IsSeen();

    Motion motion;
    SpriteView* sprite = nullptr;
    Rect reach, reachInWorld;
    bool isReachStale = true;
};
