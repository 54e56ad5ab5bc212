/*
 * Changes widgets over time in three ways: single values that glide to a target, keyed animations
 * of a template, and lists that roll on after a push. Move, Play and Roll queue the work, and Step
 * advances the three queues in a fixed order. Finished motions and animations only get a null What
 * inside their loops and are erased afterwards, so the loops never erase from the list they walk.
 * Functions for the end of a motion run after that cleaning.
 */
#include "engine/canvas/motion.h"

#include <algorithm>
#include <cctype>
#include <cmath>

#include "base/log.h"
#include "engine/canvas/runtime.h"
#include "engine/tween/ease.h"

namespace canvas {

static Logger logger{"Canvas"};

namespace {

std::function<float(float)> EaseOf(const ThemeMotion& motion) {
    std::string name = motion.Ease;
    if (!name.empty()) name[0] = static_cast<char>(std::toupper(static_cast<unsigned char>(name[0])));
    // Handled here because its overshoot comes from the motion. With an overshoot of 1.7 it starts
    // at 0, is already at about 1.09 halfway, and ends at exactly 1.
    if (name == "OutBack") {
        return [over = motion.Overshoot](float t) {
            const float u = t - 1;
            return 1 + (over + 1) * u * u * u + over * u * u;
        };
    }
    const ease::Function found = ease::Find(name);
    // An unknown name falls back to OutQuad.
    return found ? found : ease::OutQuad;
}

Vec2 Current(const Node& node, Motion::Of what) {
    switch (what) {
        case Motion::Of::Squeeze:
            return {node.Squeeze, 0};
        case Motion::Of::Drift:
            return node.Drift;
        case Motion::Of::Fill:
            return {node.Fill, 0};
    }
    return {};
}

// Expects at least one key, with times in rising order. Before the first key and after the last
// one the value of that key holds.
float ValueAt(const Animation::Track& track, float at, int part) {
    const auto numberOf = [&](const Animation::Key& key) {
        float numbers[4];
        std::memcpy(numbers, key.Value.Bytes.data(), sizeof numbers);
        return numbers[part];
    };
    const auto next = std::find_if(track.Keys.begin(), track.Keys.end(), [&](const auto& key) { return key.At > at; });
    if (next == track.Keys.begin()) return numberOf(*next);
    if (next == track.Keys.end()) return numberOf(track.Keys.back());
    const Animation::Key& last = *(next - 1);
    // The next key is later than the time asked for and the last one is not, so the divisor is
    // above zero. Keys at 0 and 0.5 give 0.4 at time 0.2, before easing.
    const float t = EaseOf({.Ease = track.Ease})((at - last.At) / (next->At - last.At));
    return Lerp(numberOf(last), numberOf(*next), t);
}

}  // namespace

// The value stays where it is, and the function for the end is dropped without a call.
void Motions::Stop(Node& node, Motion::Of what) {
    std::erase_if(motions, [&](const Motion& motion) { return motion.What == &node && motion.Moves == what; });
}

void Motions::Move(Node& node, Motion::Of what, Vec2 to, const ThemeMotion& as, std::function<void()> done,
                   bool isReal) {
    // At most one motion drives a value of a node. The new one starts from the current value, so a
    // glide that is interrupted turns without a jump.
    Stop(node, what);
    motions.push_back({.What = &node,
                       .Serial = node.Serial,
                       .Moves = what,
                       .From = Current(node, what),
                       .To = to,
                       .Seconds = as.Seconds,
                       .Ease = EaseOf(as),
                       .IsReal = isReal,
                       .Done = std::move(done)});
}

void Motions::StepAll(float scaled, float real) {
    std::vector<std::function<void()>> done;
    for (Motion& motion : motions) {
        Node& node = *motion.What;
        // A different serial means that the node now stands for something else, so the motion ends
        // without a call. The node's memory must still be readable for this check.
        if (node.Serial != motion.Serial) {
            motion.What = nullptr;
            continue;
        }
        motion.At += motion.IsReal ? real : scaled;
        // A motion of zero seconds is over at its first step, which also keeps the division below
        // from a zero. The last value is exactly the target.
        const bool isOver = motion.At >= motion.Seconds - 1e-6f;
        const Vec2 value = isOver ? motion.To : Lerp(motion.From, motion.To, motion.Ease(motion.At / motion.Seconds));
        switch (motion.Moves) {
            case Motion::Of::Squeeze:
                node.Squeeze = value.X, runtime.Changed(node);
                break;
            case Motion::Of::Drift:
                node.Drift = value, runtime.Changed(node);
                break;
            case Motion::Of::Fill:
                runtime.SetFill(node, value.X);
                break;
        }
        if (!isOver) continue;
        motion.What = nullptr;
        if (motion.Done) done.push_back(std::move(motion.Done));
    }
    std::erase_if(motions, [](const Motion& motion) { return !motion.What; });
    // These calls may start or stop motions, which would upset the loop above if they ran inside
    // it.
    for (const auto& call : done) Guarded(logger, "end of a motion", call);
}

void Motions::Play(Instance& instance, std::string_view name) {
    for (const Animation& animation : instance.Made->Animations) {
        if (animation.Name != name) continue;
        // Playing an animation again restarts it from the beginning instead of running it twice in
        // the same instance.
        std::erase_if(animations,
                      [&](const Playing& playing) { return playing.What == &animation && playing.In == &instance; });
        animations.push_back({&instance, &animation, 0});
    }
}

void Motions::StepAnimations(float seconds) {
    for (Playing& playing : animations) {
        for (const Animation::Track& track : playing.What->Tracks) {
            Vec2 value{ValueAt(track, playing.At, 0), 0};
            const bool isPair = FieldRows()[track.Field].Is == Form::Vector;
            if (isPair) value.Y = ValueAt(track, playing.At, 1);
            runtime.SetField(playing.In->At(track.Node), track.Field, isPair ? SettingOf(value) : SettingOf(value.X));
        }
        // Judged by the time just shown, before it advances, so the end values are written once
        // before the animation goes.
        const bool isOver = playing.At >= playing.What->Seconds;
        playing.At += seconds;
        if (isOver && playing.What->Repeats) {
            // Keeps what ran over, so the rhythm does not drift: 1.03 of 1 second goes on at 0.03.
            // The lower bound avoids a division by zero.
            playing.At = std::fmod(playing.At, std::max(playing.What->Seconds, 0.01f));
        } else if (isOver) {
            playing.What = nullptr;
        }
    }
    std::erase_if(animations, [](const Playing& playing) { return !playing.What; });
}

// Rolls on and slows down; beyond an end it comes back. False once it lies still.
static bool RollOn(float& offset, float& speed, float most, float seconds) {
    constexpr float Friction = 2.6f, Return = 14, Still = 6;
    const float inside = std::clamp(offset, 0.0f, most);
    // Equal only within the range. There the speed fades until it drops below Still; a step may
    // carry the offset past an end, and the next call brings it back.
    if (offset == inside) {
        offset += speed * seconds;
        speed *= std::exp(-seconds * Friction);
        if (std::abs(speed) >= Still) return true;
    } else {
        speed *= std::exp(-seconds * Return * 2);
        // Only the part beyond the end shrinks. With an end at 100, an offset of 120 without speed
        // is at about 116 after 0.016 seconds.
        offset = inside + (offset + speed * seconds - inside) * std::exp(-seconds * Return);
        if (std::abs(offset - inside) >= 0.5f) return true;
        offset = inside;
    }
    speed = 0;
    return false;
}

void Motions::StepScrolling(float seconds) {
    // Who listens may start and stop lists.
    std::swap(rolling, rolled);
    for (const Widget& widget : rolled) {
        Node* const node = widget.Get();
        if (!node) continue;
        Scrolling& scroll = *node->Scroll;
        Vec2 offset = scroll.Offset;
        // While a finger holds the list its offset is left alone, and the flag keeps its value, so
        // a rolling list stays queued.
        if (!scroll.IsHeld) {
            const Vec2 range = ScrollRange(*node);
            const bool rollsX = RollOn(offset.X, scroll.Speed.X, range.X, seconds);
            const bool rollsY = RollOn(offset.Y, scroll.Speed.Y, range.Y, seconds);
            scroll.IsRolling = rollsX || rollsY;
        }
        // Flag and queue are settled before Scroll is called, so a listener that calls Roll cannot
        // queue the list twice.
        if (scroll.IsRolling) rolling.push_back(widget);
        runtime.Scroll(*node, offset);
    }
    rolled.clear();
}

void Motions::Roll(Node& list) {
    if (!std::exchange(list.Scroll->IsRolling, true)) rolling.push_back(Widget(&list));
}

// Animations keep a plain pointer to their instance, so this must be called before the instance
// goes away.
void Motions::Forget(const Instance& instance) {
    std::erase_if(animations, [&](const Playing& playing) { return playing.In == &instance; });
}

void Motions::Clear() { motions.clear(), animations.clear(); }

// Scrolling takes real time and animations take scaled time; each motion chooses with IsReal.
void Motions::Step(float scaled, float real) {
    StepAll(scaled, real);
    StepAnimations(scaled);
    StepScrolling(real);
}

}  // namespace canvas
