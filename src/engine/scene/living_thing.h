// Takes the sprite beside it through a motion: a tree leans in the wind, a wheel turns.
#pragma once

#include "engine/scene/motion.h"
#include "engine/scene/object.h"

class SpriteView;

class LivingThing : public Component {
public:
    explicit LivingThing(Motion motion) : motion(std::move(motion)) {}

    void OnFrame() override;

private:
    Motion motion;
    SpriteView* sprite = nullptr;
};
