// Animates its object's sprite with a Motion, such as a swaying tree or a turning wheel. It is skipped while off
// screen.
#pragma once

#include "engine/scene/motion.h"
#include "engine/scene/object.h"

class SpriteView;

class LivingThing : public Component {
public:
    explicit LivingThing(Motion motion) : motion(std::move(motion)) {}

    void OnEnabled() override;
    void OnDisabled() override;
    void OnMoved() override;

    // The motion moves only the sprite. Children of this object move along with it, also off screen.
    Object& Carrier();

private:
    friend class LivingThings;
    void FindReach();
    void Move();
    void MoveCarrier();

    Motion motion;
    SpriteView* sprite = nullptr;
    ObjectRef carrier;      // made on first use
    Posture now;            // the sprite's last pose
    Rect reach;             // relative to the object
    std::size_t index = 0;  // in the list of LivingThings, while it is on
};

// Moves the living things that a camera sees, once per frame. While a camera moves, some beyond the edges of its view
// move too, so that they are not looked for in each frame.
class LivingThings {
public:
    void Step(double seconds);

private:
    friend class LivingThing;
    void FindReaches();
    void FindSeen(const Rect& newArea);

    // Parallel arrays, so that finding what is seen reads only the reaches.
    std::vector<LivingThing*> all;
    std::vector<Rect> reaches;  // in the world
    std::vector<char> isStale;  // whether the thing has moved since its reach was found

    std::vector<LivingThing*> seen;
    Rect area;  // in which they lie
    Rect view;  // what the cameras saw in the last frame
    bool hasStale = false;
};
