/*
 * Keeps objects in numbered slots that are reused. Release() raises the slot's generation, so a
 * reference with the old number no longer matches, and leaves the deletion to the lifecycle. New()
 * prefers the slot freed last.
 */
#include "engine/scene/objects.h"

#include <algorithm>

void Objects::Clear() {
    while (!roots.empty()) roots.front()->DestroyNow();
}

Object& Objects::New(std::string name, Object* parent) {
    std::uint32_t index = static_cast<std::uint32_t>(slots.size());
    if (freeSlots.empty()) {
        slots.emplace_back();
    } else {
        index = freeSlots.back();
        freeSlots.pop_back();
    }
    ObjectRef self;
    self.index = index;
    self.generation = slots[index].Generation;
    slots[index].Thing = std::make_unique<Object>(*this, self, std::move(name));
    ++count;

    Object& object = *slots[index].Thing;
    object.parent = parent;
    object.Siblings().push_back(&object);
    object.ending = parent && parent->ending;
    object.on = !parent || parent->on;
    return object;
}

Object* Objects::Find(std::string_view path) const {
    const std::size_t end = std::min(path.find('/'), path.size());
    for (Object* root : roots) {
        // For "map/area" the root gets "area"; without a slash it gets the empty path and returns
        // itself.
        if (root->name == path.substr(0, end)) return root->Find(path.substr(std::min(end + 1, path.size())));
    }
    return nullptr;
}

void Objects::Release(Object& object) {
    Slot& slot = slots[object.self.index];
    // Skips 0 when the counter wraps, as that marks the null reference.
    if (++slot.Generation == 0) slot.Generation = 1;
    freeSlots.push_back(object.self.index);
    --count;
    The<Lifecycle>().DeleteLater(std::move(slot.Thing));
}
