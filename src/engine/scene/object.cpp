/*
 * Maintains the object tree and what follows from it: which objects are on, which await
 * destruction, and where they are in the world. UpdateOn and UpdateEnding push their state down
 * from parent to child, while Moved only marks transforms as stale and World works them out when
 * asked. Destroy marks the object at once and leaves the rest to DestroyNow, which is queued in
 * Lifecycle. Component callbacks may change the tree, so the code around them checks its state
 * again after the calls.
 */
#include "engine/scene/object.h"

#include <algorithm>
#include <cmath>

#include "base/core/error.h"
#include "engine/scene/objects.h"

namespace {

constexpr float DegreesPerRadian = 57.29578f;

// A turn about x or y shows as a shorter or mirrored height or width.
Affine Flat(const Placement& at) {
    // At 60 degrees half of the size is seen, and at 180 degrees all of it, mirrored.
    const auto seen = [](float degrees) { return degrees == 0 ? 1 : std::cos(degrees / DegreesPerRadian); };
    return Affine::Placed(at.Position.XY(), at.Angles.Z,
                          {at.Scale.X * seen(at.Angles.Y), at.Scale.Y * seen(at.Angles.X)});
}

// Extracts the scale. Mirroring is expressed as a negative x scale.
Vec2 ScaleOf(const Affine& at, bool isMirrored) {
    const float width = std::hypot(at.A, at.B) * (isMirrored ? -1.0f : 1.0f);
    // The signed area gives the height its sign: for a scale of (-2, 3) the area is -6 and the
    // width -2, so the height is 3.
    return {width, width == 0 ? std::hypot(at.C, at.D) : at.Area() / width};
}
float AngleOf(const Affine& at, bool isMirrored) {
    // A negative x scale turns the x axis by 180 degrees. Negating both parts takes that out, so
    // an unturned mirrored object has angle 0.
    return (isMirrored ? std::atan2(-at.B, -at.A) : std::atan2(at.B, at.A)) * DegreesPerRadian;
}

}  // namespace

ObjectRef::ObjectRef(const Object* object) {
    if (object) *this = object->Ref();
}

Object* ObjectRef::Get() const {
    const Objects* objects = generation ? Maybe<Objects>() : nullptr;
    return objects ? objects->Get(*this) : nullptr;
}

Object::Object(Objects& objects, ObjectRef self, std::string name)
    : objects(objects), self(self), name(std::move(name)) {}

Object::~Object() = default;

std::string Object::Path() const { return parent ? parent->Path() + "/" + name : name; }

void Object::SetLayer(int value) {
    layer = value;
    Moved();  // cameras may see it differently
}

void Object::SetLayerOfAll(int value) {
    SetLayer(value);
    for (Object* child : children) child->SetLayerOfAll(value);
}

// --- on and off

template <class F>
void Object::ForEachComponent(F call) {
    // Starting over calls some components twice, so the call must do nothing the second time, as
    // Switch and End do. The size is read anew each time, so added components are reached too.
    for (std::size_t i = 0; i < components.size();) {
        Component* const called = components[i].get();
        call(*called);
        // If a callback removed a component, the indices have shifted, so start over.
        const bool isInPlace = i < components.size() && components[i].get() == called;
        i = isInPlace ? i + 1 : 0;
    }
}

void Object::SetActive(bool value) {
    active = value;
    UpdateOn();
}

// Updates parents before children. A callback may switch, move or destroy anything; the nested call then updates this
// object, and the outer call stops.
void Object::UpdateOn() {
    const bool now = active && !ended && (!parent || parent->on);
    if (on == now) return;
    // Set before the callbacks, so that nested calls compare with the new state.
    on = now;
    ForEachComponent([&](Component& component) {
        if (on == now) component.UpdateOn();
    });
    if (on != now) return;
    if (children.empty()) return;
    // Copied as references, because a callback may change the list of children or destroy some of
    // them.
    const std::vector<ObjectRef> below(children.begin(), children.end());
    for (const ObjectRef child : below) {
        // A child that was moved elsewhere has been updated by its own SetParent.
        if (Object* object = child.Get(); object && object->parent == this) object->UpdateOn();
        if (on != now) return;
    }
}

// --- the tree

std::vector<Object*>& Object::Siblings() const { return parent ? parent->children : objects.roots; }

Object& Object::NewChild(std::string childName) { return objects.New(std::move(childName), this); }

void Object::SetParent(Object* value, Keep keep) {
    if (value == parent) return;
    // A loop in the tree would make World and Path recurse without end.
    if (value && value->IsBelow(*this)) Fail("'{}' cannot move below itself, to '{}'", Path(), value->Path());
    // This must come before worldZ is read, because World also brings that up to date.
    const Affine before = World();
    const float beforeZ = worldZ;

    std::erase(Siblings(), this);
    parent = value;
    Siblings().push_back(this);

    // A parent with zero scale has no inverse, so the world transform cannot be kept.
    if (keep == Keep::World && (!parent || parent->World().Area() != 0)) {
        // With a parent at x 5 and scale 2, an object at world x 9 gets the local x 2.
        const Affine within = parent ? parent->World().Inverse() * before : before;
        // The matrix cannot tell a mirrored x from a mirrored y with a half turn, so the old sign
        // decides.
        const bool isMirrored = local.Scale.X < 0;
        local.Position = {within.X, within.Y, beforeZ - (parent ? parent->WorldPosition().Z : 0)};
        local.Angles = {0, 0, AngleOf(within, isMirrored)};
        local.Scale = Vec3(ScaleOf(within, isMirrored), local.Scale.Z);
    }
    Moved();
    // Goes before UpdateOn, so that components switched on below a parent awaiting destruction do
    // not join the frame lists.
    UpdateEnding();
    UpdateOn();
}

// An object counts as below itself, so SetParent also refuses the object as its own parent.
bool Object::IsBelow(const Object& other) const {
    for (const Object* object = this; object; object = object->parent) {
        if (object == &other) return true;
    }
    return false;
}

void Object::Destroy() {
    if (endAsked || ended) return;
    endAsked = true;
    UpdateEnding();
    // Holds a reference, not a pointer, because DestroyNow may be called earlier by other code.
    The<Lifecycle>().EndLater([ref = self] {
        if (Object* object = ref.Get()) object->DestroyNow();
    });
}

// An object that is moved out of a parent awaiting destruction survives.
void Object::UpdateEnding() {
    const bool now = endAsked || (parent && parent->ending);
    if (ending == now) return;
    ending = now;
    for (const std::unique_ptr<Component>& component : components) The<Lifecycle>().SetEnding(*component, ending);
    for (Object* child : children) child->UpdateEnding();
}

void Object::DestroyNow() {
    if (ended) return;
    endAsked = true;
    UpdateEnding();
    ended = true;
    // With ended set this switches the whole subtree off, so OnDisabled runs throughout before
    // EndAll begins to destroy components.
    UpdateOn();
    const ObjectRef ref = self;
    EndAll();
    if (!ref) return;  // a callback destroyed the parent, and this object with it
    std::erase(Siblings(), this);
    objects.Release(*this);
}

void Object::EndAll() {
    ended = true;
    Life.End();
    ForEachComponent([](Component& component) { The<Lifecycle>().End(component); });
    // Always take the first child, because a callback may remove other children, for example into a pool.
    while (!children.empty()) {
        Object& child = *children.front();
        child.EndAll();
        // The siblings are looked up again, because a callback may have given the child another
        // parent.
        std::erase(child.Siblings(), &child);
        objects.Release(child);
    }
}

Object* Object::Find(std::string_view path) {
    if (path.empty()) return this;
    const std::size_t end = std::min(path.find('/'), path.size());
    const std::string_view first = path.substr(0, end);
    for (Object* child : children) {
        // For "a/b" the rest is "b"; after the last name it is empty, which ends the search. Only
        // the first child with a matching name is searched.
        if (child->name == first) return child->Find(path.substr(std::min(end + 1, path.size())));
    }
    return nullptr;
}

// --- components

void Object::Adopt(std::unique_ptr<Component> component, bool listensToMoves) {
    Component& added = *component;
    added.owner = this;
    added.listensToMoves = listensToMoves;
    hasMoveListeners |= listensToMoves;
    components.push_back(std::move(component));
    // Goes before UpdateOn, so that a component added to an ending object gets no start or frame
    // callbacks.
    if (ending) The<Lifecycle>().SetEnding(added, true);
    added.UpdateOn();
}

std::string Component::Path() const {
    return owner ? fmt::format("{} ({})", owner->Path(), ClassName()) : Behaviour::Path();
}

void Component::SetEnabled(bool value) {
    switchedOn = value;
    UpdateOn();
}

void Component::UpdateOn() { The<Lifecycle>().Switch(*this, switchedOn && owner->on); }

void Component::Destroy() {
    if (IsEnding()) return;
    The<Lifecycle>().SetEnding(*this, true);
    // The captured pointer may be outdated, so it is only compared with the owner's components
    // until a match proves it valid.
    The<Lifecycle>().EndLater([this, object = owner->Ref()] {
        // The component may already have been destroyed, alone or with its object.
        if (!object) return;
        for (const std::unique_ptr<Component>& component : object->components) {
            if (component.get() == this) return DestroyNow();
        }
    });
}

void Component::DestroyNow() {
    The<Lifecycle>().End(*this);
    // Searched for after End, because a callback may have removed the component or shifted its
    // index.
    const auto place = std::ranges::find(owner->components, this, &std::unique_ptr<Component>::get);
    if (place == owner->components.end()) return;
    The<Lifecycle>().DeleteLater(std::move(*place));
    owner->components.erase(place);
}

// --- placement

void Object::SetLocal(const Placement& value) {
    if (local == value) return;
    local = value;
    Moved();
}

void Object::SetLocalPosition(Vec3 value) {
    if (local.Position == value) return;
    local.Position = value;
    Moved();
}

void Object::SetLocalAngle(float degrees) {
    if (local.Angles.Z == degrees) return;
    local.Angles.Z = degrees;
    Moved();
}

void Object::SetLocalScale(Vec3 value) {
    if (local.Scale == value) return;
    local.Scale = value;
    Moved();
}

void Object::ScaleAbout(Vec2 fixedPoint, float scale) {
    // The x scale must not be zero. Going from scale 1 to 3 about x 2, a position of 4 becomes 2 +
    // 2 * 3 = 8.
    const float factor = scale / local.Scale.X;
    Placement scaled = local;
    scaled.Scale = {scale, scale, scale};
    scaled.Position = Vec3(fixedPoint + (local.Position.XY() - fixedPoint) * factor, local.Position.Z);
    SetLocal(scaled);
}

// A stale object has already notified its components, and all its descendants are stale too.
void Object::Moved() {
    if (worldStale) return;
    // Marked before the listeners are called, so that one that asks for World gets the new
    // transform. Listeners hear of no further move until World has been read again.
    worldStale = true;
    if (hasMoveListeners) {
        for (const std::unique_ptr<Component>& component : components) {
            if (component->listensToMoves) component->OnMoved();
        }
    }
    for (Object* child : children) child->Moved();
}

const Affine& Object::World() const {
    if (worldStale) {
        // Asking the parent first also refreshes its worldZ, which the next line adds.
        world = parent ? parent->World() * Flat(local) : Flat(local);
        worldZ = local.Position.Z + (parent ? parent->worldZ : 0);
        worldStale = false;
    }
    return world;
}

Vec3 Object::WorldPosition() const {
    const Affine& at = World();
    return {at.X, at.Y, worldZ};
}

void Object::SetWorldPosition(Vec3 value) {
    if (!parent) return SetLocalPosition(value);
    // Depth is only offset by the parent's, not scaled.
    SetLocalPosition(Vec3(parent->World().Inverse() * value.XY(), value.Z - parent->WorldPosition().Z));
}

float Object::WorldAngle() const { return AngleOf(World(), World().Area() < 0); }

// Adds the missing difference: with local angle 30 and world angle 50, asking for 90 sets the
// local angle to 70.
void Object::SetWorldAngle(float degrees) { SetLocalAngle(local.Angles.Z + degrees - WorldAngle()); }
