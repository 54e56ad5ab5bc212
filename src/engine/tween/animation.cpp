/*
 * Plays a timeline of tracks by moving a play head and telling the tracks where it stands and how
 * far it came. Step advances the head, EndPass deals with overshoot at either end, and they reach
 * the tracks through MoveTo, in adding order, or JumpTo, in order of ending. A track then decides
 * for itself what to show and whether its start was crossed. Play and seek commands raise
 * commandCount, which loops that run callbacks compare to notice a newer command.
 */
#include "engine/tween/animation.h"

#include "base/core/log.h"
#include "base/core/the.h"

#include <algorithm>
#include <cmath>

static Logger logger{"TweenAnimation"};

struct TweenAnimation::Track final : Bound {
    explicit Track(TrackTiming timing) : Timing(std::move(timing)) {}
    void ScopeEnded() override { Target = {}; }
    using Bound::BindTo;

    TrackTiming Timing;
    float Start = 0, End = 0;
    tween::Target Target;  // the property, for a track that animates one
    TweenAnimation::Path Path;
    tween::Floats From, To;
    std::function<void(float)> Callback;  // otherwise, a custom callback
    std::function<void()> Forward, Backward;
    bool IsBehind = false;  // whether the play head has passed the start, so that a call is made once

    tween::Floats At(float way) const {
        if (Path) return Path(way);
        tween::Floats value;
        for (int i = 0; i < 4; ++i) value.Values[i] = Lerp(From.Values[i], To.Values[i], way);
        return value;
    }

    void ShowWay(float way) const {
        if (Target.Property) {
            Guarded(logger, Timing.Name, [&] { Target.Set(At(way)); });
        } else if (Callback) {
            Guarded(logger, Timing.Name, [&] { Callback(way); });
        }
    }

    void ShowAt(float progress) const {
        // The end of each repeat belongs to it, so that the last one ends at the curve's end.
        float inRepeat = progress * static_cast<float>(Timing.Repeats);
        // With 2 repeats, progress 0.75 gives 1.5, which becomes 0.5, while progress 1 gives 2,
        // which becomes 1 and not 0.
        if (inRepeat > 1) inRepeat -= std::ceil(inRepeat) - 1;
        ShowWay(Timing.Ease.Function ? Timing.Ease.Function(inRepeat) : Timing.Way(inRepeat));
    }

    // Jumps to the exact start or end value, bypassing the curve.
    void Jump(float way) {
        // Without this reset, a track passed in an earlier play would not make its forward call
        // again.
        IsBehind = way > 0;
        ShowWay(way);
    }

    // Takes the head's new place and the signed distance it covered. A step that leaps over the
    // whole interval still shows the value at the side it left by: with an interval from 1 to 2,
    // going from 0.5 to 3 shows 1, and from 2.5 to 0.5 shows 0.
    void Move(float to, float moved) {
        const float from = to - moved;
        if (to <= Start && Start <= from) ShowAt(0);
        if (from <= End && End <= to) {
            ShowAt(1);
        } else if (Start < to && to < End) {
            // The head lies strictly between the two, so a track of zero duration never gets to
            // this division.
            ShowAt((to - Start) / (End - Start));
        }

        // Both tests include Start, so a head that stops right on it matches on arriving and again
        // on leaving. IsBehind lets only the first of these through.
        const bool goesForward = moved > 0 && from <= Start && Start <= to && !IsBehind;
        const bool goesBackward = moved < 0 && to <= Start && Start <= from && IsBehind;
        if (goesForward || goesBackward) IsBehind = goesForward;
        if (goesForward && Forward) Guarded(logger, Timing.Name, Forward);
        if (goesBackward && Backward) Guarded(logger, Timing.Name, Backward);
    }
};

TweenAnimation::TweenAnimation(AnimationSettings settings) : Settings(settings) {}
TweenAnimation::~TweenAnimation() = default;

// --- tracks

TweenAnimation::Track& TweenAnimation::AddTrack(TrackTiming timing) {
    Track& track = *tracks.emplace_back(std::make_unique<Track>(std::move(timing)));
    track.Start = track.Timing.Delay;
    if (const std::string& name = track.Timing.Follows; !name.empty()) {
        // Only tracks added before can be found here. If none matches, the new track is kept and
        // its Delay counts from 0.
        const auto followed = std::ranges::find(byEnd, name, [](const Track* other) { return other->Timing.Name; });
        if (followed != byEnd.end()) {
            track.Start += (*followed)->End;
        } else {
            logger.Error("track '{}' follows '{}', which does not stand before it", track.Timing.Name, name);
        }
    }
    track.End = track.Start + track.Timing.Duration;
    // A track goes behind those with the same end, so of two that end together the later added
    // counts as last.
    byEnd.insert(std::ranges::upper_bound(byEnd, track.End, {}, &Track::End), &track);
    return track;
}

void TweenAnimation::Add(TrackTiming timing, std::function<void(float)> show) {
    AddTrack(std::move(timing)).Callback = std::move(show);
}

void TweenAnimation::AddPath(TrackTiming timing, const tween::Target& target, Path path) {
    Track& track = AddTrack(std::move(timing));
    track.Path = std::move(path);
    if (target.Life && track.BindTo(*target.Life)) track.Target = target;
}

void TweenAnimation::Add(TrackTiming timing, const tween::Target& target, const tween::Floats& from,
                         const tween::Floats& to) {
    Track& track = AddTrack(std::move(timing));
    track.From = from;
    track.To = to;
    if (target.Life && track.BindTo(*target.Life)) track.Target = target;
}

// The duration is read once, here: a child of 1 second at speed 2 fills 0.5 seconds. The child
// needs no Play of its own, and because it is moved through MoveTo, its loop mode, signals and
// done callback play no part.
void TweenAnimation::AddChild(TrackTiming timing, TweenAnimation& child) {
    timing.Duration = child.Settings.Speed > 0 ? child.Duration() / child.Settings.Speed : 0;
    Add(std::move(timing), [&child](float way) {
        const float to = child.Duration() * way;
        const float moved = to - std::exchange(child.time, to);
        child.MoveTo(to, moved);
    });
}

void TweenAnimation::AddCall(TrackTiming timing, std::function<void()> forward, std::function<void()> backward) {
    Track& track = AddTrack(std::move(timing));
    track.Forward = std::move(forward);
    track.Backward = std::move(backward);
}

float TweenAnimation::Duration() const { return std::max(Settings.Duration, byEnd.empty() ? 0 : byEnd.back()->End); }

// --- playing

void TweenAnimation::Play(std::function<void()> whenDone) {
    time = 0;
    Start(1, std::move(whenDone));
    // Reset in reverse, so that the first of several tracks on one property sets the start value.
    for (auto track = byEnd.rbegin(); track != byEnd.rend(); ++track) (*track)->Jump(0);
}

void TweenAnimation::PlayBackward(std::function<void()> whenDone) {
    time = Duration();
    Start(-1, std::move(whenDone));
    for (Track* track : byEnd) track->Jump(1);
}

void TweenAnimation::Start(int newDirection, std::function<void()> whenDone) {
    ++commandCount;
    // The list is emptied first, so that it holds no old tweens while they are being killed.
    for (const Tween& tween : std::exchange(settling, {})) tween.Kill();
    direction = newDirection;
    if (whenDone) done = std::move(whenDone);
    Resume();
}

void TweenAnimation::Resume() { The<Tweens>().Run(*this); }

void TweenAnimation::ShowEnd() {
    ++commandCount;
    Leave();
    direction = 1;
    JumpTo(Duration(), Duration() - std::exchange(time, Duration()));
}

void TweenAnimation::ShowStart() {
    ++commandCount;
    Leave();
    direction = -1;
    JumpTo(0, -std::exchange(time, 0));
}

void TweenAnimation::Settle() {
    ++commandCount;
    Leave();
    time = 0;
    // If several tracks animate one property, the first to end provides its start value.
    std::vector<const tween::Target*> settled;
    for (const Track* track : byEnd) {
        const tween::Target& target = track->Target;
        const auto isSame = [&](const tween::Target* other) {
            return other->Property == target.Property && std::ranges::equal(other->Object.Words, target.Object.Words);
        };
        if (!target.Property || std::ranges::any_of(settled, isSame)) continue;
        settled.push_back(&target);
        // The start of a path may have changed by the time the value is back there.
        const auto arrive = [target, path = track->Path] {
            if (path) target.Set(path(0));
        };
        settling.push_back(The<Tweens>()
                               .Move(target, track->At(0), false, Settings.Rest)
                               .Curve(ease::InOutSine)
                               .Late()
                               .OnDone(arrive));
    }
}

void TweenAnimation::GoTo(float seconds) {
    ++commandCount;
    MoveTo(seconds, seconds - std::exchange(time, seconds));
}

void TweenAnimation::Step(float seconds) {
    seconds *= Settings.Speed;
    if (wait > 0) {
        // The wait takes whole frames, and what it overshoots is not passed on to the head. At
        // speed 1 with frames of 0.25, a wait of 0.3 holds back two frames.
        wait -= seconds;
        return;
    }
    const float from = time, end = Duration();
    time += seconds * static_cast<float>(direction);
    // The comparisons are strict: landing exactly on an end leaves the pass open until the next
    // frame goes beyond it.
    if (direction < 0 && time < 0) {
        EndPass(0, -from);
    } else if (direction > 0 && time > end) {
        EndPass(end, end - from);
    } else {
        MoveTo(time, time - from);
    }
}

// Shows the exact end while time keeps the overshoot, which the next pass needs. An animation that
// does not loop leaves before its signal and done run, so that these can start it again.
void TweenAnimation::EndPass(float end, float moved) {
    const int order = commandCount;
    MoveTo(end, moved);
    if (order != commandCount) return;
    if (Settings.End == LoopType::None) {
        time = end;
        Leave();
    }
    (direction > 0 ? PlayedForward : PlayedBackward).Raise();
    // Emptied before the call, so that the callback can set a new one through Play.
    if (order == commandCount && done) Guarded(logger, "done", std::exchange(done, {}));
    if (order != commandCount || Settings.End == LoopType::None) return;

    const float length = Duration();
    if (Settings.End == LoopType::Loop) {
        // Forwards, end equals length and this jumps from length to 0; backwards, end is 0 and it
        // jumps from 0 to length. With a length of 0.9, a time of 1.0 then becomes 0.1.
        JumpTo(length - end, length - 2 * end);
        time += direction > 0 ? -length : length;
    } else {
        // Mirrors the overshoot at the end: with an end of 0.9, 1.0 becomes 0.8.
        time = 2 * end - time;
        direction = -direction;
    }
    if (length > 0 && time > 2 * length) time = std::fmod(time, 2 * length);  // one frame may span several passes
    // The distance counts from where the new pass begins, 0 or length, so that tracks starting or
    // ending there are crossed.
    MoveTo(time, direction > 0 ? time : time - length);
}

void TweenAnimation::MoveTo(float to, float moved) {
    const int order = commandCount;
    // The size is read anew each time, since a callback may add tracks.
    for (std::size_t i = 0; i < tracks.size() && order == commandCount; ++i) tracks[i]->Move(to, moved);
}

// Applies all tracks, ordered so that the one that ends last wins, or when going backwards the one that ends first.
void TweenAnimation::JumpTo(float to, float moved) {
    const int order = commandCount;
    for (std::size_t i = 0; i < byEnd.size() && order == commandCount; ++i) {
        byEnd[moved < 0 ? byEnd.size() - 1 - i : i]->Move(to, moved);
    }
}
