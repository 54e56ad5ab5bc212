// All objects of the world. What stands at the top of the tree belongs to the scene that is open (start, game, editor);
// a change of scene ends it, unless it survives.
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

    // On at once, if its parent is. To fill an object before its callbacks run, make it below one that is off, or
    // switch it off first.
    Object& New(std::string name, Object* parent = nullptr);
    std::span<Object* const> Roots() const { return roots; }
    Object* Find(std::string_view path) const;  // from the roots on, switched on or not
    int Count() const { return count; }

    // The first one that is on, in the order of the tree; null when there is none.
    template <class T>
    T* First() const {
        for (const Object* root : roots) {
            if (T* found = root->Down<T>()) return found;
        }
        return nullptr;
    }

    void SurviveSceneChange(Object& root);
    void EndScene();  // at the end of the frame, all roots that do not survive
    void Clear();     // at once, everything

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
    std::vector<ObjectRef> survivors;
    int count = 0;
};
