// What moves by itself: presses, popups that spring up, bars that fill, lists that roll on, "animate".
#pragma once

#include <functional>
#include <memory>
#include <string_view>
#include <vector>

#include "engine/canvas/instance.h"
#include "engine/canvas/theme.h"
#include "engine/tween/animation.h"

namespace canvas {

// Something on its way: a press, a spring, a bar that fills. Never the values that code sets.
struct Motion {
    enum class Of : std::uint8_t { Squeeze, Presence, Drift, Fill };

    Node* What = nullptr;
    std::uint32_t Serial = 0;
    Of Moves = Of::Squeeze;
    Vec2 From, To;
    float At = 0, Seconds = 0;
    std::function<float(float)> Ease;
    bool IsReal = true;  // goes on while the game stands still
    std::function<void()> Done;
};

// An animation, begun on the root of a view or on a widget that moves by itself.
struct Playing {
    Widget On;
    const Animation* What = nullptr;
    std::unique_ptr<TweenAnimation> Player;
};

struct Lively {
    Widget On;
    std::uint16_t Moves = 0;  // now
    std::vector<Playing> All;
};

// How a widget stands by itself: as it did when a motion of the theme moved it for the first time. One that led it away
// must not change where the next one leads it.
struct OwnPlace {
    Widget On;
    std::uint8_t Field = 0;
    tween::Floats Is;
};

class Motions {
public:
    explicit Motions(Runtime& runtime) : runtime(runtime) {}

    // From where it is; replaces what moves the same.
    void Move(Node& node, Motion::Of what, Vec2 to, const ThemeMotion& as, std::function<void()> done = {},
              bool isReal = true);
    void Stop(Node& node, Motion::Of what);
    void Play(Instance& instance, std::string_view name);  // an animation of its template
    void Enliven(Node& node);                              // its "moves" may have changed
    void Roll(Node& list);                                 // it was let go, or lies beyond an end

    void Clear();
    void Step(float scaled, float real);

private:
    void StepAll(float scaled, float real);
    void StepAnimations();
    void StepLively();
    Playing& Prepare(std::vector<Playing>& all, Node& on, const Animation& animation);
    void AddTrack(TweenAnimation& player, const AnimationTrack<MovedField>& track, Node& node, float delay);
    void StepScrolling(float seconds);

    Runtime& runtime;
    std::vector<Motion> motions;
    std::vector<Playing> animations;
    std::vector<OwnPlace> ownPlaces;
    std::vector<Lively> lively;
    std::vector<Widget> rolling, rolled;  // rolled: those of the last frame, while they are stepped
};

}  // namespace canvas
