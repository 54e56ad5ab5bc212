/*
 * Moves widget fields over time in several ways: short transitions, named animations and idle
 * motions run by TweenAnimation players, and lists that coast after a scroll. Step works through
 * transitions, queued operations, pruning and pausing of players, idle motions and scrolling, in
 * that order. Prepare builds a player, and AddTrack binds its tracks to nodes through
 * FieldNumbers, which reads and writes the field. Relative tracks share a base value kept in
 * ownValues, so UpdateOwnValue must follow an outside change of such a field. Targets are handles
 * or a pointer with a serial, because a node can go before its motion ends.
 */
#include "engine/canvas/animations.h"

#include <algorithm>
#include <cctype>
#include <cmath>
#include <cstring>

#include "base/core/log.h"
#include "engine/canvas/runtime.h"
#include "engine/tween/ease.h"

namespace canvas {

static Logger logger{"Canvas"};

namespace {

// Raises the first letter, so "outBack" and "OutBack" give the same curve. A name that is not
// found falls back to OutQuad.
std::function<float(float)> EaseOf(const TransitionStyle& style) {
    std::string name = style.Ease;
    if (!name.empty()) name[0] = static_cast<char>(std::toupper(static_cast<unsigned char>(name[0])));
    if (name == "OutBack") {
        // This curve takes its overshoot from the style, so it is made here instead of being
        // looked up. With over = 1.7 it gives 0 at t = 0, 1.0875 at t = 0.5 and 1 at t = 1: the
        // value passes its goal and comes back.
        return [over = style.Overshoot](float t) {
            const float u = t - 1;
            return 1 + (over + 1) * u * u * u + over * u * u;
        };
    }
    const ease::Function found = ease::Find(name);
    return found ? found : ease::OutQuad;
}

Vec2 Current(const Node& node, Transition::Effect effect) {
    switch (effect) {
        case Transition::Effect::Squeeze:
            return {node.Squeeze, 0};
        case Transition::Effect::Presence:
            return {node.Presence, 0};
        case Transition::Effect::Drift:
            return node.Drift;
        case Transition::Effect::Fill:
            return {node.Fill, 0};
    }
    return {};
}

// Any field of a widget, as an animation target.
struct FieldOfWidget {
    // The pointer alone does not show whether the node still belongs to the same widget. Get and
    // Set compare the serial first, and on a mismatch Get returns an empty value and Set does
    // nothing.
    Node* Target;
    std::uint32_t Serial, Field;
};
struct FieldNumbers {
    using Value = tween::Floats;

    static Value Get(const FieldOfWidget& field) {
        if (field.Target->Serial != field.Serial) return {};
        const int number = static_cast<int>(field.Field);
        const FieldValue value = canvas::Get(*field.Target, number);
        ColorRef color;
        std::memcpy(&color, value.Bytes.data(), sizeof color);
        // A colour is either given directly or named in the theme. A direct one is unpacked from
        // its bits here, while a named one goes through Shown, which looks it up in the palette.
        const bool isOwnColor = FieldRows()[field.Field].Type == FieldType::Color && !color.IsNamed();
        return isOwnColor ? tween::Pack(Color::FromHex(color.Bits))
                          : Shown(*field.Target, NumbersOf(value, number), field.Field);
    }
    static void Set(FieldOfWidget field, Value value) {
        Node& node = *field.Target;
        if (node.Serial != field.Serial) return;
        const auto& [x, y, z, w] = value.Values;
        const int number = static_cast<int>(field.Field);
        // A slider's fill goes through MoveSlider rather than SetField, so an animated slider
        // takes the runtime's path for moving sliders.
        if (node.Control == ControlKind::Slider && FieldRows()[field.Field].Name == "fill")
            return node.Instance->Runtime->MoveSlider(node, x);
        const FieldType type = FieldRows()[field.Field].Type;
        node.Instance->Runtime->SetField(node, number,
                                         type == FieldType::Color    ? FieldValueOf(ColorRef::Of(Color{x, y, z, w}))
                                         : type == FieldType::Vector ? FieldValueOf(Vec2{x, y})
                                         : type == FieldType::FontSize
                                             ? FieldValueOf(static_cast<std::int16_t>(std::max(x, 1.0f)))
                                             : FieldValueOf(x));
    }

    // Converts a track's numbers to a value, resolving a theme colour in the current palette.
    static Value Shown(const Node& node, const std::vector<float>& numbers, std::uint32_t field) {
        // For a colour field the first number is the reference to a theme colour, so the list must
        // not be empty. Other fields use their numbers directly, up to four.
        if (FieldRows()[field].Type != FieldType::Color) return tween::Listed(numbers, 4);
        return tween::Pack(node.Instance->Runtime->Theme.ColorOf(static_cast<std::uint32_t>(numbers[0])));
    }
};

// Tracks clash when they name the same part and their fields overlap, so a track on a whole vector
// also clashes with one on a single axis of it.
bool AnimateSameField(const Animation& a, const Animation& b) {
    return std::ranges::any_of(a.Tracks, [&](const auto& one) {
        return std::ranges::any_of(b.Tracks, [&](const auto& other) {
            return one.Part == other.Part && Overlap(one.Property.Field, other.Property.Field);
        });
    });
}

}  // namespace

// Binds one track to one node. The end values are resolved now, so a theme colour keeps the
// palette of this moment for as long as the player lives. The extra delay is added to the track's
// own, which staggers children.
void Animations::AddTrack(TweenAnimation& player, const AnimationTrack<AnimatedField>& track, Node& node, float delay) {
    const int field = track.Property.Field;
    const tween::Floats from = FieldNumbers::Shown(node, track.From, field),
                        to = FieldNumbers::Shown(node, track.To, field);
    const FieldOfWidget moved{&node, node.Serial, track.Property.Field};
    const tween::PropertyTarget<FieldNumbers> target(*LifeOf(Widget(&node)), moved);
    TrackTiming timing = track;
    timing.Delay += delay;
    // Absolute tracks run straight between their two ends. Colours do so even when marked
    // relative, as neither adding to nor multiplying a base is applied to them.
    if (!track.Property.IsRelative || FieldRows()[field].Type == FieldType::Color)
        return player.Add(std::move(timing), target, from, to);

    const std::string_view name = FieldRows()[field].Name;
    const bool isFactor = name.starts_with("scale") || name == "alpha" || name == "zoom";
    const auto isSame = [&](const OwnValue& own) { return own.Target.Get() == &node && own.Field == field; };
    auto known = std::ranges::find_if(ownValues, isSame);
    // The first relative track on a field records the field's current value as the base, before
    // its player starts to move it. Later tracks on the same field reuse that entry; reading the
    // field again would take a running motion's offset for part of the base.
    if (known == ownValues.end()) {
        known = ownValues.insert(
            known, {Widget(&node), track.Property.Field, std::make_shared<tween::Floats>(FieldNumbers::Get(moved))});
    }
    // Scales, alpha and zoom multiply the base, other fields add to it: a base alpha of 0.5 with a
    // change of 0.8 shows 0.4, a base position of 10 with a change of 3 shows 13. The base is read
    // through the shared pointer at each call, so an update reaches motions that already run.
    player.Add(std::move(timing), target, [from, to, isFactor, own = known->Value](float way) {
        tween::Floats value = *own;
        for (int i = 0; i < 4; ++i) {
            const float change = Lerp(from.Values[i], to.Values[i], way);
            value.Values[i] = isFactor ? value.Values[i] * change : value.Values[i] + change;
        }
        return value;
    });
}

// Reads the new base back from the node, so it must run after the outside value is written and
// before a motion writes the field again.
void Animations::UpdateOwnValue(Node& node, int field) {
    const FieldRow& changed = FieldRows()[field];
    for (const OwnValue& own : ownValues) {
        if (!Overlap(own.Field, field) || own.Target.Get() != &node) continue;
        const FieldRow& row = FieldRows()[own.Field];
        const tween::Floats now = FieldNumbers::Get({&node, node.Serial, own.Field});
        if (changed.Size < row.Size) {  // one axis alone: the other one is still where the motion has moved it
            // The offset tells the axis: the same offset as the vector means the first number, a
            // larger one the second. If x has base 10 and shows 13, setting y must leave base x at
            // 10, or each such change would add the motion's 3 again.
            const int axis = changed.Offset > row.Offset;
            own.Value->Values[axis] = now.Values[axis];
        } else {
            *own.Value = now;
        }
    }
}

// The field stays at the value it has reached, and Done is dropped without being called.
void Animations::StopTransition(Node& node, Transition::Effect effect) {
    std::erase_if(transitions,
                  [&](const Transition& running) { return running.Target == &node && running.Type == effect; });
}

// Because the start is the value now shown, a press released halfway turns back from there without
// a jump. A transition that is replaced this way does not report its end.
void Animations::StartTransition(Node& node, Transition::Effect effect, Vec2 to, const TransitionStyle& style,
                                 std::function<void()> done, bool isReal) {
    StopTransition(node, effect);
    transitions.push_back({.Target = &node,
                           .Serial = node.Serial,
                           .Type = effect,
                           .From = Current(node, effect),
                           .To = to,
                           .Seconds = style.Seconds,
                           .Ease = EaseOf(style),
                           .IsReal = isReal,
                           .Done = std::move(done)});
}

void Animations::StepTransitions(float scaled, float real) {
    // End callbacks are gathered and run after the loop and the clean-up. One of them may start
    // another transition, and adding to the vector during the loop would invalidate the reference
    // in use.
    std::vector<std::function<void()>> done;
    for (Transition& transition : transitions) {
        Node& node = *transition.Target;
        // The node has passed to another widget or was given back, so the transition is dropped
        // and its callback is not called.
        if (node.Serial != transition.Serial) {
            transition.Target = nullptr;
            continue;
        }
        transition.Elapsed += transition.IsReal ? real : scaled;
        // The small tolerance absorbs rounding in the summed time. A duration of 0 is over on the
        // first step, so the division below is not reached with it, and the last step sets To
        // exactly, whatever the curve returns.
        const bool isOver = transition.Elapsed >= transition.Seconds - 1e-6f;
        const Vec2 value =
            isOver ? transition.To
                   : Lerp(transition.From, transition.To, transition.Ease(transition.Elapsed / transition.Seconds));
        switch (transition.Type) {
            case Transition::Effect::Squeeze:
                node.Squeeze = value.X;
                runtime.RequestRepaint(node);
                break;
            case Transition::Effect::Presence:
                node.Presence = value.X;
                runtime.RequestRepaint(node);
                break;
            case Transition::Effect::Drift:
                node.Drift = value;
                runtime.RequestRepaint(node);
                break;
            case Transition::Effect::Fill:
                runtime.SetFill(node, value.X);
                break;
        }
        if (!isOver) continue;
        transition.Target = nullptr;
        if (transition.Done) done.push_back(std::move(transition.Done));
    }
    std::erase_if(transitions, [](const Transition& transition) { return !transition.Target; });
    for (const auto& call : done) Guarded(logger, "end of a transition", call);
}

// Creates the player when an animation is first used on a widget, and reuses it afterwards.
PlayingAnimation& Animations::Prepare(std::vector<PlayingAnimation>& all, Node& target, const Animation& animation) {
    const Widget widget(&target);
    const auto known = std::ranges::find_if(
        all, [&](const PlayingAnimation& p) { return p.Target == widget && p.Animation == &animation; });
    if (known != all.end()) return *known;

    // Dropping bases of destroyed widgets is harmless to players still holding them, as each
    // shares ownership of its value.
    std::erase_if(ownValues, [](const OwnValue& own) { return !own.Target.Exists(); });
    PlayingAnimation& made = all.emplace_back(widget, &animation, std::make_unique<TweenAnimation>(animation));
    for (const AnimationTrack<AnimatedField>& track : animation.Tracks) {
        Node& part =
            track.Part.empty()
                ? target
                : target.Instance->NodeAt(static_cast<std::uint16_t>(target.Instance->Prototype->FindNode(track.Part)));
        if (track.Property.Step <= 0) {
            AddTrack(*made.Player, track, part, 0);
            continue;
        }
        float delay = 0;
        // With a step of 0.05 the children start at 0, 0.05 and 0.1 seconds. The tracks are bound
        // to the children present now; reusing the player does not look for new ones.
        for (Node* child = part.First(); child; child = child->Next(), delay += track.Property.Step) {
            AddTrack(*made.Player, track, *child, delay);
        }
    }
    for (const AnimationCall& call : animation.Calls) {
        made.Player->AddCall({.Delay = call.Seconds}, [this, widget, &call] { calls.push_back({widget, &call.Call}); });
    }
    return made;
}

// Animations of the same name all start, in template order. Others on this root that share a field
// with one are removed first, and ShowEnd puts their fields at the final values so that nothing
// stays halfway. The same animation already playing keeps its player and is played again.
bool Animations::Play(Instance& instance, std::string_view name) {
    bool isFound = false;
    for (const Animation& animation : instance.Prototype->Animations) {
        if (animation.Name != name) continue;
        isFound = true;
        std::erase_if(animations, [&](const PlayingAnimation& other) {
            const bool givesWay = other.Target == Widget(instance.Root) && other.Animation != &animation &&
                                  AnimateSameField(*other.Animation, animation);
            if (givesWay) other.Player->ShowEnd();
            return givesWay;
        });
        Prepare(animations, *instance.Root, animation).Player->Play();
    }
    return isFound;
}

// The queue is emptied before anything runs, so an operation that queues more leaves it for the
// next step. Calls whose widget is gone are skipped.
void Animations::RunCalls() {
    for (const ReachedCall& call : std::exchange(calls, {})) {
        if (Node* const node = call.Target.Get()) runtime.Run(*node->Instance, *call.Call, {.Widget = call.Target});
    }
}

// Looping animations pause while hidden, because each step repaints the canvas.
void Animations::StepAnimations() {
    std::erase_if(animations, [](const PlayingAnimation& playing) {
        const Node* const node = playing.Target.Get();
        TweenAnimation& player = *playing.Player;
        // An animation that does not loop is removed once it stops, even while hidden, and a later
        // Play builds a new player. Looping ones stay for as long as their widget exists.
        if (!node || player.Settings.End == LoopType::None) return !node || !player.IsPlaying();
        const bool isSeen = IsSeen(*node);
        if (isSeen != player.IsPlaying()) isSeen ? player.Resume() : player.Pause();
        return false;
    });
}

// This only registers the widget, once. StepIdleAnimations reads its motions at each step and
// starts or ends them.
void Animations::UpdateIdleAnimation(Node& node) {
    const Widget widget(&node);
    if (std::ranges::find(idleAnimations, widget, &IdleAnimation::Target) == idleAnimations.end())
        idleAnimations.push_back({widget, 0, {}});
}

void Animations::StepIdleAnimations() {
    std::erase_if(idleAnimations, [](const IdleAnimation& one) { return !one.Target.Exists(); });
    for (IdleAnimation& one : idleAnimations) {
        Node& node = *one.Target.Get();
        const bool isSeen = IsSeen(node);
        // A hidden or disabled widget wants list 0, so becoming visible or enabled again counts as
        // a change and plays its motions anew.
        const std::uint16_t wanted = isSeen && !(node.States & IsDisabled) ? node.Motions : 0;
        if (wanted == one.Motions) continue;
        one.Motions = wanted;
        // The old motions end before the new ones start, since both lists may hold the same motion
        // and Prepare would then return the same player.
        for (const PlayingAnimation& playing : one.Playing)
            isSeen ? playing.Player->Settle() : playing.Player->ShowStart();
        for (const Animation* motion : runtime.Templates->MotionsOf(wanted))
            Prepare(one.Playing, node, *motion).Player->Play();
    }
}

// Coasts with friction, or springs back from beyond an end. Returns false once at rest.
static bool RollOn(float& offset, float& speed, float most, float seconds) {
    constexpr float Friction = 2.6f, Return = 14, Still = 6;
    const float inside = std::clamp(offset, 0.0f, most);
    if (offset == inside) {
        offset += speed * seconds;
        speed *= std::exp(-seconds * Friction);
        if (std::abs(speed) >= Still) return true;
    } else {
        speed *= std::exp(-seconds * Return * 2);
        offset = inside + (offset + speed * seconds - inside) * std::exp(-seconds * Return);
        if (std::abs(offset - inside) >= 0.5f) return true;
        offset = inside;
    }
    speed = 0;
    return false;
}

void Animations::StepScrolling(float seconds) {
    std::erase_if(rolling, [&](const Widget& widget) {
        Node* const node = widget.Get();
        if (!node) return true;
        Scrolling& scroll = *node->Scroll;
        Vec2 offset = scroll.Offset;
        // A held list stays registered but is not moved here. The scroll bar's remaining time runs
        // down only after both axes have come to rest.
        if (!scroll.IsHeld) {
            const Vec2 range = ScrollRange(*node);
            const bool rollsX = RollOn(offset.X, scroll.Speed.X, range.X, seconds);
            const bool rollsY = RollOn(offset.Y, scroll.Speed.Y, range.Y, seconds);
            scroll.IsRolling = rollsX || rollsY;
            if (!scroll.IsRolling && scroll.BarSecondsLeft > 0) {
                scroll.BarSecondsLeft -= seconds;
                runtime.RequestRepaint(*node);
            }
        }
        // IsStepped mirrors membership in `rolling`: Roll relies on it to add a list just once,
        // and the list leaves when it turns false.
        scroll.IsStepped = scroll.IsHeld || scroll.IsRolling || scroll.BarSecondsLeft > 0;
        runtime.ScrollTo(*node, offset);
        return !scroll.IsStepped;
    });
}

void Animations::Roll(Node& list) {
    list.Scroll->IsRolling = true;
    if (!std::exchange(list.Scroll->IsStepped, true)) rolling.push_back(Widget(&list));
}

// Pending end callbacks and operations are dropped without running. `rolling` is kept: emptying it
// would leave IsStepped set on its lists, and Roll would not add them again.
void Animations::Clear() {
    transitions.clear();
    animations.clear();
    calls.clear();
    idleAnimations.clear();
    ownValues.clear();
}

// Scrolling gets real time, so it goes on while scaled time stands still. Operations queued by the
// players run before finished players are removed.
void Animations::Step(float scaled, float real) {
    StepTransitions(scaled, real);
    RunCalls();
    StepAnimations();
    StepIdleAnimations();
    StepScrolling(real);
}

}  // namespace canvas
