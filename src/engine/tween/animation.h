// Authored animations. An animation is a timeline of tracks, each of which runs from 0 to 1 over its own interval. It
// plays forwards or backwards, once, looping or ping-pong.
//
//     TweenAnimation shine;
//     shine.Add<ObjectScale>({.Name = "grow", .Duration = 0.3f}, star, {1, 1, 1}, {1.4f, 1.4f, 1});
//     shine.Add<SpriteAlpha>({.Follows = "grow", .Duration = 0.2f}, view, 1, 0);
//     shine.Play([this] { Close(); });
//
// The "animate" blocks of interface templates and the world's Animator are both built on this class.
//
// A track sets nothing until the play head has entered its interval. Animations update after the frame callbacks, just
// before the late tweens. A callback may restart or pause its animation, but must not delete it.
#pragma once

#include "base/math/curve.h"
#include "base/tasks/signal.h"
#include "engine/tween/tween.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

struct TrackTiming {
    std::string Name;     // lets other tracks refer to this one in Follows
    std::string Follows;  // an earlier track; Delay counts from its end
    float Delay = 0, Duration = 0;
    EaseName Ease;  // if set, it replaces Way
    Curve Way = Curve::Line();
    int Repeats = 1;  // of the curve, within the duration
};
template <class F>
void Fields(F& f, TrackTiming& t) {
    f("Name", t.Name);
    f("Follows", t.Follows);
    f("Delay", t.Delay);
    f("Duration", t.Duration);
    f("Ease", t.Ease);
    f("Way", t.Way);
    f("Repeats", t.Repeats);
}

enum class LoopType { None, Loop, PingPong };  // what happens after a pass; PingPong reverses the direction

struct AnimationSettings {
    float Duration = 0;  // a minimum; the animation always lasts until its last track ends
    float Speed = 1;
    LoopType End = LoopType::None;
    bool IgnoresTimeScale = false;
    float Rest = 0;  // seconds that Settle takes
};
template <class F>
void Fields(F& f, AnimationSettings& s) {
    f("Duration", s.Duration);
    f("Speed", s.Speed);
    f("End", s.End);
    f("IgnoresTimeScale", s.IgnoresTimeScale);
    f("Rest", s.Rest);
}

// An animation track as authored. The code that plays it defines P: a widget's field, or a property of a world
// object.
template <class P>
struct AnimationTrack : TrackTiming {
    std::string Part;  // a descendant of the animated object; empty for the object itself
    P Property{};
    std::vector<float> From, To;       // a single number applies to all components
    std::string Event, BackwardEvent;  // raised when the play head passes forwards, and backwards
};
template <class F, class P>
void Fields(F& f, AnimationTrack<P>& t) {
    Fields(f, static_cast<TrackTiming&>(t));
    f("Part", t.Part);
    f("Shows", t.Property);
    f("From", t.From);
    f("To", t.To);
    f("Event", t.Event);
    f("BackwardEvent", t.BackwardEvent);
}

template <class P>
struct AnimationRecord : AnimationSettings {
    std::string Name;
    std::vector<AnimationTrack<P>> Tracks;
};
template <class F, class P>
void Fields(F& f, AnimationRecord<P>& a) {
    Fields(f, static_cast<AnimationSettings&>(a));
    f("Name", a.Name);
    f("Tracks", a.Tracks);
}

class TweenAnimation : RingLink {
public:
    explicit TweenAnimation(AnimationSettings settings = {});
    ~TweenAnimation();

    AnimationSettings Settings;

    // --- tracks, applied in the order in which they were added

    void Add(TrackTiming timing, std::function<void(float)> show);
    // Animates a property. Unlike a tween, the track has a fixed start value. It stops when the target is destroyed.
    template <class P>
    void Add(TrackTiming timing, tween::PropertyTarget<P> target, typename P::Value from, typename P::Value to) {
        Add(std::move(timing), tween::Target(target), tween::Pack(from), tween::Pack(to));
    }
    void Add(TrackTiming timing, const tween::Target& target, const tween::Floats& from, const tween::Floats& to);
    // Animates a property with any callable that maps progress to a value, such as a Gradient or a BezierSpline.
    template <class P, std::invocable<float> F>
    void Add(TrackTiming timing, tween::PropertyTarget<P> target, F along) {
        AddPath(std::move(timing), target,
                [along = std::move(along)](float way) { return tween::Pack<typename P::Value>(along(way)); });
    }
    // Adds another animation as a track of the same duration. The child must live as long as this animation.
    void AddChild(TrackTiming timing, TweenAnimation& child);
    // Adds callbacks for when the play head passes the start of the track.
    void AddCall(TrackTiming timing, std::function<void()> forward, std::function<void()> backward = {});

    // --- playback. Play restarts from the start, PlayBackward from the end. `done` is called once, after the next
    // pass.

    void Play(std::function<void()> done = {});
    void PlayBackward(std::function<void()> done = {});
    void ShowEnd();  // jumps there without signalling completion
    void ShowStart();
    void Settle();  // stops and eases the animated values back to their start
    void Pause() { Leave(); }
    void Resume();
    void Wait(float seconds) { wait = seconds; }  // delays the play head
    void GoTo(float seconds);

    bool IsPlaying() const { return !IsAlone(); }
    bool IsAtStart() const { return !IsPlaying() && time < 0.001f; }
    bool IsAtEnd() const { return !IsPlaying() && time > Duration() * 0.999f; }
    float Time() const { return time; }
    float Duration() const;

    Signal<> PlayedForward, PlayedBackward;

private:
    friend Tweens;
    struct Track;

    using Path = std::function<tween::Floats(float)>;
    void AddPath(TrackTiming timing, const tween::Target& target, Path path);
    Track& AddTrack(TrackTiming timing);

    void Start(int direction, std::function<void()> done);
    void Step(float seconds);
    void EndPass(float end, float moved);
    void MoveTo(float to, float moved);
    void JumpTo(float to, float moved);

    std::vector<std::unique_ptr<Track>> tracks;
    std::vector<Track*> byEnd;  // sorted by end time
    float time = 0, wait = 0;
    int direction = 1;
    int commandCount = 0;        // counts play and seek calls, so that a newer one aborts an older one
    std::int64_t startedIn = 0;  // a frame number
    std::function<void()> done;
    std::vector<Tween> settling;
};
