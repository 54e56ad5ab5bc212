// Owns all objects of the world.
#pragma once

#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/object.h"

class Objects {
public:
    Objects() = default;
    ~Objects() { Clear(); }
    Objects(const Objects&) = delete;
    Objects& operator=(const Objects&) = delete;

    // Creates an active object. To add components before their callbacks run, create it under an inactive parent or
    // deactivate it first.
    Object& New(std::string name, Object* parent = nullptr);
    std::span<Object* const> Roots() const { return roots; }
    Object* Find(std::string_view path) const;  // the path starts at a root; includes inactive objects
    int Count() const { return count; }

    // The first such component on an active object, in tree order, or null.
    template <class T>
    T* First() const {
        for (const Object* root : roots) {
            if (T* found = root->Down<T>()) return found;
        }
        return nullptr;
    }

    void Clear();  // destroys everything immediately

private:
    friend class Object;
    friend class ObjectRef;

    struct Slot {
        std::unique_ptr<Object> Thing;
        std::uint32_t Generation = 1;
    };

    Object* Get(ObjectRef ref) const {
        return ref.index < slots.size() && slots[ref.index].Generation == ref.generation ? slots[ref.index].Thing.get()
                                                                                         : nullptr;
    }
    void Release(Object& object);

    std::vector<Slot> slots;
    std::vector<std::uint32_t> freeSlots;
    std::vector<Object*> roots;
    int count = 0;
};
