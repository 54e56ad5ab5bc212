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

    // The motion moves only the sprite. Children of this object move along with it, also off screen.
    Object& Carrier();

private:
    bool IsSeen();
    void MoveCarrier();

    Motion motion;
    SpriteView* sprite = nullptr;
    ObjectRef carrier;  // made on first use
    Affine moved;       // the sprite's last pose
    Rect reach, reachInWorld;
    bool isReachStale = true;
};
