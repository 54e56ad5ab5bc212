// Plays what was drawn by hand for a thing: named states, one at a time, chosen by name or by what happens in the game.
//
//     "Animator": {
//       "States": [{"Name": "Idle"},
//                  {"Name": "Pulse", "End": "Turn", "Tracks": [
//                    {"Part": "Needle", "Shows": "Scale", "From": [1, 1], "To": [1.2, 1.2], "Duration": 0.4}]}],
//       "Rules": [{"When": "pulsing", "Plays": "Pulse"}, {"When": "pulsing", "Is": false, "Plays": "Idle"}]
//     }
//
// It starts with its first state. Switched off, it stands still where it is.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/object.h"
#include "engine/tween/animation.h"

// What a track can move on a part: its place, its sprite, its camera.
enum class ThingProperty {
    Place,
    X,
    Y,
    WorldPlace,
    Angle,
    WorldAngle,
    Scale,  // x and y, degrees
    Alpha,
    Tint,
    White,
    Grey,
    HalfHeight,
    Background,  // of a camera
    Event,       // nothing: something happens
};

using AnimatorState = AnimationRecord<ThingProperty>;

struct AnimatorRule {
    std::string When;  // a fact, or a moment that is triggered
    bool Is = true;
    std::string Plays;
};
template <class F>
void Fields(F& f, AnimatorRule& r) {
    f("When", r.When), f("Is", r.Is), f("Plays", r.Plays);
}

struct AnimatorSettings {
    std::vector<AnimatorState> States;
    std::vector<AnimatorRule> Rules;
    float Speed = 1;
};
template <class F>
void Fields(F& f, AnimatorSettings& s) {
    f("States", s.States), f("Rules", s.Rules), f("Speed", s.Speed);
}

class Animator : public Component {
public:
    explicit Animator(AnimatorSettings settings);

    // From a part of its length on, 0 to 1.
    void Play(std::string_view state, float phase = 0);
    std::string_view State() const;

    // A rule for it chooses the state. Setting a fact to what it is does nothing.
    void Set(std::string_view fact, bool value);
    void Trigger(std::string_view moment);

    void SetSpeed(float speed);
    void ShowStart();  // of its state, and stands there

    Signal<std::string_view> Ended;     // a state, at the end of each pass
    Signal<std::string_view> Happened;  // an event of a track

    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;

private:
    void Prepare();
    void AddTrack(TweenAnimation& motion, const AnimationTrack<ThingProperty>& track);
    void Follow(std::string_view when, bool is);
    TweenAnimation* Motion() const { return current < 0 ? nullptr : motions[current].get(); }

    AnimatorSettings settings;
    std::vector<std::unique_ptr<TweenAnimation>> motions;  // by state, made on first use
    std::vector<std::string> facts;                        // those that hold
    int current = -1;
    bool isHeld = false;  // plays on when it is switched on
};
