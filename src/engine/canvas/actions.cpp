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
    for (const Instance* in = node.Instance; in; in = in->Outer) {
        if (in->View && !in->View->TakesInput()) return false;
    }
    return true;
}

void Runtime::Sound(const Node& node, int event) {
    const std::string& name = Templates->SoundName(node.Sounds, event);
    if (!name.empty() && Owner.OnSound) Guarded(logger, name, [&] { Owner.OnSound(name); });
}

void Runtime::Click(Node& node) {
    const Widget widget(&node);
    switch (node.Control) {
        case ControlKind::Switch: {
            const bool on = !(node.States & IsOn);
            SetOn(node, on);
            TakeValue(node, ToBoundValue(on));
            if (widget.Exists()) Run(node, {.Widget = widget, .IsOn = on});
            break;
        }
        case ControlKind::Tab:
            if (node.States & IsOn) return;
            // A tab without a page opens something else and does not stay on.
            if (std::any_of(node.Instance->Prototype->Pages.begin(), node.Instance->Prototype->Pages.end(),
                            [&](const auto& page) { return page.first == node.Number; })) {
                ChooseTab(node);
            }
            if (widget.Exists()) Run(node, {.Widget = widget, .IsOn = true});
            break;
        case ControlKind::TextField:
            TextInput.Start(node);
            break;
        default:
            Run(node, {.Widget = widget});
    }
}

void Runtime::SetOn(Node& node, bool on) {
    if (node.Control == ControlKind::Tab && on) return ChooseTab(node);
    node.Instance->SetState(node, IsOn, on);
}

void Runtime::ChooseTab(Node& tab) {
    const Prototype& made = *tab.Instance->Prototype;
    for (Node* other = tab.Parent() ? tab.Parent()->First() : &tab; other; other = other->Next()) {
        if (other->Control != ControlKind::Tab) continue;
        const bool on = other == &tab;
        other->Instance->SetState(*other, IsOn, on);
        for (const auto& [number, page] : made.Pages) {
            if (other->Instance != tab.Instance || number != other->Number) continue;
            if (const int shown = made.FindNode(page); shown >= 0) SetShown(tab.Instance->Root[shown], on);
        }
    }
}

void Runtime::Run(Node& node, Act act) {
    Instance* const from = node.Instance;
    for (const Instance* in = from; in && act.Row < 0; in = in->Outer) act.Row = in->Row;
    if (TouchListener* listener = TouchInput.FindListener(node)) {
        listener->Clicked.Raise(act);
        if (!act.Widget.Exists()) return;
    }
    const auto event = std::ranges::find(from->Prototype->Events, node.Number, &EventRow::Node);
    if (event != from->Prototype->Events.end()) Run(*from, *event, act);
}

// Runs it in the innermost enclosing view class that has the operation.
void Runtime::Run(Instance& from, const EventRow& event, const Act& act) {
    const std::string what = from.Prototype->Name + " -> " + event.Operation;
    for (Instance* in = &from; in; in = in->Outer) {
        const ViewClass::NamedOperation* run =
            in->View && in->Prototype->Class ? in->Prototype->Class->FindOperation(event.Operation) : nullptr;
        if (!run) continue;
        Guarded(logger, what, [&] { run->Function(*in->View, act); });
        return;
    }
    Guarded(logger, what, [&] { RunBuiltIn(from, event); });
}

void Runtime::RunBuiltIn(Instance& in, const EventRow& event) {
    const std::string &name = event.Operation, &about = event.Argument;
    if (name == "Close") {
        in.Outermost()->View->Close();
    } else if (name == "Open") {
        if (!Owner.OnOpen || !Owner.OnOpen(about)) in.Sheet->Canvas.Open(about);
    } else if (name == "Play") {
        Animations.Play(in, about);
    } else if (const int node = in.Prototype->FindNode(about); node >= 0) {
        SetShown(in.Root[node], name == "Show" || (name == "Toggle" && !in.Root[node].Shown));
    } else {
        logger.Error("{}:{}  {}: '{}' is no operation", *event.Location.File, event.Location.Line, in.Prototype->Name,
                     name);
    }
}

}  // namespace canvas
