/*
 * Keeps scenery in gentle motion and varies how authored animations begin and run.
 * AmbientMotion::OnFrame decides whether an object still needs to move and then calls Step, where
 * each kind of motion eases towards a wanted place or angle and picks the next one. Settings are
 * read from records; for drifting and swaying, EffectiveValues merges a shared asset with the
 * decoration's own values once, at construction. SetMoving switches a whole tree of objects on or
 * off, which toy maps use to stand still.
 */
#include "game/map/areas/ambient_motion.h"

#include "app/assets/assets.h"
#include "app/config/config.h"
#include "app/startup/registry.h"
#include "base/core/clock.h"
#include "base/core/log.h"
#include "base/math/random.h"
#include "base/math/smooth.h"
#include "base/records/fields.h"
#include "engine/scene/animator.h"
#include "engine/scene/living_thing.h"
#include "engine/scene/sprite_view.h"
#include "engine/scene/stage.h"
#include "game/map/areas/areas_config.h"

static const Logger logger{"AmbientMotion"};

namespace {

// How long a motion goes on after its sprite was last visible.
constexpr float SecondsUnseen = 3;

RandomService& Chance() { return The<RandomServices>().Looks; }

// On things of toy maps, which stand still where the configuration wants it.
struct ToyMapMovingObjectDisabler : Component {
    void OnStart() override {
        if (Config<AreasConfig>().AreAnimatedObjectDisabledOnToyMap) SetMoving(Owner(), false);
    }
};

// The values of the shared asset, or `otherwise` if the decoration names none, with those that it overrides.
template <class Values>
Values WithOverrides(const auto& own, const Values& otherwise) {
    // A key that matches no asset is logged and treated like no key: the fallback values apply,
    // still with the decoration's overrides.
    const Values* shared = own.Config ? Assets<Values>().Find(own.Config.Key) : nullptr;
    if (own.Config && !shared) logger.Error("there is no motion config '{}'", own.Config.Key);
    Values values = shared ? *shared : otherwise;
    // Only the four fields that both kinds of config share are merged here; the callers add
    // Distance or MaxAngleDelta. With a shared Speed of 2, an override of 3 gives 3 and a missing
    // one leaves 2.
    values.Speed = own.Speed.value_or(values.Speed);
    values.MaxSpeed = own.MaxSpeed.value_or(values.MaxSpeed);
    values.MinChangeDelay = own.MinChangeDelay.value_or(values.MinChangeDelay);
    values.MaxChangeDelay = own.MaxChangeDelay.value_or(values.MaxChangeDelay);
    return values;
}

}  // namespace

RandomMovementConfig EffectiveValues(const RandomMovementOverrides& own) {
    RandomMovementConfig values = WithOverrides(own, RandomMovementConfig{});
    values.Distance = own.Distance.value_or(values.Distance);
    return values;
}

RandomRotationConfig EffectiveValues(const RandomRotationOverrides& own) {
    // A decoration that names no asset sways by up to 25 degrees at speed 4, not by the defaults
    // of the struct, which are 1 and 2.
    RandomRotationConfig values = WithOverrides(own, RandomRotationConfig{.MaxAngleDelta = 25, .Speed = 4});
    values.MaxAngleDelta = own.MaxAngleDelta.value_or(values.MaxAngleDelta);
    return values;
}

template <class F>
void Fields(F& f, RandomMovementOverrides& s) {
    f("Config", s.Config);
    f("Distance", s.Distance);
    f("Speed", s.Speed);
    f("MaxSpeed", s.MaxSpeed);
    f("MinChangeDelay", s.MinChangeDelay);
    f("MaxChangeDelay", s.MaxChangeDelay);
}
template <class F>
void Fields(F& f, RandomRotationOverrides& s) {
    f("Config", s.Config);
    f("MaxAngleDelta", s.MaxAngleDelta);
    f("Speed", s.Speed);
    f("MaxSpeed", s.MaxSpeed);
    f("MinChangeDelay", s.MinChangeDelay);
    f("MaxChangeDelay", s.MaxChangeDelay);
}
template <class F>
void Fields(F& f, RandomRotationConfig& s) {
    f("MaxAngleDelta", s.MaxAngleDelta);
    f("Speed", s.Speed);
    f("MaxSpeed", s.MaxSpeed);
    f("MinChangeDelay", s.MinChangeDelay);
    f("MaxChangeDelay", s.MaxChangeDelay);
}
template <class F>
void Fields(F& f, PingPongMovementSettings& s) {
    f("TargetPosition", s.TargetPosition);
    f("MoveDuration", s.MoveDuration);
    f("MaxSpeed", s.MaxSpeed);
    f("StopDistance", s.StopDistance);
}

template <class F>
void Fields(F& f, RandomAnimOffsetSettings& s) {
    f("MinOffset", s.MinOffset);
    f("MaxOffset", s.MaxOffset);
}
template <class F>
void Fields(F& f, RandomAnimSpeedSettings& s) {
    f("MinSpeed", s.MinSpeed);
    f("MaxSpeed", s.MaxSpeed);
}

void AddAmbientMotions(Registry& registry) {
    // WithOverrides finds shared configs among these assets, so both types must be registered for
    // a Config key to resolve.
    registry.AddAsset<RandomMovementConfig>("random-movements");
    registry.AddAsset<RandomRotationConfig>("random-rotations");
    registry.AddThing<RandomMovement, RandomMovementOverrides>("RandomMovement");
    registry.AddThing<RandomRotation, RandomRotationOverrides>("RandomRotation");
    registry.AddThing<PingPongMovement, PingPongMovementSettings>("PingPongMovement");
    registry.AddThing<RandomAnimOffset, RandomAnimOffsetSettings>("RandomAnimOffset");
    registry.AddThing<RandomAnimSpeed, RandomAnimSpeedSettings>("RandomAnimSpeed");
    registry.AddThing<ToyMapMovingObjectDisabler>("ToyMapMovingObjectDisabler");
}

void RandomAnimOffset::OnStart() {
    Animator* animator = Owner().Get<Animator>();
    // Plays the current state again from a random fraction of its length, so copies of a
    // decoration don't move in step.
    if (animator) animator->Play(animator->State(), Chance().Float(settings.MinOffset, settings.MaxOffset));
}

void RandomAnimSpeed::OnStart() {
    Animator* animator = Owner().Get<Animator>();
    if (animator) animator->SetSpeed(Chance().Float(settings.MinSpeed, settings.MaxSpeed));
}

void SetMoving(const Object& top, bool moves) {
    // The pointer argument is always null and never read; it just tells the lambda which component
    // type to look for.
    const auto set = [&]<class Life>(Life*) {
        for (Life* life : top.AllDown<Life>(Inactive::Include)) life->SetEnabled(moves);
    };
    set(static_cast<LivingThing*>(nullptr));
    set(static_cast<Animator*>(nullptr));
    set(static_cast<AmbientMotion*>(nullptr));
}

void AmbientMotion::OnEnabled() {
    Wake();
    // A sleeping object gets no frames in which to notice that it is visible again, so this signal
    // has to wake it. The sprite is null until the first frame has looked for it.
    The<Stage>().ViewsChanged.Connect(WhileOn, [this] {
        if (sprite && sprite->IsVisible()) Wake();
    });
}

// With frames of 0.5 seconds, an object that leaves the screen has seen fall from 3 to 0 in six
// frames and to -0.5 in the seventh, and it sleeps in the eighth. An object that starts off screen
// has seen at 0, so it takes one step before it sleeps.
void AmbientMotion::OnFrame() {
    if (!sprite) sprite = Owner().Down<SpriteView>();
    const float seconds = The<Clock>().Delta();
    if (!sprite || sprite->IsVisible()) {
        seen = SecondsUnseen;
    } else if (seen < 0) {
        return Sleep();
    } else {
        seen -= seconds;
    }
    Step(seconds);
}

// New targets are picked around this place and not around the current one, so the object doesn't
// wander off over time.
void RandomMovement::OnStart() { home = Owner().LocalPosition(); }

void RandomMovement::Step(float seconds) {
    // Starts at 0, so the first step picks a target at once.
    if (untilChange <= 0) {
        wanted = home + Vec3(Chance().PointInCircle() * settings.Distance);
        untilChange = Chance().Float(settings.MinChangeDelay, settings.MaxChangeDelay);
    }
    // Speed is turned into a smoothing time: 2 gives 0.5 seconds. It must not be 0. Smooth keeps
    // its state between frames in velocity.
    Owner().SetLocalPosition(
        Smooth(Owner().LocalPosition(), wanted, velocity, 1 / settings.Speed, seconds, settings.MaxSpeed));
    untilChange -= seconds;
}

void RandomRotation::Step(float seconds) {
    if (untilChange <= 0) {
        const float change = Chance().Float(0, settings.MaxAngleDelta);
        wanted = wanted >= 0 ? home - change : home + change;  // to the other side each time
        untilChange = Chance().Float(settings.MinChangeDelay, settings.MaxChangeDelay);
    }
    // MaxSpeed is in turns a second and the angle in degrees, so 2 becomes 720 degrees a second.
    Owner().SetLocalAngle(
        SmoothAngle(Owner().LocalAngle(), wanted, velocity, 1 / settings.Speed, seconds, settings.MaxSpeed * 360));
    untilChange -= seconds;
}

void PingPongMovement::OnStart() {
    // Measured in world space, unlike the drifting of RandomMovement, so TargetPosition is not
    // turned or scaled with a parent.
    start = Owner().WorldPosition();
    wanted = start + settings.TargetPosition;
}

void PingPongMovement::Step(float seconds) {
    const Vec3 at =
        Smooth(Owner().WorldPosition(), wanted, velocity, settings.MoveDuration, seconds, settings.MaxSpeed);
    Owner().SetWorldPosition(at);
    // Turning before the end avoids the slow last part of the smoothing. TargetPosition should be
    // longer than StopDistance, or the object turns at every step; the defaults give a length of
    // about 2.24 against 1.
    if (Distance(at, wanted) >= settings.StopDistance) return;
    // The way back aims at the start itself; the way out aims TargetPosition away from the point
    // where the object turned.
    wanted = wanted == start ? at + settings.TargetPosition : start;
}
