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

std::function<float(float)> EaseOf(const TransitionStyle& style) {
    std::string name = style.Ease;
    if (!name.empty()) name[0] = static_cast<char>(std::toupper(static_cast<unsigned char>(name[0])));
    if (name == "OutBack") {
        return [over = style.Overshoot](float t) {
            const float u = t - 1;
            return 1 + (over + 1) * u * u * u + over * u * u;
        };
    }
    const ease::Function found = ease::Find(name);
    return found ? found : ease::OutQuad;
}

Vec2 Current(const Node& node, Transition::Of what) {
    switch (what) {
        case Transition::Of::Squeeze:
            return {node.Squeeze, 0};
        case Transition::Of::Presence:
            return {node.Presence, 0};
        case Transition::Of::Drift:
            return node.Drift;
        case Transition::Of::Fill:
            return {node.Fill, 0};
    }
    return {};
}

// Any field of a widget, as an animation target.
struct FieldOfWidget {
    Node* What;
    std::uint32_t Serial, Field;
};
struct FieldNumbers {
    using Value = tween::Floats;

    static Value Get(const FieldOfWidget& field) {
        if (field.What->Serial != field.Serial) return {};
        const int number = static_cast<int>(field.Field);
        const Setting setting = canvas::Get(*field.What, number);
        Tone tone;
        std::memcpy(&tone, setting.Bytes.data(), sizeof tone);
        const bool isOwnColor = FieldRows()[field.Field].Is == Form::Color && !tone.IsNamed();
        return isOwnColor ? tween::Pack(Color::FromHex(tone.Bits))
                          : Shown(*field.What, NumbersOf(setting, number), field.Field);
    }
    static void Set(FieldOfWidget field, Value value) {
        Node& node = *field.What;
        if (node.Serial != field.Serial) return;
        const auto& [x, y, z, w] = value.Of;
        const int number = static_cast<int>(field.Field);
        if (node.Used == Use::Drag && FieldRows()[field.Field].Name == "fill") return node.In->Of->MoveSlider(node, x);
        const Form form = FieldRows()[field.Field].Is;
        node.In->Of->SetField(node, number,
                              form == Form::Color     ? SettingOf(Tone::Of(Color{x, y, z, w}))
                              : form == Form::Vector  ? SettingOf(Vec2{x, y})
                              : form == Form::Letters ? SettingOf(static_cast<std::int16_t>(std::max(x, 1.0f)))
                                                      : SettingOf(x));
    }

    // Converts a track's numbers to a value, resolving a theme colour in the current palette.
    static Value Shown(const Node& node, const std::vector<float>& numbers, std::uint32_t field) {
        if (FieldRows()[field].Is != Form::Color) return tween::Listed(numbers, 4);
        return tween::Pack(node.In->Of->Look.ColorOf(static_cast<std::uint32_t>(numbers[0])));
    }
};

bool MoveTheSame(const Animation& a, const Animation& b) {
    return std::ranges::any_of(a.Tracks, [&](const auto& one) {
        return std::ranges::any_of(b.Tracks, [&](const auto& other) {
            return one.Part == other.Part && Overlap(one.Shows.Field, other.Shows.Field);
        });
    });
}

}  // namespace

void Animations::AddTrack(TweenAnimation& player, const AnimationTrack<MovedField>& track, Node& node, float delay) {
    const int field = track.Shows.Field;
    tween::Floats from = FieldNumbers::Shown(node, track.From, field), to = FieldNumbers::Shown(node, track.To, field);
    Scope* const life = LifeOf(Widget(&node));
    const FieldOfWidget moved{&node, node.Serial, track.Shows.Field};
    if (track.Shows.IsBeside && FieldRows()[field].Is != Form::Color) {
        const std::string_view name = FieldRows()[field].Name;
        const bool isFactor = name.starts_with("scale") || name == "alpha" || name == "zoom";
        const auto isSame = [&](const BaseValue& p) { return p.On.Get() == &node && p.Field == field; };
        auto known = std::ranges::find_if(baseValues, isSame);
        if (known == baseValues.end()) {
            known = baseValues.insert(known, {Widget(&node), track.Shows.Field, FieldNumbers::Get(moved)});
        }
        const tween::Floats own = known->Is;
        for (tween::Floats* value : {&from, &to}) {
            for (int i = 0; i < 4; ++i) value->Of[i] = isFactor ? value->Of[i] * own.Of[i] : value->Of[i] + own.Of[i];
        }
    }
    TrackTiming timing = track;
    timing.Delay += delay;
    player.Add(std::move(timing),
               tween::Target{life, life, &tween::PropertyOf<FieldNumbers>, tween::Held::Of<FieldOfWidget>(moved)}, from,
               to);
}

void Animations::Stop(Node& node, Transition::Of what) {
    std::erase_if(transitions,
                  [&](const Transition& running) { return running.What == &node && running.Moves == what; });
}

void Animations::Move(Node& node, Transition::Of what, Vec2 to, const TransitionStyle& as, std::function<void()> done,
                      bool isReal) {
    Stop(node, what);
    transitions.push_back({.What = &node,
                           .Serial = node.Serial,
                           .Moves = what,
                           .From = Current(node, what),
                           .To = to,
                           .Seconds = as.Seconds,
                           .Ease = EaseOf(as),
                           .IsReal = isReal,
                           .Done = std::move(done)});
}

void Animations::StepAll(float scaled, float real) {
    std::vector<std::function<void()>> done;
    for (Transition& transition : transitions) {
        Node& node = *transition.What;
        if (node.Serial != transition.Serial) {
            transition.What = nullptr;
            continue;
        }
        transition.At += transition.IsReal ? real : scaled;
        const bool isOver = transition.At >= transition.Seconds - 1e-6f;
        const Vec2 value =
            isOver ? transition.To
                   : Lerp(transition.From, transition.To, transition.Ease(transition.At / transition.Seconds));
        switch (transition.Moves) {
            case Transition::Of::Squeeze:
                node.Squeeze = value.X;
                runtime.Changed(node);
                break;
            case Transition::Of::Presence:
                node.Presence = value.X;
                runtime.Changed(node);
                break;
            case Transition::Of::Drift:
                node.Drift = value;
                runtime.Changed(node);
                break;
            case Transition::Of::Fill:
                runtime.SetFill(node, value.X);
                break;
        }
        if (!isOver) continue;
        transition.What = nullptr;
        if (transition.Done) done.push_back(std::move(transition.Done));
    }
    std::erase_if(transitions, [](const Transition& transition) { return !transition.What; });
    for (const auto& call : done) Guarded(logger, "end of a transition", call);
}

// Creates the player when an animation is first used on a widget, and reuses it afterwards.
Playing& Animations::Prepare(std::vector<Playing>& all, Node& on, const Animation& animation) {
    const Widget widget(&on);
    const auto known =
        std::ranges::find_if(all, [&](const Playing& p) { return p.On == widget && p.What == &animation; });
    if (known != all.end()) return *known;

    std::erase_if(baseValues, [](const BaseValue& place) { return !place.On.Exists(); });
    Playing& made = all.emplace_back(widget, &animation, std::make_unique<TweenAnimation>(animation));
    for (const AnimationTrack<MovedField>& track : animation.Tracks) {
        Node& part = track.Part.empty() ? on : on.In->At(static_cast<std::uint16_t>(on.In->Made->FindNode(track.Part)));
        if (track.Shows.Step <= 0) {
            AddTrack(*made.Player, track, part, 0);
            continue;
        }
        float delay = 0;
        for (Node* child = part.First(); child; child = child->Next(), delay += track.Shows.Step) {
            AddTrack(*made.Player, track, *child, delay);
        }
    }
    for (const AnimationCall& call : animation.Calls) {
        made.Player->AddCall({.Delay = call.At}, [this, widget, &call] { calls.push_back({widget, &call.Does}); });
    }
    return made;
}

void Animations::Play(Instance& instance, std::string_view name) {
    for (const Animation& animation : instance.Made->Animations) {
        if (animation.Name != name) continue;
        std::erase_if(animations, [&](const Playing& other) {
            const bool givesWay =
                other.On == Widget(instance.Root) && other.What != &animation && MoveTheSame(*other.What, animation);
            if (givesWay) other.Player->ShowEnd();
            return givesWay;
        });
        Prepare(animations, *instance.Root, animation).Player->Play();
    }
}

void Animations::RunCalls() {
    for (const ReachedCall& call : std::exchange(calls, {})) {
        if (Node* const node = call.On.Get()) runtime.Run(*node->In, *call.Does, {.By = call.On});
    }
}

// Looping animations pause while hidden, because each step repaints the canvas.
void Animations::StepAnimations() {
    std::erase_if(animations, [](const Playing& playing) {
        const Node* const node = playing.On.Get();
        TweenAnimation& player = *playing.Player;
        if (!node || player.Settings.End == LoopType::None) return !node || !player.IsPlaying();
        const bool isSeen = IsSeen(*node);
        if (isSeen != player.IsPlaying()) isSeen ? player.Resume() : player.Pause();
        return false;
    });
}

void Animations::UpdateIdleAnimation(Node& node) {
    const Widget widget(&node);
    if (std::ranges::find(idleAnimations, widget, &IdleAnimation::On) == idleAnimations.end())
        idleAnimations.push_back({widget, 0, {}});
}

void Animations::StepIdleAnimations() {
    std::erase_if(idleAnimations, [](const IdleAnimation& one) { return !one.On.Exists(); });
    for (IdleAnimation& one : idleAnimations) {
        Node& node = *one.On.Get();
        const bool isSeen = IsSeen(node);
        const std::uint16_t wanted = isSeen && !(node.States & IsDisabled) ? node.Moves : 0;
        if (wanted == one.Moves) continue;
        one.Moves = wanted;
        for (const Playing& playing : one.All) isSeen ? playing.Player->Settle() : playing.Player->ShowStart();
        for (const Animation* motion : runtime.Templates->MovesOf(wanted))
            Prepare(one.All, node, *motion).Player->Play();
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
        if (!scroll.IsHeld) {
            const Vec2 range = ScrollRange(*node);
            const bool rollsX = RollOn(offset.X, scroll.Speed.X, range.X, seconds);
            const bool rollsY = RollOn(offset.Y, scroll.Speed.Y, range.Y, seconds);
            scroll.IsRolling = rollsX || rollsY;
            if (!scroll.IsRolling && scroll.BarFor > 0) {
                scroll.BarFor -= seconds;
                runtime.Changed(*node);
            }
        }
        scroll.IsStepped = scroll.IsHeld || scroll.IsRolling || scroll.BarFor > 0;
        runtime.Scroll(*node, offset);
        return !scroll.IsStepped;
    });
}

void Animations::Roll(Node& list) {
    list.Scroll->IsRolling = true;
    if (!std::exchange(list.Scroll->IsStepped, true)) rolling.push_back(Widget(&list));
}

void Animations::Clear() {
    transitions.clear();
    animations.clear();
    calls.clear();
    idleAnimations.clear();
    baseValues.clear();
}

void Animations::Step(float scaled, float real) {
    StepAll(scaled, real);
    RunCalls();
    StepAnimations();
    StepIdleAnimations();
    StepScrolling(real);
}

}  // namespace canvas
