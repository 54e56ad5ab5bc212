// An animation state machine for an object. One named state plays at a time, chosen by Play or by rules.
//
//     "Animator": {
//       "States": [{"Name": "Idle"},
//                  {"Name": "Pulse", "End": "PingPong", "Tracks": [
//                    {"Part": "Needle", "Shows": "Scale", "From": [1, 1], "To": [1.2, 1.2], "Duration": 0.4}]}],
//       "Rules": [{"When": "pulsing", "Plays": "Pulse"}, {"When": "pulsing", "Is": false, "Plays": "Idle"}]
//     }
//
// It starts in its first state, and pauses while it is switched off.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/object.h"
#include "engine/tween/animation.h"

// The properties that a track can animate on a part's transform, sprite or camera.
enum class ThingProperty {
    Place,
    X,
    Y,
    WorldPlace,
    Angle,
    WorldAngle,
    UprightAngle,  // about its upright axis, as a coin spins: at 90 degrees it is seen from the side
    Scale,
    Alpha,
    Tint,
    White,
    Grey,
    Outline,  // its width
    OutlineTint,
    HalfHeight,
    Background,  // of a camera
    Event,       // animates nothing; the track raises Happened with its Event or BackwardEvent
    State,       // plays the state that its Event names, which must stand before this one
};

using AnimatorState = AnimationRecord<ThingProperty>;

struct AnimatorRule {
    std::string Fact;  // the name of a fact (see Set) or a trigger
    bool Value = true;
    std::string State;
};
template <class F>
void Fields(F& f, AnimatorRule& r) {
    f("When", r.Fact);
    f("Is", r.Value);
    f("Plays", r.State);
}

struct AnimatorSettings {
    std::vector<AnimatorState> States;
    std::vector<AnimatorRule> Rules;
    float Speed = 1;
};
template <class F>
void Fields(F& f, AnimatorSettings& s) {
    f("States", s.States);
    f("Rules", s.Rules);
    f("Speed", s.Speed);
}

class Animator : public Component {
public:
    explicit Animator(AnimatorSettings settings);

    // Plays a state, starting at `phase`, a fraction of its duration.
    void Play(std::string_view state, float phase = 0);
    std::string_view State() const;

    // Sets a boolean parameter. If its value changes, a matching rule chooses the state.
    void Set(std::string_view fact, bool value);
    void Trigger(std::string_view moment);

    void SetSpeed(float speed);
    void ShowStart();  // shows the first frame of the current state and pauses

    Signal<std::string_view> Ended;     // raised with the state's name at the end of each pass
    Signal<std::string_view> Happened;  // raised with the name of a track's event

    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;

private:
    void Prepare();
    void AddTrack(TweenAnimation& motion, const AnimationTrack<ThingProperty>& track);
    void Follow(std::string_view fact, bool value);
    TweenAnimation* Motion() const { return current < 0 ? nullptr : motions[current].get(); }

    AnimatorSettings settings;
    std::vector<std::unique_ptr<TweenAnimation>> motions;  // by state, made on first use
    std::vector<std::string> facts;                        // the facts that are true
    int current = -1;
    bool isHeld = false;  // paused until it is switched on again
};
