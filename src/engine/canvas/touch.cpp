// Fingers on the interface: one test for what lies under them, presses and clicks, lists that follow, text fields.
#include <algorithm>
#include <cmath>
#include <utility>

#include "base/log.h"
#include "engine/canvas/effects.h"
#include "engine/canvas/runtime.h"

namespace canvas {

static Logger logger{"Canvas"};

namespace {

constexpr float DragBegins = 10;  // units
constexpr float LeastTouch = 96;  // units: what is smaller is as easy to hit

Node* Around(Node* node, auto&& fits) {
    while (node && !fits(*node)) node = node->Parent();
    return node;
}

// A place in the parent's box as one in its own, from the upper left corner, as it is drawn.
Vec2 Inward(const Node& node, Vec2 place) {
    const Vec2 drawn = node.Shift + node.Drift;
    Vec2 local = place - Vec2{node.Left + drawn.X, node.Top - drawn.Y};
    const Vec2 scale = node.Scale * node.Squeeze;
    if (scale == Vec2{1, 1} && node.Turn == 0) return local;
    const Vec2 centre{node.Width / 2, node.Height / 2};
    if (scale.X == 0 || scale.Y == 0) return {-1e6f, -1e6f};
    const Vec2 up{local.X - centre.X, centre.Y - local.Y};
    const Vec2 plain = Affine::Placed({}, node.Turn, scale).Inverse() * up;
    return {centre.X + plain.X, centre.Y - plain.Y};
}

bool Catches(const Node& node) {
    const bool isSurface = node.Arranged != Arrange::Leaf && (node.Picture || node.Tint.IsSet());
    return node.Catches || node.Heard || node.Used != Use::None || node.Scrolls || isSurface;
}

// Calls for all that catch at the place, the topmost first, until one answers true.
bool Walk(Node& node, Vec2 place, const std::function<bool(Node&)>& take) {
    if (!node.TakesRoom() || node.Empty || node.Ghost) return false;
    const Vec2 local = Inward(node, place);
    const bool isInside = local.X >= 0 && local.Y >= 0 && local.X <= node.Width && local.Y <= node.Height;
    if (!node.Scroll || isInside) {
        const Vec2 content = node.Scroll ? local + node.Scroll->Offset : local;
        for (Node* child = node.Last(); child; child = child->Previous()) {
            if (Walk(*child, content, take)) return true;
        }
    }
    if (!Catches(node)) return false;
    if (node.Special && node.Special->Hole) {
        const Vec2 units = BoundsOf(node).Min + Vec2{local.X, node.Height - local.Y};
        if (node.Special->Hole->Contains(units)) return false;
    }
    const bool isSmall = node.Used != Use::None;
    const float roomX = isSmall ? std::max((LeastTouch - node.Width) / 2, 0.0f) : 0;
    const float roomY = isSmall ? std::max((LeastTouch - node.Height) / 2, 0.0f) : 0;
    const bool isHit =
        local.X >= -roomX && local.Y >= -roomY && local.X <= node.Width + roomX && local.Y <= node.Height + roomY;
    return isHit && take(node);
}

}  // namespace

// --- what lies there

bool WalkSheet(Sheet& sheet, Vec2 units, const std::function<bool(Node&)>& take) {
    const Vec2 place{units.X, sheet.Size.Y - units.Y};
    Node* const dimmed = sheet.Dimmer > 0 ? sheet.DimmerUnder.Get() : nullptr;
    for (Node* root = sheet.Ground.Root->Last(); root; root = root->Previous()) {
        if (Walk(*root, place, take)) return true;
        if (root == dimmed && root->TakesRoom()) return take(*root);  // the dimmer lies over all the rest
    }
    return false;
}

Node* Runtime::HitTest(Vec2 pixels, Sheet** sheet) {
    Node* hit = nullptr;
    for (auto it = Sheets.rbegin(); it != Sheets.rend() && !hit; ++it) {
        if (!(*it)->Owner.Settings().TakesInput) continue;
        WalkSheet(**it, (*it)->Owner.FromScreen(pixels), [&](Node& node) { return hit = &node, true; });
        if (hit && sheet) *sheet = *it;
    }
    return hit;
}

std::vector<Node*> Runtime::AllAt(Vec2 pixels) {
    std::vector<Node*> all;
    for (auto it = Sheets.rbegin(); it != Sheets.rend(); ++it) {
        if (!(*it)->Owner.Settings().TakesInput) continue;
        WalkSheet(**it, (*it)->Owner.FromScreen(pixels), [&](Node& node) { return all.push_back(&node), false; });
    }
    return all;
}

// Views can be used once they have arrived.
bool Runtime::TakesInput(const Node& node) const {
    for (const Instance* in = node.In; in; in = in->Outer) {
        if (in->Code && !in->Code->TakesInput()) return false;
    }
    return true;
}

// --- listeners

Hearing* Runtime::HearingOf(const Node& node) const {
    const auto found =
        std::find_if(Hearings.begin(), Hearings.end(), [&](const auto& h) { return h->What.Get() == &node; });
    return found == Hearings.end() ? nullptr : found->get();
}

Hearing& Runtime::Hear(Node& node) {
    if (Hearing* known = HearingOf(node)) return *known;
    std::erase_if(Hearings, [](const auto& hearing) { return !hearing->What.Exists(); });
    Hearings.push_back(std::make_unique<Hearing>());
    Hearings.back()->What = Widget(&node);
    return *Hearings.back();
}

void Runtime::Tell(Node& node, const Touching& touching) {
    if (node.Heard) Hear(node).Touched.Raise(touching);
}

void Runtime::Sound(const Node& node, int event) {
    const std::string& name = Templates->SoundName(node.Sounds, event);
    if (!name.empty() && Owner.OnSound) Guarded(logger, name, [&] { Owner.OnSound(name); });
}

// --- fingers

void Runtime::SetPressed(Node& node, bool pressed) {
    if (pressed == ((node.States & IsPressed) != 0)) return;
    node.In->SetStates(node, static_cast<std::uint8_t>(node.States ^ IsPressed));
    if (node.Used != Use::Press && node.Used != Use::Choose) return;
    const ThemeMotion motion = Look.MotionOf(pressed ? "press" : "release");
    Move(node, Motion::Of::Squeeze, {pressed ? motion.Scale : 1, 0}, motion);
}

bool Runtime::Press(int id, Vec2 at) {
    Lift(id, at, false);
    CloseTip();
    const auto isUsed = [](const Node& node) { return node.Used != Use::None || node.Heard; };
    if (Writing.Exists() && Around(HitTest(at), isUsed) != Writing.Get()) StopWriting();
    Node* const hit = HitTest(at);
    if (!hit) return false;

    const auto finger = std::make_shared<Finger>(Finger{.Id = id, .Start = at, .At = at, .Hit = Widget(hit)});
    Fingers.push_back(finger);
    for (Node* node = hit; node; node = node->Parent()) {
        if (!node->Scroll) continue;
        node->Scroll->IsHeld = true, node->Scroll->Speed = {};
        finger->Held.push_back(Widget(node));
    }
    Node* const used = Around(hit, isUsed);
    if (!used || !TakesInput(*used)) return true;
    if (used->States & IsDisabled) {
        Sound(*used, 2);
        return true;
    }
    finger->Pressed = Widget(used), finger->IsOver = true;
    Sound(*used, 0);
    SetPressed(*used, true);
    if (used->Used == Use::Drag) return DragFill(*used, at), true;
    Tell(*used, {.Is = Touching::Step::Down, .Finger = id, .At = used->In->On->Owner.FromScreen(at)});
    return true;
}

std::shared_ptr<Finger> Runtime::FingerWith(int id) const {
    const auto found =
        std::find_if(Fingers.begin(), Fingers.end(), [&](const auto& finger) { return finger->Id == id; });
    return found == Fingers.end() ? nullptr : *found;
}

void Runtime::MoveFinger(int id, Vec2 at) {
    const std::shared_ptr<Finger> finger = FingerWith(id);
    if (!finger || !finger->Hit.Exists()) return;
    const Canvas& canvas = finger->Hit.Get()->In->On->Owner;
    const Vec2 units = canvas.FromScreen(at), moved = units - canvas.FromScreen(finger->At);
    finger->At = at;

    Node* const pressed = finger->Pressed.Get();
    if (pressed && pressed->Used == Use::Drag) return DragFill(*pressed, at);
    const Vec2 all = units - canvas.FromScreen(finger->Start);
    if (!finger->IsDragging && Length(all) > DragBegins) BeginDrag(*finger, units, all);
    if (Node* const dragged = finger->Dragged.Get()) {
        if (dragged->Heard)
            return Tell(*dragged, {.Is = Touching::Step::Drag, .Finger = id, .At = units, .Moved = moved});
        return Pull(*finger, *dragged, moved);
    }
    if (!pressed) return;
    const bool isOver = BoundsOf(*pressed).Grown(24).Contains(units);
    if (std::exchange(finger->IsOver, isOver) == isOver) return;
    SetPressed(*pressed, isOver);
    if (!isOver) Tell(*pressed, {.Is = Touching::Step::Exit, .Finger = id, .At = units});
}

// The nearest list that scrolls in this direction takes the finger, or code that listens to all of it.
void Runtime::BeginDrag(Finger& finger, Vec2 units, Vec2 moved) {
    finger.IsDragging = true;
    const bool isAcross = std::abs(moved.X) > std::abs(moved.Y);
    Node* const taker = Around(finger.Hit.Get(), [&](const Node& node) {
        const Vec2 range = ScrollRange(node);
        return node.Heard || (isAcross ? range.X : range.Y) > 0;
    });
    if (!taker) return;
    finger.Dragged = Widget(taker);
    Tell(*taker, {.Is = Touching::Step::BeginDrag, .Finger = finger.Id, .At = units});
    // Who drags a list does not mean the button on it.
    Node* const pressed = finger.Pressed.Get();
    if (!pressed || pressed == taker) return;
    finger.Pressed = {};
    SetPressed(*pressed, false);
    Tell(*pressed, {.Is = Touching::Step::Up, .Finger = finger.Id, .At = units});
}

void Runtime::Pull(Finger& finger, Node& list, Vec2 moved) {
    const Vec2 range = ScrollRange(list), offset = list.Scroll->Offset, by{-moved.X, moved.Y};
    // Beyond an end it follows more and more reluctantly.
    const auto pull = [](float from, float way, float most) {
        const bool isBeyond = from < 0 || from > most;
        return most > 0 ? from + way * (isBeyond ? 0.4f : 1.0f) : 0;
    };
    finger.Moved += by;
    Scroll(list, {pull(offset.X, by.X, range.X), pull(offset.Y, by.Y, range.Y)});
}

void Runtime::Lift(int id, Vec2 at, bool isClick) {
    const std::shared_ptr<Finger> finger = FingerWith(id);
    if (!finger) return;
    std::erase(Fingers, finger);
    for (const Widget& held : finger->Held) {
        Node* const node = held.Get();
        if (!node) continue;
        node->Scroll->IsHeld = false;
        if (held == finger->Dragged) node->Scroll->Speed = finger->Speed;
        if (!std::exchange(node->Scroll->IsRolling, true)) Rolling.push_back(held);
    }
    if (Node* const pressed = finger->Pressed.Get()) {
        const Vec2 units = pressed->In->On->Owner.FromScreen(at);
        SetPressed(*pressed, false);
        Tell(*pressed, {.Is = Touching::Step::Up, .Finger = id, .At = units});
        const bool isUsable = finger->Pressed.Exists() && !(pressed->States & IsDisabled) && TakesInput(*pressed);
        if (isClick && finger->IsOver && isUsable) {
            Sound(*pressed, 1);
            Tell(*pressed, {.Is = Touching::Step::Click, .Finger = id, .At = units});
            if (finger->Pressed.Exists()) Click(*pressed);
        }
    }
    if (Node* const dragged = finger->Dragged.Get()) {
        Tell(*dragged, {.Is = Touching::Step::EndDrag, .Finger = id, .At = dragged->In->On->Owner.FromScreen(at)});
    }
}

// How fast a list goes on when it is let go: what the finger did lately.
void Runtime::StepFingers(float seconds) {
    if (seconds <= 0) return;
    for (const auto& finger : Fingers) {
        finger->Speed = Lerp(finger->Speed, finger->Moved / seconds, 0.5f);
        finger->Moved = {};
    }
}

bool Runtime::Wheel(Vec2 at, Vec2 notches) {
    constexpr float UnitsPerNotch = 120;
    Node* const hit = HitTest(at);
    Node* const taker = Around(hit, [&](const Node& node) { return node.Heard || ScrollRange(node) != Vec2{}; });
    if (!taker) return hit != nullptr;
    if (taker->Heard) {
        Tell(*taker, {.Is = Touching::Step::Wheel, .At = taker->In->On->Owner.FromScreen(at), .Moved = notches});
        return true;
    }
    // A list that lies across follows the wheel, too.
    const Vec2 range = ScrollRange(*taker), offset = taker->Scroll->Offset;
    const float across = range.Y > 0 ? -notches.X : -notches.X - notches.Y;
    taker->Scroll->Speed = {};
    Scroll(*taker, {std::clamp(offset.X + across * UnitsPerNotch, 0.0f, range.X),
                    std::clamp(offset.Y - notches.Y * UnitsPerNotch, 0.0f, range.Y)});
    return true;
}

void Runtime::DragFill(Node& node, Vec2 pixels) {
    const Rect bounds = BoundsOf(node);
    const float left = bounds.Min.X + static_cast<float>(node.Pad[0]),
                right = bounds.Max.X - static_cast<float>(node.Pad[2]);
    const float fill =
        std::clamp((node.In->On->Owner.FromScreen(pixels).X - left) / std::max(right - left, 1.0f), 0.0f, 1.0f);
    if (fill == node.Fill) return;
    SetFill(node, fill);
    const Widget widget(&node);
    TakeValue(node, ToShown(fill));
    if (widget.Exists()) Run(node, {.By = widget, .Number = fill});
}

// --- what a click does

void Runtime::Click(Node& node) {
    const Widget widget(&node);
    switch (node.Used) {
        case Use::Switch: {
            const bool on = !(node.States & IsOn);
            SetOn(node, on);
            TakeValue(node, ToShown(on));
            if (widget.Exists()) Run(node, {.By = widget, .On = on});
            break;
        }
        case Use::Choose:
            if (node.States & IsOn) return;
            // A tab without a page opens something else and does not stay on.
            if (std::any_of(node.In->Made->Pages.begin(), node.In->Made->Pages.end(),
                            [&](const auto& page) { return page.first == node.Number; })) {
                Choose(node);
            }
            if (widget.Exists()) Run(node, {.By = widget, .On = true});
            break;
        case Use::Write:
            StartWriting(node);
            break;
        default:
            Run(node, {.By = widget});
    }
}

void Runtime::SetOn(Node& node, bool on) {
    if (node.Used == Use::Choose && on) return Choose(node);
    node.In->SetStates(node, static_cast<std::uint8_t>(on ? node.States | IsOn : node.States & ~IsOn));
}

void Runtime::Choose(Node& tab) {
    const Prototype& made = *tab.In->Made;
    for (Node* other = tab.Parent() ? tab.Parent()->First() : &tab; other; other = other->Next()) {
        if (other->Used != Use::Choose) continue;
        const bool on = other == &tab;
        other->In->SetStates(*other, static_cast<std::uint8_t>(on ? other->States | IsOn : other->States & ~IsOn));
        for (const auto& [number, page] : made.Pages) {
            if (other->In != tab.In || number != other->Number) continue;
            if (const int shown = made.FindNode(page); shown >= 0) SetShown(tab.In->Root[shown], on);
        }
    }
}

void Runtime::Run(Node& node, Act act) {
    Instance* const from = node.In;
    for (const Instance* in = from; in && act.Row < 0; in = in->Outer) act.Row = in->Row;
    if (Hearing* hearing = HearingOf(node)) {
        hearing->Clicked.Raise(act);
        if (!act.By.Exists()) return;
    }
    for (const EventRow& event : from->Made->Events) {
        if (event.Node != node.Number) continue;
        const std::string what = from->Made->Name + " -> " + event.Operation;
        // The class nearest round it that has the operation.
        for (Instance* in = from; in; in = in->Outer) {
            const ViewClass::Run* run =
                in->Code && in->Made->Class ? in->Made->Class->FindOperation(event.Operation) : nullptr;
            if (!run) continue;
            Guarded(logger, what, [&] { run->Do(*in->Code, act); });
            return;
        }
        Guarded(logger, what, [&] { RunKnown(*from, event); });
        return;
    }
}

void Runtime::RunKnown(Instance& in, const EventRow& event) {
    const std::string &name = event.Operation, &about = event.Argument;
    if (name == "Close") {
        Instance* outermost = &in;
        while (outermost->Outer) outermost = outermost->Outer;
        outermost->Code->Close();
    } else if (name == "Open") {
        if (!Owner.OnOpen || !Owner.OnOpen(about)) in.On->Owner.Open(about);
    } else if (name == "Play") {
        Play(in, about);
    } else if (const int node = in.Made->FindNode(about); node >= 0) {
        SetShown(in.Root[node], name == "Show" || (name == "Toggle" && !in.Root[node].Shown));
    } else {
        logger.Error("{}:{}  {}: '{}' is no operation", *event.At.File, event.At.Line, in.Made->Name, name);
    }
}

// --- writing

void Runtime::StartWriting(Node& field) {
    Writing = Widget(&field);
    const Node* label = LabelOf(field);
    Cursor = label && label->Text ? label->Text->Text.size() : 0;
    SetOn(field, true);
    Changed(field);
    if (Owner.OnWriting) Owner.OnWriting(true);
}

void Runtime::StopWriting() {
    Node* const field = Writing.Get();
    Writing = {};
    if (!field) return;
    SetOn(*field, false);
    Changed(*field);
    if (Owner.OnWriting) Owner.OnWriting(false);
    const Node* label = LabelOf(*field);
    Run(*field,
        {.By = Widget(field), .Text = label && label->Text ? std::string_view(label->Text->Text) : std::string_view()});
}

void Runtime::Rewrite(const std::string& text) {
    Node& field = *Writing.Get();
    if (Node* label = LabelOf(field)) SetText(*label, text);
    const auto states = static_cast<std::uint8_t>(text.empty() ? field.States & ~IsWritten : field.States | IsWritten);
    field.In->SetStates(field, states);
    Changed(field);
    TakeValue(field, ToShown(text));
}

void Runtime::Write(std::string_view text) {
    Node* const field = Writing.Get();
    const Node* label = field ? LabelOf(*field) : nullptr;
    if (!label || text.empty()) return;
    std::string written = label->Text ? label->Text->Text : std::string();
    Cursor = std::min(Cursor, written.size());
    written.insert(Cursor, text);
    Cursor += text.size();
    Rewrite(written);
}

bool Runtime::WriteKey(std::string_view key) {
    Node* const field = Writing.Get();
    const Node* label = field ? LabelOf(*field) : nullptr;
    if (!label) return false;
    std::string text = label->Text ? label->Text->Text : std::string();
    Cursor = std::min(Cursor, text.size());
    // Letters may have several bytes; those after the first begin with the bits 10.
    const auto isInside = [&](std::size_t at) { return at < text.size() && (text[at] & 0xC0) == 0x80; };
    std::size_t before = Cursor, after = Cursor;
    while (before > 0 && isInside(--before)) {
    }
    if (after < text.size()) ++after;
    while (isInside(after)) ++after;

    if (key == "Return" || key == "Escape") {
        StopWriting();
    } else if (key == "Left") {
        Cursor = before;
    } else if (key == "Right") {
        Cursor = after;
    } else if (key == "Home") {
        Cursor = 0;
    } else if (key == "End") {
        Cursor = text.size();
    } else if (key == "Backspace" && before < Cursor) {
        text.erase(before, Cursor - before);
        Cursor = before;
        Rewrite(text);
    } else if (key == "Delete" && after > Cursor) {
        text.erase(Cursor, after - Cursor);
        Rewrite(text);
    } else {
        return key == "Backspace" || key == "Delete";
    }
    Changed(*field);
    return true;
}

}  // namespace canvas
