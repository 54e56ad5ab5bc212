// The canvas's built-in animations: button presses, popup transitions, filling bars, inertial scrolling and "animate".
#pragma once

#include <functional>
#include <memory>
#include <string_view>
#include <vector>

#include "engine/canvas/instance.h"
#include "engine/canvas/tree/theme.h"
#include "engine/tween/animation.h"

namespace canvas {

// A running transition, such as a press, a popup's spring or a bar filling. It never changes values that code sets.
struct Transition {
    // Each is named after the field of Node that it changes.
    enum class Effect : std::uint8_t { Squeeze, Presence, Drift, Fill };

    Node* Target = nullptr;
    std::uint32_t Serial = 0;
    Effect Type = Effect::Squeeze;
    Vec2 From, To;
    float Elapsed = 0, Seconds = 0;
    std::function<float(float)> Ease;
    bool IsReal = true;  // uses real time, so it continues while the game is paused
    std::function<void()> Done;
};

// An animation playing on a view's root or on a widget with "moves".
struct PlayingAnimation {
    Widget Target;
    const canvas::Animation* Animation = nullptr;
    std::unique_ptr<TweenAnimation> Player;
};

struct IdleAnimation {
    Widget Target;
    std::uint16_t Motions = 0;  // the id of the current list of motions
    std::vector<PlayingAnimation> Playing;
};

// A field's value without the motions of the theme, which are relative to it: what it was before the first of them, or
// what a state, a look or a bound value has made of it since.
struct OwnValue {
    Widget Target;
    std::uint8_t Field = 0;
    std::shared_ptr<tween::Floats> Value;  // shared with the running motions
};

// An operation that an animation has reached. It runs after the animations' step, since it may end any of them.
struct ReachedCall {
    Widget Target;
    const OperationCall* Call;
};

class Animations {
public:
    explicit Animations(Runtime& runtime) : runtime(runtime) {}

    // Starts a transition from the current value, replacing any other of the same property.
    void StartTransition(Node& node, Transition::Effect effect, Vec2 to, const TransitionStyle& style,
                         std::function<void()> done = {}, bool isReal = true);
    void StopTransition(Node& node, Transition::Effect effect);
    bool Play(Instance& instance, std::string_view name);  // returns false if its template has no such animation
    void UpdateIdleAnimation(Node& node);                  // call when its "moves" may have changed
    void UpdateOwnValue(Node& node, int field);            // call when a state, a look or a bound value has set it
    void Roll(Node& list);                                 // starts coasting or springing back

    void Clear();
    void Step(float scaled, float real);

private:
    void StepTransitions(float scaled, float real);
    void StepAnimations();
    void RunCalls();
    void StepIdleAnimations();
    PlayingAnimation& Prepare(std::vector<PlayingAnimation>& all, Node& target, const Animation& animation);
    void AddTrack(TweenAnimation& player, const AnimationTrack<AnimatedField>& track, Node& node, float delay);
    void StepScrolling(float seconds);

    Runtime& runtime;
    std::vector<Transition> transitions;
    std::vector<PlayingAnimation> animations;
    std::vector<ReachedCall> calls;
    std::vector<OwnValue> ownValues;
    std::vector<IdleAnimation> idleAnimations;
    std::vector<Widget> rolling;  // the lists that coast or spring back
};

}  // namespace canvas
