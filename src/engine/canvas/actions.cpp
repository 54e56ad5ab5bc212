// What a click does: switches and tabs change, operations run.
#include <algorithm>

#include "base/core/log.h"
#include "engine/canvas/runtime.h"

namespace canvas {

static Logger logger{"Canvas"};

Vec2 ScrollRange(const Node& node) {
    if (!node.Scroll) return {};
    return {std::max(node.Scroll->Content.X - node.Width, 0.0f), std::max(node.Scroll->Content.Y - node.Height, 0.0f)};
}

void Runtime::Scroll(Node& node, Vec2 offset) {
    if (!node.Scroll || node.Scroll->Offset == offset) return;
    node.Scroll->Offset = offset;
    Changed(node);
}

// A view takes input only once its opening transition has finished.
bool Runtime::TakesInput(const Node& node) const {
    for (const Instance* in = node.In; in; in = in->Outer) {
        if (in->Code && !in->Code->TakesInput()) return false;
    }
    return true;
}

void Runtime::Sound(const Node& node, int event) {
    const std::string& name = Templates->SoundName(node.Sounds, event);
    if (!name.empty() && Owner.OnSound) Guarded(logger, name, [&] { Owner.OnSound(name); });
}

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
            TextInput.Start(node);
            break;
        default:
            Run(node, {.By = widget});
    }
}

void Runtime::SetOn(Node& node, bool on) {
    if (node.Used == Use::Choose && on) return Choose(node);
    node.In->SetState(node, IsOn, on);
}

void Runtime::Choose(Node& tab) {
    const Prototype& made = *tab.In->Made;
    for (Node* other = tab.Parent() ? tab.Parent()->First() : &tab; other; other = other->Next()) {
        if (other->Used != Use::Choose) continue;
        const bool on = other == &tab;
        other->In->SetState(*other, IsOn, on);
        for (const auto& [number, page] : made.Pages) {
            if (other->In != tab.In || number != other->Number) continue;
            if (const int shown = made.FindNode(page); shown >= 0) SetShown(tab.In->Root[shown], on);
        }
    }
}

void Runtime::Run(Node& node, Act act) {
    Instance* const from = node.In;
    for (const Instance* in = from; in && act.Row < 0; in = in->Outer) act.Row = in->Row;
    if (TouchListener* listener = TouchInput.FindListener(node)) {
        listener->Clicked.Raise(act);
        if (!act.By.Exists()) return;
    }
    const auto event = std::ranges::find(from->Made->Events, node.Number, &EventRow::Node);
    if (event != from->Made->Events.end()) Run(*from, *event, act);
}

// Runs it in the innermost enclosing view class that has the operation.
void Runtime::Run(Instance& from, const EventRow& event, const Act& act) {
    const std::string what = from.Made->Name + " -> " + event.Operation;
    for (Instance* in = &from; in; in = in->Outer) {
        const ViewClass::Run* run =
            in->Code && in->Made->Class ? in->Made->Class->FindOperation(event.Operation) : nullptr;
        if (!run) continue;
        Guarded(logger, what, [&] { run->Do(*in->Code, act); });
        return;
    }
    Guarded(logger, what, [&] { RunKnown(from, event); });
}

void Runtime::RunKnown(Instance& in, const EventRow& event) {
    const std::string &name = event.Operation, &about = event.Argument;
    if (name == "Close") {
        in.Outermost()->Code->Close();
    } else if (name == "Open") {
        if (!Owner.OnOpen || !Owner.OnOpen(about)) in.On->Owner.Open(about);
    } else if (name == "Play") {
        Moving.Play(in, about);
    } else if (const int node = in.Made->FindNode(about); node >= 0) {
        SetShown(in.Root[node], name == "Show" || (name == "Toggle" && !in.Root[node].Shown));
    } else {
        logger.Error("{}:{}  {}: '{}' is no operation", *event.At.File, event.At.Line, in.Made->Name, name);
    }
}

}  // namespace canvas
