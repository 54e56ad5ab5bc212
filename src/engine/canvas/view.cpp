#include "engine/canvas/view.h"

#include "base/core/error.h"
#include "base/text/did_you_mean.h"
#include "engine/canvas/runtime.h"

canvas::Instance& View::OwnInstance() const {
    canvas::Node* const node = root.Get();
    if (!node) Fail("{} is not on a canvas", ClassName());
    return *node->In;
}

std::string_view View::TemplateName() const { return OwnInstance().Made->Name; }
Canvas& View::On() const { return OwnInstance().On->Owner; }

Widget View::Find(std::string_view name) const {
    canvas::Instance& instance = OwnInstance();
    const int node = instance.Made->FindNode(name);
    return node < 0 ? Widget() : Widget(&instance.Root[node]);
}

Widget View::operator[](std::string_view name) const {
    const Widget found = Find(name);
    if (!found) {
        std::vector<std::string_view> names;
        for (const canvas::NamedNode& named : OwnInstance().Made->Names) names.push_back(named.Name);
        Fail<KeyNotFound>("nothing in {} is called '{}'{}", TemplateName(), name, DidYouMean(name, names));
    }
    return found;
}

Widget View::FindFor(std::string_view operation) const {
    const canvas::Instance& instance = OwnInstance();
    for (const canvas::EventRow& event : instance.Made->Events) {
        canvas::Node& node = instance.Root[event.Node];
        const bool isThere = event.Node == 0 || node.TakesRoom();
        if (event.Operation == operation && isThere) return Widget(&node);
    }
    return {};
}

std::vector<View*> View::Parts() const {
    std::vector<View*> parts;
    for (const auto& part : OwnInstance().Parts) {
        if (part) parts.push_back(part->Code.get());
    }
    return parts;
}

void View::SetOn(bool on) {
    if (root) root.Show(on);
}

void View::Take(Pose to, std::function<void()> done, bool animated) {
    OwnInstance().Of->TakePose(*this, to, std::move(done), animated);
}

void View::Drag(Pose from, Pose to, float way) { OwnInstance().Of->DragPose(*this, from, to, way); }

void View::Close() {
    if (IsEnding() || pose == Pose::Away) return;
    Take(Pose::Away, [this] { On().End(*this); });
}

void View::PlayAnimation(std::string_view name) {
    canvas::Instance& instance = OwnInstance();
    instance.Of->Moving.Play(instance, name);
}
