// Motion drawn by hand. An animation is a time line with tracks; each track shows something from 0 to 1 in its own part
// of the line. It plays forwards or backwards, once, again and again, or to and fro.
//
//     TweenAnimation shine;
//     shine.Add<ObjectScale>({.Name = "grow", .Duration = 0.3f}, star, {1, 1, 1}, {1.4f, 1.4f, 1});
//     shine.Add<SpriteAlpha>({.Follows = "grow", .Duration = 0.2f}, view, 1, 0);
//     shine.Play([this] { Close(); });
//
// Templates' "animate" and the Animator of things in the world are the same, made from records.
//
// Where the play head has not been in a track's part, nothing is touched. It runs after the frame callbacks, just
// before the tweens that step late. What it calls may play it anew or pause it, but not delete it.
#pragma once

#include "base/math/curve.h"
#include "base/tasks/signal.h"
#include "engine/tween/tween.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

struct TrackTiming {
    std::string Name;     // for those that follow it
    std::string Follows;  // its time counts from the end of that track, which stands before it
    float Delay = 0, Duration = 0;
    EaseName Ease;  // in the place of the curve
    Curve Way = Curve::Line();
    int Repeats = 1;  // of the curve, within the duration
};
template <class F>
void Fields(F& f, TrackTiming& t) {
    f("Name", t.Name), f("Follows", t.Follows), f("Delay", t.Delay), f("Duration", t.Duration), f("Ease", t.Ease);
    f("Way", t.Way), f("Repeats", t.Repeats);
}

enum class AnimationEnd { Stop, Again, Turn };  // what follows a pass; Turn plays it back

struct AnimationSettings {
    float Duration = 0;  // at least; it always lasts as long as its last track
    float Speed = 1;
    AnimationEnd End = AnimationEnd::Stop;
    bool IgnoresTimeScale = false;
    float Rest = 0;  // seconds that Settle takes
};
template <class F>
void Fields(F& f, AnimationSettings& s) {
    f("Duration", s.Duration), f("Speed", s.Speed), f("End", s.End), f("IgnoresTimeScale", s.IgnoresTimeScale);
    f("Rest", s.Rest);
}

// An animation as it is authored. Who plays it tells what a property means on a part: a widget's fields, what a thing
// of the world can show.
template <class Property>
struct AnimationTrack : TrackTiming {
    std::string Part;  // below what is animated; that itself when empty
    Property Shows{};
    std::vector<float> From, To;  // one number may stand for all
    std::string Event;            // told when the play head passes
};
template <class F, class Property>
void Fields(F& f, AnimationTrack<Property>& t) {
    Fields(f, static_cast<TrackTiming&>(t));
    f("Part", t.Part), f("Shows", t.Shows), f("From", t.From), f("To", t.To), f("Event", t.Event);
}

template <class Property>
struct AnimationRecord : AnimationSettings {
    std::string Name;
    std::vector<AnimationTrack<Property>> Tracks;
};
template <class F, class Property>
void Fields(F& f, AnimationRecord<Property>& a) {
    Fields(f, static_cast<AnimationSettings&>(a));
    f("Name", a.Name), f("Tracks", a.Tracks);
}

class TweenAnimation : RingLink {
public:
    explicit TweenAnimation(AnimationSettings settings = {});
    ~TweenAnimation();

    AnimationSettings Settings;

    // --- tracks, in the order in which they are shown

    void Add(TrackTiming timing, std::function<void(float)> show);
    // Unlike a tween it knows its start, and stops showing when the target ends.
    template <class P>
    void Add(TrackTiming timing, tween::PropertyTarget<P> target, typename P::Value from, typename P::Value to) {
        Add(std::move(timing), target, tween::Pack(from), tween::Pack(to));
    }
    void Add(TrackTiming timing, const tween::Target& target, const tween::Floats& from, const tween::Floats& to);
    // Along whatever tells a value for each part of the way: a Gradient, a Spline, a function.
    template <class P, std::invocable<float> F>
    void Add(TrackTiming timing, tween::PropertyTarget<P> target, F along) {
        AddPath(std::move(timing), target,
                [along = std::move(along)](float way) { return tween::Pack<typename P::Value>(along(way)); });
    }
    // Plays the whole of another animation, which lives as long as this one. It lasts as long as that.
    void AddChild(TrackTiming timing, TweenAnimation& child);
    // Called when the play head passes the start of its part.
    void AddCall(TrackTiming timing, std::function<void()> forward, std::function<void()> backward = {});

    // --- playing. From the start or the end, wherever it is; done is called once, at the end of the next pass.

    void Play(std::function<void()> done = {});
    void PlayBackward(std::function<void()> done = {});
    void ShowEnd();  // at once, without an end being told
    void ShowStart();
    void Settle();  // stops, and what it moved eases back to how it looks at the start
    void Pause() { Leave(); }
    void Resume();
    void Wait(float seconds) { wait = seconds; }  // before the play head moves on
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
    std::vector<Track*> byEnd;  // the first to end first
    float time = 0, wait = 0;
    int direction = 1;
    int orders = 0;              // to play or to go somewhere; a new one stops what an older one still does
    std::int64_t startedIn = 0;  // frame
    std::function<void()> done;
    std::vector<Tween> settling;
};
