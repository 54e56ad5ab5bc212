/*
 * Turns the states in the settings into one tween motion each and plays one of them at a time. A
 * table pairs each property with a function that binds it to a part, or to the sprite or camera on
 * that part. Prepare builds the motions once, and from then on motions and settings.States share
 * their indices. Facts and triggers go through the rules and end in Play, which pauses the old
 * motion and starts the new. isHeld marks a motion that must go on when the component is switched
 * on.
 */
#include "engine/scene/animator.h"

#include <algorithm>

#include "base/core/enums.h"
#include "base/core/log.h"
#include "engine/scene/camera.h"
#include "engine/scene/sprite_view.h"

static Logger logger{"Animator"};

namespace {

// One axis alone: the other stays where it is.
template <float Vec3::* Axis>
struct ObjectAxis {
    using Value = float;
    static float Get(const Object& object) { return object.LocalPosition().*Axis; }
    // The place is read afresh at each write, so tracks on X and Y can run together, each keeping
    // what the other wrote last.
    static void Set(Object& object, float value) {
        Vec3 place = object.LocalPosition();
        place.*Axis = value;
        object.SetLocalPosition(place);
    }
};
struct ObjectWorldAngle {
    using Value = float;
    static float Get(const Object& object) { return object.WorldAngle(); }
    static void Set(Object& object, float value) { object.SetWorldAngle(value); }
};
struct ObjectUprightAngle {
    using Value = float;
    static float Get(const Object& object) { return object.Local().Angles.Y; }
    static void Set(Object& object, float value) {
        Placement place = object.Local();
        place.Angles.Y = value;
        object.SetLocal(place);
    }
};
struct ObjectFlatScale {
    using Value = Vec2;
    static Vec2 Get(const Object& object) { return object.LocalScale().XY(); }
    static void Set(Object& object, Vec2 value) { object.SetLocalScale(Vec3(value, object.LocalScale().Z)); }
};
struct SpriteGrey {
    using Value = float;
    static float Get(const SpriteView& view) { return view.Shown().Grey; }
    static void Set(SpriteView& view, float value) { view.Change().Grey = value; }
};
struct SpriteOutline {
    using Value = float;
    static float Get(const SpriteView& view) { return view.Shown().Outline; }
    static void Set(SpriteView& view, float value) { view.Change().Outline = value; }
};
struct SpriteOutlineTint {
    using Value = Color;
    static Color Get(const SpriteView& view) { return view.Shown().OutlineTint; }
    static void Set(SpriteView& view, Color value) { view.Change().OutlineTint = value; }
};
struct CameraBackground {
    using Value = Color;
    static Color Get(const Camera& camera) { return camera.Background; }
    static void Set(Camera& camera, Color value) { camera.Background = value; }
};

// The target on the part or on one of its components. It is empty if the part lacks that component.
template <class P>
tween::Target TargetOn(Object& part) {
    using Moved = std::remove_reference_t<tween::ObjectOf<P>>;
    if constexpr (std::is_same_v<Moved, Object>) {
        return tween::PropertyTarget<P>(part);
    } else {
        Moved* const found = part.Get<Moved>();
        return found ? tween::Target(tween::PropertyTarget<P>(*found)) : tween::Target();
    }
}

// Needs a row for each property but Event and State: AddTrack deals with those two first and uses
// the row it finds without a check.
constexpr struct {
    ThingProperty Property;
    tween::Target (*TargetOn)(Object& part);
} Rows[] = {
    {ThingProperty::Place, TargetOn<ObjectLocalPlace>},
    {ThingProperty::X, TargetOn<ObjectAxis<&Vec3::X>>},
    {ThingProperty::Y, TargetOn<ObjectAxis<&Vec3::Y>>},
    {ThingProperty::WorldPlace, TargetOn<ObjectPlace>},
    {ThingProperty::Angle, TargetOn<ObjectAngle>},
    {ThingProperty::WorldAngle, TargetOn<ObjectWorldAngle>},
    {ThingProperty::UprightAngle, TargetOn<ObjectUprightAngle>},
    {ThingProperty::Scale, TargetOn<ObjectFlatScale>},
    {ThingProperty::Alpha, TargetOn<SpriteAlpha>},
    {ThingProperty::Tint, TargetOn<SpriteTint>},
    {ThingProperty::White, TargetOn<SpriteWhite>},
    {ThingProperty::Grey, TargetOn<SpriteGrey>},
    {ThingProperty::Outline, TargetOn<SpriteOutline>},
    {ThingProperty::OutlineTint, TargetOn<SpriteOutlineTint>},
    {ThingProperty::HalfHeight, TargetOn<CameraHalfHeight>},
    {ThingProperty::Background, TargetOn<CameraBackground>},
};

}  // namespace

Animator::Animator(AnimatorSettings settings) : settings(std::move(settings)) {}

// Built lazily, because Play may be called before the component is first switched on.
void Animator::Prepare() {
    // Also ends the nested calls: SetSpeed and Play below call Prepare again and find motions
    // filled.
    if (!motions.empty() || settings.States.empty()) return;
    for (const AnimatorState& state : settings.States) {
        TweenAnimation& motion = *motions.emplace_back(std::make_unique<TweenAnimation>(state));
        for (const AnimationTrack<ThingProperty>& track : state.Tracks) AddTrack(motion, track);
        // Keeps a reference into settings.States, so that vector must not change once the motions
        // exist. Both directions report, so a PingPong state raises Ended after its way out and
        // again after its way back.
        const auto tell = [this, &state] { Ended.Raise(state.Name); };
        motion.PlayedForward.Connect(Life, tell);
        motion.PlayedBackward.Connect(Life, tell);
    }
    SetSpeed(settings.Speed);
    Play(settings.States.front().Name);
}

void Animator::AddTrack(TweenAnimation& motion, const AnimationTrack<ThingProperty>& track) {
    if (track.Property == ThingProperty::Event) {
        const auto tell = [this](const std::string& event) {
            return [this, &event] {
                if (!event.empty()) Happened.Raise(event);
            };
        };
        motion.AddCall(track, tell(track.Event), tell(track.BackwardEvent));
        return;
    }
    if (track.Property == ThingProperty::State) {
        // The states before this one have their motions already.
        const auto nested = std::ranges::find(settings.States, track.Event, &AnimatorState::Name);
        const auto place = static_cast<std::size_t>(nested - settings.States.begin());
        // The last motion is the one being built, so only places before it pass. For the fourth
        // state there are four motions: place 2 gives 3 < 4 and passes, its own place 3 gives 4 <
        // 4 and fails. An unknown name gets the number of states as its place and fails too.
        if (place + 1 < motions.size()) return motion.AddChild(track, *motions[place]);
        return logger.Error("{}: there is no state '{}' before the one that plays it", Path(), track.Event);
    }
    Object* const part = Owner().Find(track.Part);
    if (!part) return logger.Error("{}: there is nothing at '{}'", Path(), track.Part);
    const auto row = std::ranges::find(Rows, track.Property, [](const auto& known) { return known.Property; });
    const tween::Target target = row->TargetOn(*part);
    if (!target.Property) return logger.Error("{}: '{}' shows no {}", Path(), track.Part, NameOf(track.Property));
    motion.Add(track, target, tween::Listed(track.From, target.Property->Count),
               tween::Listed(track.To, target.Property->Count));
}

void Animator::Play(std::string_view state, float phase) {
    Prepare();
    const auto found = std::ranges::find(settings.States, state, &AnimatorState::Name);
    if (found == settings.States.end()) return logger.Error("{}: there is no state '{}'", Path(), state);

    if (TweenAnimation* before = Motion()) before->Pause();
    current = static_cast<int>(found - settings.States.begin());
    Motion()->Play();
    if (phase > 0) Motion()->GoTo(phase * Motion()->Duration());
    // While switched off, the state is chosen but its motion waits, and OnEnabled resumes it.
    isHeld = !IsOn();
    if (isHeld) Motion()->Pause();
}

std::string_view Animator::State() const { return current < 0 ? std::string_view() : settings.States[current].Name; }

void Animator::Set(std::string_view fact, bool value) {
    const auto found = std::ranges::find(facts, fact);
    // A fact that was never set counts as false, so clearing it chooses nothing.
    if ((found != facts.end()) == value) return;
    if (value) {
        facts.emplace_back(fact);
    } else {
        facts.erase(found);
    }
    Follow(fact, value);
}

// Stores nothing, so the same moment can choose its rule again and again, and only rules with a
// true Value answer it.
void Animator::Trigger(std::string_view moment) { Follow(moment, true); }

// The first matching rule wins, so their order in the settings matters; without a match the
// current state plays on.
void Animator::Follow(std::string_view fact, bool value) {
    for (const AnimatorRule& rule : settings.Rules) {
        if (rule.Fact == fact && rule.Value == value) return Play(rule.State);
    }
}

// Replaces the speed set before and scales each state's own: at a state speed of 1.5, SetSpeed(2)
// gives 3 and a later SetSpeed(1) gives 1.5 again.
void Animator::SetSpeed(float speed) {
    Prepare();
    for (std::size_t i = 0; i < motions.size(); ++i) motions[i]->Settings.Speed = settings.States[i].Speed * speed;
}

void Animator::ShowStart() {
    Prepare();
    if (Motion()) Motion()->ShowStart();
    // Otherwise the next OnEnabled could resume the motion that is meant to stand at its start.
    isHeld = false;
}

void Animator::OnCreated() { Prepare(); }

void Animator::OnEnabled() {
    // isHeld is true only once a state has been chosen, so Motion() is not null here.
    if (isHeld) Motion()->Resume();
    isHeld = false;
}

void Animator::OnDisabled() {
    // A motion that had stopped already is not held, so switching on again does not resume it.
    isHeld = Motion() && Motion()->IsPlaying();
    if (isHeld) Motion()->Pause();
}
