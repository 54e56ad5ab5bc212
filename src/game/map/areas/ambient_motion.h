// The base of small random motions of scenery: drifting, swaying, or moving back and forth. Randomness keeps copies out
// of step; motion that depends only on time is a LivingThing. An object that has been off screen for a while pauses
// until it is visible again. RandomAnimOffset and RandomAnimSpeed vary authored animations.
#pragma once

#include <optional>

#include "base/records/asset_ref.h"
#include "engine/scene/object.h"

class SpriteView;
class Registry;

class AmbientMotion : public Component {
public:
    void OnEnabled() override;
    void OnFrame() override;

private:
    virtual void Step(float seconds) = 0;

    SpriteView* sprite = nullptr;  // the first sprite; without one the object always moves
    float seen = 0;                // seconds until it pauses off screen
};

// An asset that many decorations share.
struct RandomMovementConfig {
    float Distance = 1, Speed = 2, MaxSpeed = 2;
    float MinChangeDelay = 0.5f, MaxChangeDelay = 1;  // seconds until it picks a new target
};
// On a decoration. A value that is written here wins over that of the Config.
struct RandomMovementOverrides {
    AssetRef<RandomMovementConfig> Config;
    std::optional<float> Distance, Speed, MaxSpeed, MinChangeDelay, MaxChangeDelay;
};
RandomMovementConfig EffectiveValues(const RandomMovementOverrides& own);

class RandomMovement final : public AmbientMotion {
public:
    explicit RandomMovement(const RandomMovementConfig& settings) : settings(settings) {}
    explicit RandomMovement(const RandomMovementOverrides& own) : RandomMovement(EffectiveValues(own)) {}
    void OnStart() override;

private:
    void Step(float seconds) override;

    RandomMovementConfig settings;
    Vec3 home, wanted, velocity;
    float untilChange = 0;
};

struct RandomRotationConfig {
    float MaxAngleDelta = 1, Speed = 2, MaxSpeed = 2;  // degrees; turns a second
    float MinChangeDelay = 0.5f, MaxChangeDelay = 1;
};
struct RandomRotationOverrides {
    AssetRef<RandomRotationConfig> Config;
    std::optional<float> MaxAngleDelta, Speed, MaxSpeed, MinChangeDelay, MaxChangeDelay;
};
RandomRotationConfig EffectiveValues(const RandomRotationOverrides& own);

class RandomRotation final : public AmbientMotion {
public:
    explicit RandomRotation(const RandomRotationOverrides& own) : settings(EffectiveValues(own)) {}
    void OnStart() override { home = Owner().LocalAngle(); }

private:
    void Step(float seconds) override;

    RandomRotationConfig settings;
    float home = 0, wanted = 0, velocity = 0, untilChange = 0;
};

struct PingPongMovementSettings {
    Vec3 TargetPosition{1, 0, 2};  // relative to its start
    float MoveDuration = 0.5f, MaxSpeed = 4;
    float StopDistance = 1;  // it turns at this distance from an end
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
    float MinOffset = 0, MaxOffset = 1;  // fractions of the animation's length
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

// Starts or stops all ambient motion of the object and its descendants, including inactive ones.
void SetMoving(const Object& top, bool moves);

template <class F>
void Fields(F& f, RandomMovementConfig& s) {
    f("Distance", s.Distance);
    f("Speed", s.Speed);
    f("MaxSpeed", s.MaxSpeed);
    f("MinChangeDelay", s.MinChangeDelay);
    f("MaxChangeDelay", s.MaxChangeDelay);
}

void AddAmbientMotions(Registry& registry);
