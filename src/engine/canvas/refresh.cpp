// Updates the open views after a change of language, palette, template files or the shape of the screen.
#include <utility>

#include "base/core/log.h"
#include "engine/canvas/runtime.h"

namespace canvas {

static Logger logger{"Canvas"};

namespace {

// Clears the wanted sizes of the whole subtree, because a new language or theme can change the
// size of nodes at any depth.
void RequestFullLayout(Node& node) {
    node.NeedsLayout = true;
    node.WantedWidth = node.WantedHeight = -1;
    for (Node* child = node.First(); child; child = child->Next()) RequestFullLayout(*child);
}

template <class F>
void ForEach(Instance& instance, const F& call) {
    call(instance);
    instance.ForEachInside([&](Instance& inner) { ForEach(inner, call); });
}

}  // namespace

// The prototypes have already been updated to the new language.
void Runtime::RefreshTexts() {
    for (Sheet* sheet : Sheets) {
        for (const auto& view : sheet->Views) {
            ForEach(*view, [&](Instance& instance) {
                // Keeps the values there are and adds default ones if the updated prototype has
                // more slots, before ApplyText runs.
                instance.Values.resize(instance.Prototype->Slots.size());
                for (const TextRow& row : instance.Prototype->Texts) {
                    // A text with pieces is put together again from the instance's values. A plain
                    // key is translated here only if the node does not use the row's shared text.
                    if (!row.Pieces.empty()) {
                        instance.ApplyText(row);
                    } else if (row.Value.Type == WrittenValue::Notation::Key &&
                               instance.NodeAt(row.Node).Text != row.Shared) {
                        SetText(instance.NodeAt(row.Node), Templates->ShownText(row.Value));
                    }
                }
                // Translate the texts that code set with SetKey.
                for (std::size_t i = 0; i < instance.Prototype->Nodes.size(); ++i) {
                    Node& node = instance.Root[i];
                    if (!node.Text || node.Text->Key.empty()) continue;
                    // Copied now and put back after SetText, so that the next change of language
                    // still finds the key.
                    const std::string key = node.Text->Key;
                    SetText(node, Templates->ShownText({WrittenValue::Notation::Key, key}));
                    node.Text->Key = key;
                }
            });
        }
        RequestFullLayout(*sheet->Ground.Root);
        sheet->RequestFullRepaint();
    }
}

void Runtime::ApplyOrientation() {
    for (Sheet* sheet : Sheets) {
        for (const auto& view : sheet->Views) {
            ForEach(*view, [&](Instance& instance) {
                // A screen of 1920 by 1080 turns the state on, one of 1080 by 1920 or a square one
                // turns it off.
                if (instance.Prototype->DependsOnOrientation)
                    instance.SetState(*instance.Root, IsOnLandscape, IsLandscape());
            });
        }
    }
}

// Rebuilds the widgets but keeps the view object, with its values, lists, scroll positions and tabs.
std::unique_ptr<Instance> Runtime::Rebuild(Instance& old) {
    const Prototype* prototype = FindPrototype(old.Prototype->Name);
    if (!prototype) prototype = Templates->Placeholder(old.Prototype->Name);
    Node& around = *old.Root->Parent();
    // Remembered so that the new root takes the old one's place among its siblings. It is null if
    // the old root was the last.
    Node* const next = old.Root->Next();
    // The view object moves to the new instance, so it outlives the old one and pointers to it
    // stay valid.
    std::unique_ptr<Instance> fresh = Make(*prototype, *old.Sheet, around, old.Outer, true, std::move(old.View));
    around.Add(*fresh->Root, next);

    // Node numbers can differ between the two prototypes, so state is matched by name. Widgets
    // without a name, or whose name is gone, start as the new template has them.
    for (const NamedNode& named : old.Prototype->Names) {
        const int number = prototype->FindNode(named.Name);
        if (number < 0) continue;
        const Node& before = old.Root[named.Node];
        Node& now = fresh->Root[number];
        if (before.Scroll && now.Scroll) now.Scroll->Offset = before.Scroll->Offset;
        if (before.Fill >= 0 && now.Fill >= 0) now.Fill = before.Fill;
        now.Shown = before.Shown;
        if (now.Control == ControlKind::Switch || now.Control == ControlKind::Tab)
            SetOn(now, (before.States & IsOn) != 0);
    }
    // The root may have no name, in which case the loop above misses it, so its visibility and
    // pose are carried over here.
    Node& root = *fresh->Root;
    root.Shown = old.Root->Shown;
    root.Squeeze = old.Root->Squeeze;
    root.Presence = old.Root->Presence;
    root.Drift = old.Root->Drift;

    if (fresh->View && prototype->Class) {
        for (const ViewClass::Member& member : prototype->Class->Lists) {
            ListBase& list = *reinterpret_cast<ListBase*>(reinterpret_cast<char*>(fresh->View.get()) + member.Offset);
            // The count and the reader survive in the view's list, which is enough to fill the new
            // widgets. A list without a reader has nothing to show.
            if (list.reader) list.Fill(list.count, list.reader);
        }
    }
    // Views that code put inside go into the widget of the same name.
    for (std::size_t i = old.Prototype->InnerTemplates.size(); i < old.Parts.size(); ++i) {
        std::unique_ptr<Instance> part = std::move(old.Parts[i]);
        const int home = prototype->FindNode(Widget(part->Root->Parent()).Name());
        Node& frame = home < 0 ? root : fresh->Root[home];
        // Rebuild reads the parent and the outer instance from the part, so both have to be the
        // new ones before the call.
        frame.Add(*part->Root);
        part->Outer = fresh.get();
        std::unique_ptr<Instance> rebuilt = Rebuild(*part);
        fresh->Parts.push_back(std::move(rebuilt));
        End(*part);
    }
    // Cuts off the null pointers that the moves left behind, before the caller ends the old
    // instance.
    old.Parts.resize(std::min(old.Parts.size(), old.Prototype->InnerTemplates.size()));
    return fresh;
}

void Runtime::RebuildViews() {
    // Dropped first, since both can refer to nodes that are destroyed below.
    Animations.Clear();
    TouchInput.Clear();
    for (Sheet* sheet : Sheets) {
        for (auto& view : sheet->Views) {
            std::unique_ptr<Instance> fresh = Rebuild(*view);
            End(*view);
            view = std::move(fresh);
            View& object = *view->View;
            // The animations were cleared above, so no transition is left to finish.
            object.isMoving = false;
            SwitchViews(*view->Root);
            Guarded(logger, object.TemplateName(), [&] { object.OnRebuilt(); });
        }
        RequestFullLayout(*sheet->Ground.Root);
        sheet->RequestFullRepaint();
    }
}

}  // namespace canvas
