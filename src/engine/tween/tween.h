// A tween animates a property or a plain value to a target over time. A sequence plays tweens in parallel or one after
// the other.
//
//     tweens.To<Alpha>(group, 0.0f, 0.3).Delay(1).OnDone([this] { Close(); });
//
//     Tween flight = tweens.Sequence(map)
//         .Append(tweens.To<Scale>(*item, 1.3f, 0.15))
//         .Append(tweens.To<Place>(*item, card->Center(), 0.6).Curve(ease::InQuad))
//         .Join(tweens.To<Scale>(*item, 0.5f, 0.6));
//     co_await flight;  // goes on in the frame in which it lands
//
// A property tells how to read and write one value made of up to four floats:
//
//     struct Alpha { using Value = float; static float Get(const Group&); static void Set(Group&, float); };
//
// Handles that may outlive their object are taken by value: Set(Widget, float).
// A property in degrees declares "static constexpr bool IsAngle = true" and then turns the shortest way.
//
// A tween first updates in the frame after its creation, and reads its start value when it actually begins. It is
// killed when its own scope or its target's scope ends.
#pragma once

#include "base/tasks/scope.h"
#include "base/tasks/task.h"
#include "engine/tween/ease.h"
#include "engine/tween/property.h"

#include <concepts>
#include <cstdint>
#include <functional>
#include <memory>
#include <string_view>
#include <utility>
#include <vector>

class TweenAnimation;
class Tweens;
struct TweenRecord;

// A handle to a tween. Calls do nothing once the tween is over. Delay, loops and curve cannot be changed after it has
// begun, and nothing can be changed after it is added to a sequence.
class Tween {
public:
    static constexpr int Endless = -1;

    Tween() = default;

    Tween Curve(std::function<float(float)> ease) const;  // the default is OutQuad, or linear for a sequence
    Tween Delay(double seconds) const;
    Tween Loops(int count, bool backAndForth = false) const;  // an even number back and forth ends at the start
    Tween On(Time time) const;
    Tween Late() const;  // steps after the animators, just before the late callbacks
    Tween Keep() const;  // keeps it after completion, so that it can be restarted

    // Each event has one callback; setting it again replaces the previous one.
    Tween OnStart(std::function<void()> call) const;
    Tween OnStep(std::function<void()> call) const;
    Tween OnDone(std::function<void()> call) const;
    Tween OnKill(std::function<void()> call) const;  // also after OnDone, unless it is kept

    // For sequences. Append adds at the end; Join starts together with the member added last.
    Tween Append(Tween member) const;
    Tween Join(Tween member) const;
    Tween Insert(double at, Tween member) const;
    Tween Interval(double seconds) const;
    Tween Call(std::function<void()> call) const;
    Tween CallAt(double at, std::function<void()> call) const;

    // Jumps to the end of all loops and runs the callbacks it passes. It does nothing for an endless tween.
    void Complete() const;
    // Leaves the values as they are and calls only OnKill.
    void Kill() const;
    void Stop() const;
    void Play() const;
    void Restart() const;  // with its delay

    bool IsActive() const;    // neither over nor killed; a kept one stays active
    bool IsPlaying() const;   // active, not stopped, not complete
    bool IsComplete() const;  // only a kept tween stays complete
    double Position() const;  // in seconds over all loops
    double Duration() const;  // of all loops

    // A task that finishes when the tween completes or is killed.
    Task<> AsTask() const;

private:
    friend Tweens;
    Tween(TweenRecord* record, std::uint64_t id) : record(record), id(id) {}
    TweenRecord* Find() const;
    TweenRecord* FindRoot() const;  // null in a sequence
    TweenRecord* FindNew() const;   // null in a sequence, and once it has begun
    Tween Tell(int event, std::function<void()> call) const;

    TweenRecord* record = nullptr;
    std::uint64_t id = 0;
};

class Tweens {
public:
    enum class Phase { Normal, Late };

    explicit Tweens(const Clock& clock);
    ~Tweens();
    Tweens(const Tweens&) = delete;
    Tweens& operator=(const Tweens&) = delete;

    // The frame function calls it once for each phase.
    void Step(Phase phase);

    // tweens.To<Alpha>(group, 0.5f, 0.3), or tweens.To<Alpha>({Life, group}, 0.5f, 0.3) to end with another scope too.
    template <class P>
    Tween To(tween::PropertyTarget<P> target, typename P::Value value, double seconds) {
        return Move(target, tween::Pack(value), false, seconds);
    }
    template <class P>
    Tween By(tween::PropertyTarget<P> target, typename P::Value change, double seconds) {
        return Move(target, tween::Pack(change), true, seconds);
    }

    // Tweens a plain number, point or colour, and passes it to a callback in each step.
    template <class Value, std::invocable<Value> F>
    Tween Each(Scope& scope, Value from, Value to, double seconds, F use) {
        return Drive(&scope, &scope, tween::Pack(from), tween::Pack(to), seconds,
                     [use = std::move(use)](const tween::Floats& value) mutable { use(tween::Unpack<Value>(value)); });
    }

    // Moves along a quadratic or cubic Bezier curve.
    template <class P>
    Tween Bezier(tween::PropertyTarget<P> target, typename P::Value from, typename P::Value handle,
                 typename P::Value to, double seconds) {
        return Bezier<P>(target, from, from + (handle - from) * (2.0f / 3), to + (handle - to) * (2.0f / 3), to,
                         seconds);
    }
    template <class P>
    Tween Bezier(tween::PropertyTarget<P> target, typename P::Value from, typename P::Value handle1,
                 typename P::Value handle2, typename P::Value to, double seconds) {
        return Bezier(target, {tween::Pack(from), tween::Pack(handle1), tween::Pack(handle2), tween::Pack(to)},
                      seconds);
    }

    // Oscillates around the current value with decaying strength and ends on it. Elasticity scales the back-swings.
    template <class P>
    Tween Punch(tween::PropertyTarget<P> target, typename P::Value strength, double seconds, int swings = 10,
                float elasticity = 1) {
        return Punch(target, tween::Pack(strength), seconds, swings, elasticity);
    }
    // Like Punch, but in random directions.
    template <class P>
    Tween Shake(tween::PropertyTarget<P> target, typename P::Value strength, double seconds, int swings = 10) {
        return Shake(target, tween::Pack(strength), seconds, swings);
    }

    // Moves to a position in a number of hops. The property must have a Y component.
    template <class P>
    Tween Jump(tween::PropertyTarget<P> target, typename P::Value to, float height, int hops, double seconds) {
        return Jump(target, tween::Pack(to), height, hops, seconds);
    }

    Tween Sequence(Scope& scope);
    Tween After(Scope& scope, double seconds, std::function<void()> call);

private:
    friend Tween;
    friend TweenRecord;
    friend TweenAnimation;
    class Busy;
    using Use = std::function<void(const tween::Floats&)>;

    Tween Make(std::string_view scopeName);
    Tween MakeIn(Scope* owner, Scope* life);
    void Free();

    void Run(TweenAnimation& animation);
    void StepAnimations(const double (&passed)[2]);

    Tween Move(const tween::Target& target, const tween::Floats& to, bool isChange, double seconds);
    Tween Drive(Scope* scope, Scope* life, const tween::Floats& from, const tween::Floats& to, double seconds, Use use);
    Tween Bezier(const tween::Target& target, const tween::Floats (&points)[4], double seconds);
    Tween Punch(const tween::Target& target, const tween::Floats& strength, double seconds, int swings,
                float elasticity);
    Tween Shake(const tween::Target& target, const tween::Floats& strength, double seconds, int swings);
    Tween Jump(const tween::Target& target, const tween::Floats& to, float height, int hops, double seconds);

    const Clock& clock;
    double lastStep[2][2];  // by phase and Time
    RingLink playing;       // all tweens outside sequences, in creation order
    RingLink animations;    // the animations that are playing
    std::vector<std::unique_ptr<TweenRecord[]>> blocks;
    std::vector<TweenRecord*> free, over;
    std::vector<std::unique_ptr<const std::function<void()>>> replaced;
    int busy = 0;  // nesting depth of tween code; nothing is freed while it is above 0
    std::uint64_t made = 0;
};
