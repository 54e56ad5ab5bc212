// Takes the sprite beside it through a motion: a tree leans in the wind, a wheel turns. Where no camera looks, nothing
// moves.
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
