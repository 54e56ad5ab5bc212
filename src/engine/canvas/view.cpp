/*
 * Gives a view access to its own part of the canvas. Nearly everything goes through OwnInstance,
 * which follows the root widget to its node and throws if there is none. Lookups by name use the
 * instance's Prototype, while poses and animations are handed to its Runtime.
 */
#include "engine/canvas/view.h"

#include "base/core/error.h"
#include "base/core/log.h"
#include "base/text/did_you_mean.h"
#include "engine/canvas/runtime.h"

static Logger logger{"Canvas"};

canvas::Instance& View::OwnInstance() const {
    canvas::Node* const node = root.Get();
    if (!node) Fail("{} is not on a canvas", ClassName());
    return *node->Instance;
}

std::string_view View::TemplateName() const { return OwnInstance().Prototype->Name; }
Canvas& View::OwnCanvas() const { return OwnInstance().Sheet->Canvas; }

Widget View::Find(std::string_view name) const {
    canvas::Instance& instance = OwnInstance();
    const int node = instance.Prototype->FindNode(name);
    // Nodes have the same index in the prototype and in the instance, so the index found in one is
    // valid in the other.
    return node < 0 ? Widget() : Widget(&instance.Root[node]);
}

Widget View::operator[](std::string_view name) const {
    const Widget found = Find(name);
    if (!found) {
        Fail<KeyNotFound>("nothing in {} is called '{}'{}", TemplateName(), name,
                          DidYouMean(name, OwnInstance().Prototype->NodeNames()));
    }
    return found;
}

Widget View::FindFor(std::string_view operation) const {
    const canvas::Instance& instance = OwnInstance();
    for (const canvas::OperationCall& call : instance.Prototype->OperationCalls) {
        canvas::Node& node = instance.Root[call.Node];
        // The root, node 0, counts even while it takes no room, so an operation on the view itself
        // is still found.
        const bool isThere = call.Node == 0 || node.TakesRoom();
        if (call.Operation == operation && isThere) return Widget(&node);
    }
    return {};
}

std::vector<View*> View::Parts() const {
    std::vector<View*> parts;
    for (const auto& part : OwnInstance().Parts) {
        // Empty entries are skipped. The pointers are borrowed, since the instance's parts own
        // their views.
        if (part) parts.push_back(part->View.get());
    }
    return parts;
}

void View::FailWithout(std::string_view partClass) const {
    // "game::Hud" becomes "Hud".
    partClass.remove_prefix(partClass.rfind(':') + 1);  // npos + 1 is 0
    Fail<KeyNotFound>("{} has no {}", TemplateName(), partClass);
}

void View::SetShown(bool shown) {
    // Unlike most methods here, this does nothing for a view without a root instead of throwing.
    if (root) root.Show(shown);
}

void View::TakePose(Pose to, std::function<void()> done, bool animated) {
    OwnInstance().Runtime->TakePose(*this, to, std::move(done), animated);
}

void View::Drag(Pose from, Pose to, float way) { OwnInstance().Runtime->DragPose(*this, from, to, way); }

void View::Close() {
    // A repeated call must not start a second transition, as a newer TakePose drops the callback
    // of the older one, and here that callback is what ends the view.
    if (IsEnding() || pose == Pose::Away) return;
    TakePose(Pose::Away, [this] { OwnCanvas().End(*this); });
}

void View::PlayAnimation(std::string_view name) {
    canvas::Instance& instance = OwnInstance();
    // An unknown name is only logged, with the closest match, so the caller carries on.
    if (instance.Runtime->Animations.Play(instance, name)) return;
    logger.Error("{} has no animation '{}'{}", TemplateName(), name,
                 DidYouMean(name, instance.Prototype->AnimationNames()));
}
