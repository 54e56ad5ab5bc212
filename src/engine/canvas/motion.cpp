// What moves by itself: presses, popups that spring up, bars that fill, lists that roll on, the dimmer, "animate".
#include <algorithm>
#include <cctype>
#include <cmath>

#include "base/clock.h"
#include "base/log.h"
#include "engine/canvas/runtime.h"
#include "engine/tween/ease.h"

namespace canvas {

static Logger logger{"Canvas"};

namespace {

std::function<float(float)> EaseOf(const ThemeMotion& motion) {
    std::string name = motion.Ease;
    if (!name.empty()) name[0] = static_cast<char>(std::toupper(static_cast<unsigned char>(name[0])));
    if (name == "OutBack") {
        return [over = motion.Overshoot](float t) {
            const float u = t - 1;
            return 1 + (over + 1) * u * u * u + over * u * u;
        };
    }
    const ease::Function found = ease::Find(name);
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

// Where a root stands beside its place.
Vec2 DriftFor(const Node& root, Pose pose, float width) {
    if (!root.Slides || pose == Pose::Shown) return {};
    return {pose == Pose::Away ? width : -width, 0};
}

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
    const float t = EaseOf({.Ease = track.Ease})((at - last.At) / (next->At - last.At));
    return Lerp(numberOf(last), numberOf(*next), t);
}

}  // namespace

void Runtime::Stop(Node& node, Motion::Of what) {
    std::erase_if(Motions, [&](const Motion& motion) { return motion.What == &node && motion.Moves == what; });
}

void Runtime::Move(Node& node, Motion::Of what, Vec2 to, const ThemeMotion& as, std::function<void()> done,
                   bool isReal) {
    Stop(node, what);
    Motions.push_back({.What = &node,
                       .Serial = node.Serial,
                       .Moves = what,
                       .From = Current(node, what),
                       .To = to,
                       .Seconds = as.Seconds,
                       .Ease = EaseOf(as),
                       .IsReal = isReal,
                       .Done = std::move(done)});
}

void Runtime::StepMotions(float scaled, float real) {
    std::vector<std::function<void()>> done;
    for (Motion& motion : Motions) {
        Node& node = *motion.What;
        if (node.Serial != motion.Serial) {
            motion.What = nullptr;
            continue;
        }
        motion.At += motion.IsReal ? real : scaled;
        const bool isOver = motion.At >= motion.Seconds - 1e-6f;
        const Vec2 value = isOver ? motion.To : Lerp(motion.From, motion.To, motion.Ease(motion.At / motion.Seconds));
        switch (motion.Moves) {
            case Motion::Of::Squeeze:
                node.Squeeze = value.X, Changed(node);
                break;
            case Motion::Of::Drift:
                node.Drift = value, Changed(node);
                break;
            case Motion::Of::Fill:
                SetFill(node, value.X);
                break;
        }
        if (!isOver) continue;
        motion.What = nullptr;
        if (motion.Done) done.push_back(std::move(motion.Done));
    }
    std::erase_if(Motions, [](const Motion& motion) { return !motion.What; });
    for (const auto& call : done) Guarded(logger, "end of a motion", call);
}

// --- coming and going

void Runtime::TakePose(View& view, Pose pose, std::function<void()> done, bool animated) {
    Node* const root = view.root.Get();
    if (!root) return;
    const Pose before = std::exchange(view.pose, pose);
    const int move = ++view.moves;
    view.isMoving = true;
    const float width = root->In->On->Size.X;
    if (pose == Pose::Shown) {
        if (!root->Shown && root->Pops) root->Squeeze = Look.MotionOf("popupIn").FromScale;
        if (!root->Shown) root->Drift = DriftFor(*root, before, width);
        SetShown(*root, true);
        if (before == Pose::Away) Play(view.Mine(), {});
    }
    if (animated && before != pose) Sound(*root, pose == Pose::Shown ? 0 : 1);

    const auto arrive = [this, &view, handle = view.root, move, done = std::move(done)] {
        Node* const at = handle.Get();
        if (!at || view.moves != move) return;
        view.isMoving = false;
        if (view.pose != Pose::Shown) SetShown(*at, false);
        if (done) done();
    };
    ThemeMotion motion =
        root->Slides ? Look.MotionOf("screenSlide") : Look.MotionOf(pose == Pose::Shown ? "popupIn" : "popupOut");
    if (!animated || !(root->Pops || root->Slides)) motion.Seconds = 0;
    if (root->Slides) {
        Move(*root, Motion::Of::Drift, DriftFor(*root, pose, width), motion, arrive, view.UsesRealTime);
    } else {
        const float scale = root->Pops && pose != Pose::Shown ? motion.ToScale : 1;
        Move(*root, Motion::Of::Squeeze, {scale, 0}, motion, arrive, view.UsesRealTime);
    }
}

void Runtime::DragPose(View& view, Pose from, Pose to, float way) {
    Node* const root = view.root.Get();
    if (!root || !root->Slides) return;
    ++view.moves;
    view.isMoving = true;
    Stop(*root, Motion::Of::Drift);
    SetShown(*root, true);
    const float width = root->In->On->Size.X;
    root->Drift = Lerp(DriftFor(*root, from, width), DriftFor(*root, to, width), std::clamp(way, 0.0f, 1.0f));
    Changed(*root);
}

// Behind the topmost popup that wants it; while that goes, it fades where it was.
void Runtime::StepDimmer(Sheet& sheet, float seconds) {
    Node* under = nullptr;
    for (Node* root = sheet.Ground.Root->First(); root; root = root->Next()) {
        if (root->Dims && root->TakesRoom() && root->In->Code->CurrentPose() == Pose::Shown) under = root;
    }
    if (under) sheet.DimmerUnder = Widget(under);
    const float target = under ? 1 : 0;
    if (sheet.Dimmer == target) return;
    const float step = seconds / std::max(Look.MotionOf("dimmer").Seconds, 0.01f);
    sheet.Dimmer = target > sheet.Dimmer ? std::min(sheet.Dimmer + step, 1.0f) : std::max(sheet.Dimmer - step, 0.0f);
    sheet.IsDirty = true;
}

// --- animate

void Runtime::Play(Instance& instance, std::string_view name) {
    for (const Animation& animation : instance.Made->Animations) {
        if (animation.Name != name) continue;
        std::erase_if(Animations,
                      [&](const Playing& playing) { return playing.What == &animation && playing.In == &instance; });
        Animations.push_back({&instance, &animation, 0});
    }
}

void Runtime::StepAnimations(float seconds) {
    for (Playing& playing : Animations) {
        for (const Animation::Track& track : playing.What->Tracks) {
            Vec2 value{ValueAt(track, playing.At, 0), 0};
            const bool isPair = FieldRows()[track.Field].Is == Form::Vector;
            if (isPair) value.Y = ValueAt(track, playing.At, 1);
            SetField(playing.In->At(track.Node), track.Field, isPair ? SettingOf(value) : SettingOf(value.X));
        }
        const bool isOver = playing.At >= playing.What->Seconds;
        playing.At += seconds;
        if (isOver && playing.What->Repeats) {
            playing.At = std::fmod(playing.At, std::max(playing.What->Seconds, 0.01f));
        } else if (isOver) {
            playing.What = nullptr;
        }
    }
    std::erase_if(Animations, [](const Playing& playing) { return !playing.What; });
}

// --- lists that roll

Vec2 ScrollRange(const Node& node) {
    if (!node.Scroll) return {};
    return {std::max(node.Scroll->Content.X - node.Width, 0.0f), std::max(node.Scroll->Content.Y - node.Height, 0.0f)};
}

void Runtime::Scroll(Node& node, Vec2 offset) {
    if (!node.Scroll || node.Scroll->Offset == offset) return;
    node.Scroll->Offset = offset;
    Changed(node);
    node.Scroll->Moved.Raise();
}

// Rolls on and slows down; beyond an end it comes back. False once it lies still.
static bool Roll(float& offset, float& speed, float most, float seconds) {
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

void Runtime::StepScrolling(float seconds) {
    // Who listens may start and stop lists.
    std::swap(Rolling, rolled);
    for (const Widget& widget : rolled) {
        Node* const node = widget.Get();
        if (!node) continue;
        Scrolling& scroll = *node->Scroll;
        Vec2 offset = scroll.Offset;
        if (!scroll.IsHeld) {
            const Vec2 range = ScrollRange(*node);
            const bool rollsX = Roll(offset.X, scroll.Speed.X, range.X, seconds);
            const bool rollsY = Roll(offset.Y, scroll.Speed.Y, range.Y, seconds);
            scroll.IsRolling = rollsX || rollsY;
        }
        if (scroll.IsRolling) Rolling.push_back(widget);
        Scroll(*node, offset);
    }
    rolled.clear();
}

void Runtime::Step() {
    const float scaled = Time.Delta(), real = std::min(Time.UnscaledDelta(), 0.1f);
    StepFingers(real);
    StepMotions(scaled, real);
    StepAnimations(scaled);
    StepScrolling(real);
    for (Sheet* sheet : Sheets) StepDimmer(*sheet, real);
}

}  // namespace canvas
