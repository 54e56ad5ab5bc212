// What a click does: switches and tabs change, operations run.
#include <algorithm>

#include "base/core/log.h"
#include "engine/canvas/runtime.h"

namespace canvas {

static Logger logger{"Canvas"};

// Content smaller than the node gives 0, not a negative range. Content 300 wide in a node 200 wide
// can scroll by 100.
Vec2 ScrollRange(const Node& node) {
    if (!node.Scroll) return {};
    return {std::max(node.Scroll->Content.X - node.Width, 0.0f), std::max(node.Scroll->Content.Y - node.Height, 0.0f)};
}

// The offset is stored as given, so a caller that needs it within ScrollRange must clamp it first.
void Runtime::ScrollTo(Node& node, Vec2 offset) {
    if (!node.Scroll || node.Scroll->Offset == offset) return;
    node.Scroll->Offset = offset;
    RequestRepaint(node);
}

// A view takes input only once its opening transition has finished.
bool Runtime::TakesInput(const Node& node) const {
    // The walk goes outward through all enclosing instances, so a view still in transition also
    // blocks the views nested in it.
    for (const Instance* instance = node.Instance; instance; instance = instance->Outer) {
        if (instance->View && !instance->View->TakesInput()) return false;
    }
    return true;
}

void Runtime::PlaySound(const Node& node, SoundEvent event) {
    const std::string& name = Templates->SoundName(node.Sounds, event);
    if (!name.empty() && Owner.OnSound) Guarded(logger, name, [&] { Owner.OnSound(name); });
}

void Runtime::Click(Node& node) {
    // The handle is taken first because the steps below can run code that removes the node. Exists
    // is asked before the node is used again.
    const Widget widget(&node);
    switch (node.Control) {
        case ControlKind::Switch: {
            const bool on = !(node.States & IsOn);
            SetOn(node, on);
            // The bound value is written before the operation runs, so the operation already finds
            // the new value.
            WriteBack(node, ToBoundValue(on));
            if (widget.Exists()) Run(node, {.Widget = widget, .IsOn = on});
            break;
        }
        case ControlKind::Tab:
            // A click on the tab that is already on does nothing, and its operation does not run
            // again.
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
    // Turning a tab on also turns its siblings off and switches pages. Turning one off changes
    // just its own state.
    if (node.Control == ControlKind::Tab && on) return ChooseTab(node);
    node.Instance->SetState(node, IsOn, on);
}

void Runtime::ChooseTab(Node& tab) {
    const Prototype& prototype = *tab.Instance->Prototype;
    // A tab without a parent has no list of siblings to start from, so the walk begins at the tab
    // itself.
    for (Node* other = tab.Parent() ? tab.Parent()->First() : &tab; other; other = other->Next()) {
        if (other->Control != ControlKind::Tab) continue;
        const bool on = other == &tab;
        other->Instance->SetState(*other, IsOn, on);
        for (const auto& [number, page] : prototype.Pages) {
            // Node numbers count within one prototype. A sibling from another instance still
            // changes its state, but its number must not be matched against these pages.
            if (other->Instance != tab.Instance || number != other->Number) continue;
            if (const int shown = prototype.FindNode(page); shown >= 0) SetShown(tab.Instance->Root[shown], on);
        }
    }
}

void Runtime::Run(Node& node, Act act) {
    Instance* const from = node.Instance;
    // If the caller gave no row, the nearest enclosing instance that has one supplies it, so in
    // nested lists the inner row wins.
    for (const Instance* instance = from; instance && act.Row < 0; instance = instance->Outer) act.Row = instance->Row;
    if (TouchListener* listener = TouchInput.FindListener(node)) {
        listener->Clicked.Raise(act);
        // A listener may have removed the node, and the lines below would then read freed memory.
        if (!act.Widget.Exists()) return;
    }
    const auto call = std::ranges::find(from->Prototype->OperationCalls, node.Number, &OperationCall::Node);
    if (call != from->Prototype->OperationCalls.end()) Run(*from, *call, act);
}

// Runs it in the innermost enclosing view class that has the operation.
void Runtime::Run(Instance& from, const OperationCall& call, const Act& act) {
    const std::string what = from.Prototype->Name + " -> " + call.Operation;
    for (Instance* instance = &from; instance; instance = instance->Outer) {
        // An instance without a view or a class is passed over, and the search goes on outward.
        const ViewClass::NamedOperation* run = instance->View && instance->Prototype->Class
                                                   ? instance->Prototype->Class->FindOperation(call.Operation)
                                                   : nullptr;
        if (!run) continue;
        Guarded(logger, what, [&] { run->Function(*instance->View, act); });
        return;
    }
    // Built-in operations come last, so a view class that names its own operation Close replaces
    // the built-in one.
    Guarded(logger, what, [&] { RunBuiltIn(from, call); });
}

void Runtime::RunBuiltIn(Instance& instance, const OperationCall& call) {
    const std::string& argument = call.Argument;
    // Mistakes in a layout are logged with the place of the call, and the click then has no
    // effect.
    const auto report = [&](const std::string& problem) {
        logger.Error("{}: {}", LocationText(call.Location, instance.Prototype->Name), problem);
    };
    const std::optional<BuiltInOperation> operation = FindBuiltIn(call.Operation);
    if (!operation) return report(fmt::format("'{}' is no operation", call.Operation));
    switch (*operation) {
        case BuiltInOperation::Close:
            // The outermost view is closed, even if the button sits in a nested one.
            return instance.Outermost()->View->Close();
        case BuiltInOperation::Open:
            // The owner is asked first, and the canvas opens the view itself if there is no
            // handler or the handler declines.
            if (!Owner.OnOpen || !Owner.OnOpen(argument)) instance.Sheet->Canvas.Open(argument);
            break;
        case BuiltInOperation::Show:
        case BuiltInOperation::Hide:
        case BuiltInOperation::Toggle: {
            const int node = instance.Prototype->FindNode(argument);
            if (node < 0) return report(fmt::format("nothing is called '{}'", argument));
            // Toggle shows a hidden node and hides a shown one. For Hide both conditions are
            // false, so the node is hidden.
            const bool toggledOn = *operation == BuiltInOperation::Toggle && !instance.Root[node].Shown;
            SetShown(instance.Root[node], toggledOn || *operation == BuiltInOperation::Show);
            break;
        }
        case BuiltInOperation::Play:
            if (!Animations.Play(instance, argument)) report(fmt::format("there is no animation '{}'", argument));
    }
}

}  // namespace canvas
