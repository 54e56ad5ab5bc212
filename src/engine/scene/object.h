// A node of the scene graph, with a name, a transform and components. Objects creates and finds them.
#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "base/core/the.h"
#include "base/math/math.h"
#include "base/tasks/scope.h"
#include "engine/scene/lifecycle.h"

class Component;
class Object;
class Objects;

// A weak reference to an object. It becomes null when the object is destroyed.
class ObjectRef {
public:
    ObjectRef() = default;
    ObjectRef(const Object* object);

    Object* Get() const;
    Object* operator->() const { return Get(); }
    explicit operator bool() const { return Get() != nullptr; }
    friend bool operator==(ObjectRef, ObjectRef) = default;

private:
    friend class Objects;
    std::uint32_t index = 0, generation = 0;  // generation 0 is the null reference
};

// Layers filter what cameras draw and hit tests find. Content stores these numbers.
struct ObjectLayer {
    static constexpr int Default = 0, Ui = 5, Areas = 8, Collected = 9, Last = 31;
};

struct Placement {
    Vec3 Position;
    Vec3 Angles;  // the world is 2D: rotating about x or y only foreshortens or mirrors
    Vec3 Scale{1, 1, 1};
    friend bool operator==(const Placement&, const Placement&) = default;
};

enum class Keep { World, Local };       // what stays the same when the parent changes
enum class Inactive { Skip, Include };  // whether a search includes objects that are switched off

class Object {
public:
    Object(Objects& objects, ObjectRef self, std::string name);
    ~Object();
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;

    ObjectRef Ref() const { return self; }
    const std::string& Name() const { return name; }
    void SetName(std::string value) { name = std::move(value); }
    std::string Path() const;  // "Map/Area3/Teddy"

    int Layer() const { return layer; }
    void SetLayer(int value);
    void SetLayerOfAll(int value);  // also sets it on all descendants

    // --- on and off

    bool Active() const { return active; }  // its own flag
    bool IsOn() const { return on; }        // it and all its ancestors are active
    void SetActive(bool value);

    // --- the tree

    Object* Parent() const { return parent; }
    std::span<Object* const> Children() const { return children; }
    Object& NewChild(std::string name);
    void SetParent(Object* value, Keep keep = Keep::World);
    bool IsBelow(const Object& other) const;  // also true for the object itself

    // Destroys the object and its descendants at the end of the frame. Until then it is usable and stays in the tree,
    // but gets no more frame, late or pointer callbacks.
    void Destroy();
    void DestroyNow();
    bool IsEnding() const { return ending; }

    // Finds a descendant by a path such as "Area3/Teddy", including inactive ones. The empty path is the object itself.
    Object* Find(std::string_view path);

    // --- components

    // Runs its created and enabled callbacks before it returns, if the object is on.
    template <class T, class... Args>
    T& Add(Args&&... args);

    std::span<const std::unique_ptr<Component>> Components() const { return components; }

    // Finds a component by class, base class or interface. Returns null if there is none.
    template <class T>
    T* Get() const;
    template <class T>
    T& GetOrAdd();
    template <class T>
    T* Up(Inactive inactive = Inactive::Skip) const;  // searches itself, then its ancestors
    template <class T>
    T* Down(Inactive inactive = Inactive::Skip) const;  // searches itself, then its descendants
    template <class T>
    std::vector<T*> AllDown(Inactive inactive = Inactive::Skip) const;

    // --- transform; "local" is relative to the parent

    const Placement& Local() const { return local; }
    void SetLocal(const Placement& value);
    Vec3 LocalPosition() const { return local.Position; }
    void SetLocalPosition(Vec3 value);
    void SetLocalPosition(Vec2 value) { SetLocalPosition(Vec3(value, local.Position.Z)); }
    float LocalAngle() const { return local.Angles.Z; }
    void SetLocalAngle(float degrees);
    Vec3 LocalScale() const { return local.Scale; }
    void SetLocalScale(Vec3 value);
    void SetLocalScale(float value) { SetLocalScale(Vec3(value, value, value)); }
    void ScaleAbout(Vec2 fixedPoint, float scale);  // the point is in the parent's space and does not move

    const Affine& World() const;  // the local-to-world transform
    Vec3 WorldPosition() const;
    void SetWorldPosition(Vec3 value);
    void SetWorldPosition(Vec2 value) { SetWorldPosition(Vec3(value, WorldPosition().Z)); }
    float WorldAngle() const;
    void SetWorldAngle(float degrees);

    Scope Life{"object"};  // ends when the object is destroyed, before its components are

private:
    friend class Objects;
    friend class Component;

    void Adopt(std::unique_ptr<Component> component, bool listensToMoves);
    void UpdateOn();
    void UpdateEnding();
    void EndAll();
    // Tolerates callbacks that remove components, including their own. A component may then be visited twice.
    template <class F>
    void ForEachComponent(F call);
    void Moved();
    std::vector<Object*>& Siblings() const;

    Objects& objects;
    ObjectRef self;
    std::string name;
    Object* parent = nullptr;
    std::vector<Object*> children;
    std::vector<std::unique_ptr<Component>> components;
    int layer = ObjectLayer::Default;
    bool active = true, on = false, endAsked = false, ending = false, ended = false, hasMoveListeners = false;

    Placement local;
    mutable Affine world;
    mutable float worldZ = 0;
    mutable bool worldStale = true;
};

// For tweens: tweens.To<ObjectPlace>(object, Vec2{3, 4}, 0.6)
struct ObjectPlace {  // in the world
    using Value = Vec2;
    static Vec2 Get(const Object& object) { return object.WorldPosition().XY(); }
    static void Set(Object& object, Vec2 value) { object.SetWorldPosition(value); }
};
struct ObjectLocalPlace {
    using Value = Vec2;
    static Vec2 Get(const Object& object) { return object.LocalPosition().XY(); }
    static void Set(Object& object, Vec2 value) { object.SetLocalPosition(value); }
};
struct ObjectAngle {
    using Value = float;
    static constexpr bool IsAngle = true;
    static float Get(const Object& object) { return object.LocalAngle(); }
    static void Set(Object& object, float value) { object.SetLocalAngle(value); }
};
struct ObjectScale {
    using Value = Vec3;
    static Vec3 Get(const Object& object) { return object.LocalScale(); }
    static void Set(Object& object, Vec3 value) { object.SetLocalScale(value); }
};

class Component : public Behaviour {
public:
    Object& Owner() const { return *owner; }
    std::string Path() const override;

    bool Enabled() const { return switchedOn; }  // its own flag
    void SetEnabled(bool value);

    // Destroys only the component, not its object.
    void Destroy();
    void DestroyNow();

    // Called when the object's cached world transform becomes stale. This can happen at any point in a frame.
    virtual void OnMoved() {}

private:
    friend class Object;
    void UpdateOn();

    Object* owner = nullptr;
    bool switchedOn = true, listensToMoves = false;
};

// --- template definitions

template <class T, class... Args>
T& Object::Add(Args&&... args) {
    auto component = std::make_unique<T>(std::forward<Args>(args)...);
    T& result = *component;
    The<Lifecycle>().Add(result);
    Adopt(std::move(component), !std::is_same_v<decltype(&T::OnMoved), void (Component::*)()>);
    return result;
}

template <class T>
T* Object::Get() const {
    for (const std::unique_ptr<Component>& component : components) {
        if (T* found = dynamic_cast<T*>(component.get())) return found;
    }
    return nullptr;
}

template <class T>
T& Object::GetOrAdd() {
    T* found = Get<T>();
    return found ? *found : Add<T>();
}

template <class T>
T* Object::Up(Inactive inactive) const {
    for (const Object* object = this; object; object = object->parent) {
        if (inactive == Inactive::Skip && !object->on) continue;
        if (T* found = object->Get<T>()) return found;
    }
    return nullptr;
}

template <class T>
T* Object::Down(Inactive inactive) const {
    if (inactive == Inactive::Skip && !on) return nullptr;
    if (T* found = Get<T>()) return found;
    for (const Object* child : children) {
        if (T* found = child->Down<T>(inactive)) return found;
    }
    return nullptr;
}

template <class T>
std::vector<T*> Object::AllDown(Inactive inactive) const {
    std::vector<T*> all;
    const auto collect = [&](const auto& self, const Object& object) -> void {
        if (inactive == Inactive::Skip && !object.on) return;
        for (const std::unique_ptr<Component>& component : object.components) {
            if (T* found = dynamic_cast<T*>(component.get())) all.push_back(found);
        }
        for (const Object* child : object.children) self(self, *child);
    };
    collect(collect, *this);
    return all;
}
