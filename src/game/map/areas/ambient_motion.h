// Small life that artists give to a thing: it drifts about its place, sways about its angle or goes to and fro. By
// chance, so that copies do not move in step; what follows from the time alone is a LivingThing. What nobody has seen
// for a while stands still until it is seen again. Animations drawn by hand begin anywhere and play a little faster or
// slower.
#pragma once

#include "engine/scene/object.h"

class SpriteView;
class Registry;

class AmbientMotion : public Component {
public:
    void OnFrame() override;

private:
    virtual void Step(float seconds) = 0;

    SpriteView* sprite = nullptr;  // the first one; things without one always move
    float seen = 0;                // seconds for which it still moves
};

struct RandomMovementSettings {
    float Distance = 1, Speed = 2, MaxSpeed = 2;
    float MinChangeDelay = 0.5f, MaxChangeDelay = 1;  // seconds until it wants to go elsewhere
};
class RandomMovement final : public AmbientMotion {
public:
    explicit RandomMovement(const RandomMovementSettings& settings) : settings(settings) {}
    void OnStart() override;

private:
    void Step(float seconds) override;

    RandomMovementSettings settings;
    Vec3 home, wanted, velocity;
    float untilChange = 0;
};

struct RandomRotationSettings {
    float MaxAngleDelta = 25, Speed = 4, MaxSpeed = 2;  // degrees; turns a second
    float MinChangeDelay = 0.5f, MaxChangeDelay = 1;
};
class RandomRotation final : public AmbientMotion {
public:
    explicit RandomRotation(const RandomRotationSettings& settings) : settings(settings) {}
    void OnStart() override { home = Owner().LocalAngle(); }

private:
    void Step(float seconds) override;

    RandomRotationSettings settings;
    float home = 0, wanted = 0, velocity = 0, untilChange = 0;
};

struct PingPongMovementSettings {
    Vec3 TargetPosition{1, 0, 2};  // from where it stands
    float MoveDuration = 0.5f, MaxSpeed = 4;
    float StopDistance = 1;  // so near an end it turns round
};
class PingPongMovement final : public AmbientMotion {
public:
    explicit PingPongMovement(const PingPongMovementSettings& settings) : settings(settings) {}
    void OnStart() override;

private:
    void Step(float seconds) override;

    PingPongMovementSettings settings;
    Vec3 start, wanted, velocity;
};

struct RandomAnimOffsetSettings {
    float MinOffset = 0, MaxOffset = 1;  // parts of the animation's length
};
class RandomAnimOffset final : public Component {
public:
    explicit RandomAnimOffset(const RandomAnimOffsetSettings& settings) : settings(settings) {}
    void OnStart() override;

private:
    RandomAnimOffsetSettings settings;
};

struct RandomAnimSpeedSettings {
    float MinSpeed = 1, MaxSpeed = 1;
};
class RandomAnimSpeed final : public Component {
public:
    explicit RandomAnimSpeed(const RandomAnimSpeedSettings& settings) : settings(settings) {}
    void OnStart() override;

private:
    RandomAnimSpeedSettings settings;
};

// All that moves by itself, from the object on down, also what is switched off.
void SetMoving(const Object& top, bool moves);

template <class F>
void Fields(F& f, RandomMovementSettings& s) {
    f("Distance", s.Distance), f("Speed", s.Speed), f("MaxSpeed", s.MaxSpeed);
    f("MinChangeDelay", s.MinChangeDelay), f("MaxChangeDelay", s.MaxChangeDelay);
}

void AddAmbientMotions(Registry& registry);
