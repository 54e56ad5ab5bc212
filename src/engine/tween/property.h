// Type-erased properties for tweens and animations: a getter and a setter of up to four floats. engine/tween/tween.h
// shows how to define one.
#pragma once

#include "base/tasks/scope.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <type_traits>
#include <vector>

namespace tween {

struct Floats {
    float Values[4] = {};
};

// Converts a list from the content. If it is too short, its last number is repeated.
inline Floats Listed(const std::vector<float>& numbers, int count) {
    Floats floats;
    const int last = static_cast<int>(numbers.size()) - 1;
    for (int i = 0; i < count && last >= 0; ++i)
        floats.Values[i] = numbers[static_cast<std::size_t>(std::min(i, last))];
    return floats;
}

template <class Value>
Floats Pack(const Value& value) {
    Floats floats;
    if constexpr (std::is_integral_v<Value>) {
        floats.Values[0] = static_cast<float>(value);
    } else {
        static_assert(std::is_trivially_copyable_v<Value> && sizeof(Value) <= sizeof(Floats));
        std::memcpy(&floats, &value, sizeof(Value));
    }
    return floats;
}
template <class Value>
Value Unpack(const Floats& floats) {
    if constexpr (std::is_integral_v<Value>) {
        return static_cast<Value>(std::nearbyint(floats.Values[0]));
    } else {
        Value value;
        std::memcpy(static_cast<void*>(&value), &floats, sizeof(Value));
        return value;
    }
}

// Set takes an object by reference, or a small handle of one by value; the tween keeps a pointer or the handle.
template <class Object, class Value>
Object FirstOf(void (*set)(Object, Value));
template <class P>
using ObjectOf = decltype(FirstOf(&P::Set));

struct Held {
    void* Words[2] = {};

    template <class Object>
    static Held Of(Object object) {
        Held held;
        if constexpr (std::is_reference_v<Object>) {
            held.Words[0] = &object;
        } else {
            static_assert(std::is_trivially_copyable_v<Object> && sizeof(Object) <= sizeof(Held));
            std::memcpy(held.Words, &object, sizeof(Object));
        }
        return held;
    }
    template <class Object>
    Object As() const {
        if constexpr (std::is_reference_v<Object>) {
            return *static_cast<std::remove_reference_t<Object>*>(Words[0]);
        } else {
            Object object;
            std::memcpy(static_cast<void*>(&object), Words, sizeof(Object));
            return object;
        }
    }
};

struct Property {
    int Count;
    bool IsAngle;
    Floats (*Get)(const Held& object);
    void (*Set)(const Held& object, const Floats& value);
};

template <class P>
constexpr bool TurnsAngles = false;
template <class P>
    requires P::IsAngle
constexpr bool TurnsAngles<P> = true;

template <class P>
constexpr Property PropertyOf{
    .Count = sizeof(typename P::Value) / sizeof(float),
    .IsAngle = TurnsAngles<P>,
    .Get = [](const Held& object) { return Pack<typename P::Value>(P::Get(object.As<ObjectOf<P>>())); },
    .Set = [](const Held& object,
              const Floats& value) { P::Set(object.As<ObjectOf<P>>(), Unpack<typename P::Value>(value)); },
};

// The object's scope: its Life member, or else LifeOf(object), which is null once the object is destroyed.
template <class Object>
Scope* ScopeOf(Object& object) {
    if constexpr (HasLife<Object>) {
        return &object.Life;
    } else {
        return LifeOf(object);
    }
}
template <class Object>
concept HasScope = HasLife<Object> || requires(Object& object) { LifeOf(object); };

struct Target {
    Scope* Owner = nullptr;
    Scope* Life = nullptr;
    const tween::Property* Property = nullptr;
    Held Object;

    Floats Get() const { return Property->Get(Object); }
    void Set(const Floats& value) const { Property->Set(Object, value); }
};

// The target of a tween: an object that has its own scope, or {scope, object}.
template <class P>
struct PropertyTarget : Target {
    PropertyTarget(ObjectOf<P> object)
        requires HasScope<std::remove_reference_t<ObjectOf<P>>>
        : Target{ScopeOf(object), ScopeOf(object), &PropertyOf<P>, Held::Of<ObjectOf<P>>(object)} {}
    PropertyTarget(Scope& owner, ObjectOf<P> object)
        : Target{&owner, &owner, &PropertyOf<P>, Held::Of<ObjectOf<P>>(object)} {
        if constexpr (HasScope<std::remove_reference_t<ObjectOf<P>>>) Life = ScopeOf(object);
    }
};

}  // namespace tween
