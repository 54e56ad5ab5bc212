// A record lists its fields once, beside its declaration:
//
//     template <class F> void Fields(F& f, AreaData& a) {
//         f("Id", a.Id);
//         f("GridPosition", a.GridPosition).SkipEmpty();
//     }
//
// TypeOf<AreaData>() builds the runtime type description from this list. A record with private members makes Fields a
// friend; one with a base class lists the base first: Fields(f, static_cast<BaseData&>(a)). A type that is serialized
// as a single string provides ToText and FromText instead.
//
// Only code that calls TypeOf needs this header. A record's own header does not.
#pragma once

#include "base/containers/ordered_map.h"
#include "base/core/clock.h"
#include "base/core/enums.h"
#include "base/core/the.h"
#include "base/math/math.h"
#include "base/records/asset_ref.h"
#include "base/records/choice.h"
#include "base/records/raw_json.h"
#include "base/records/type.h"
#include "base/text/text.h"

#include <memory>
#include <optional>

// Declared ahead of its definition at the end, because FieldList and the Describe specializations
// refer to it.
template <class T>
const Type& TypeOf();

// The visitor that is passed to Fields.
class FieldList {
public:
    FieldList(Type& type, const void* record) : type(type), record(static_cast<const char*>(record)) {}

    // Hands over the address of TypeOf<M>, not its result, so a member's type is described only
    // when somebody asks for it. Calling it here would let a record that holds a list of itself
    // re-enter the initialization of its own static Type.
    template <class M>
    Field& operator()(const char* name, const M& member) {
        return Add(name, &member, &TypeOf<M>);
    }

private:
    Field& Add(const char* name, const void* member, const Type& (*valueType)());

    Type& type;
    const char* record;
};

// The names given here are the JSON keys, so renaming one changes the saved format.
template <class F>
void Fields(F& f, Vec2& v) {
    f("x", v.X);
    f("y", v.Y);
}
template <class F>
void Fields(F& f, Vec3& v) {
    f("x", v.X);
    f("y", v.Y);
    f("z", v.Z);
}
template <class F>
void Fields(F& f, Rect& r) {
    f("min", r.Min);
    f("max", r.Max);
}

namespace fields {

std::string_view PlainName(std::string_view written);     // extracts "GameMode" from __PRETTY_FUNCTION__
std::string_view ReadableName(std::string_view written);  // "GameMode" for "game::GameMode"

// __PRETTY_FUNCTION__ spells out T because this function is a template; GCC and Clang provide it.
template <class T>
std::string_view NameOfType() {
    return PlainName(__PRETTY_FUNCTION__);
}

template <class T>
Type Make(Kind kind) {
    return {.Kind = kind, .Name = NameOfType<T>(), .Size = sizeof(T)};
}

template <class T>
void AddNumber(Type& type) {
    type.Number = [](const void* value) { return static_cast<std::int64_t>(*static_cast<const T*>(value)); };
    type.SetNumber = [](void* value, std::int64_t number) {
        const T fitted = static_cast<T>(number);
        // Converting back reveals a number that does not fit: 300 in a std::uint8_t becomes 44,
        // which is not 300, so the object keeps its old value and the caller gets false.
        if (static_cast<std::int64_t>(fitted) != number) return false;
        *static_cast<T*>(value) = fitted;
        return true;
    };
}

// T is known only inside these lambdas. The caller must pass a pointer to a T, since nothing can
// check a void pointer.
template <class T>
void AddWord(Type& type) {
    type.Word = [](const void* value) { return ToText(*static_cast<const T*>(value)); };
    type.SetWord = [](void* value, std::string_view text) { return FromText(text, *static_cast<T*>(value)); };
}

// The general case: integers, enumerations, records and types with ToText.
template <class T>
struct Describe {
    // The order of the branches counts: an enumeration that has ToText becomes Worded, not Enum,
    // because that test comes first. Whatever is left is taken for a record and does not compile
    // without a matching Fields.
    static Type Made() {
        if constexpr (std::is_integral_v<T>) {
            static_assert(sizeof(T) < 8 || std::is_signed_v<T>, "saved numbers have 64 bits and a sign");
            Type type = Make<T>(Kind::Int);
            AddNumber<T>(type);
            return type;
        } else if constexpr (requires(const T& value) { ToText(value); }) {
            Type type = Make<T>(Kind::Worded);
            AddWord<T>(type);
            return type;
        } else if constexpr (std::is_enum_v<T>) {
            Type type = Make<T>(Kind::Enum);
            type.Values = ValuesOf<T>();
            AddNumber<T>(type);
            return type;
        } else {
            Type type = Make<T>(Kind::Record);
            // Fields runs once per type, on this sample, so T needs a default constructor and
            // Fields must list the same members whatever their values. The sample is gone after
            // the return; the description must not be used to reach into it.
            const auto sample = std::make_unique<T>();
            FieldList list(type, sample.get());
            Fields(list, *sample);
            return type;
        }
    }
};

// The four types from here to std::string get no access functions. Code that handles them goes by
// Kind and casts the pointer to exactly this type, as the JSON writer does for float, double and
// std::string.
template <>
struct Describe<bool> {
    static Type Made() { return Make<bool>(Kind::Bool); }
};
template <>
struct Describe<float> {
    static Type Made() { return Make<float>(Kind::Float); }
};
template <>
struct Describe<double> {
    static Type Made() { return Make<double>(Kind::Double); }
};
template <>
struct Describe<std::string> {
    static Type Made() { return Make<std::string>(Kind::Text); }
};

template <class A>
struct Describe<AssetRef<A>> {
    static Type Made() {
        Type type = Make<AssetRef<A>>(Kind::Asset);
        // Named after the asset instead of the reference, so that messages speak of the asset
        // type.
        type.Name = NameOfType<A>();
        AddWord<AssetRef<A>>(type);
        // The asset must really be an A: the cast cannot check it.
        type.PointAt = [](void* ref, const void* asset) {
            static_cast<AssetRef<A>*>(ref)->PointAt(static_cast<const A*>(asset));
        };
        return type;
    }
};
template <>
struct Describe<RawJson> {
    static Type Made() {
        Type type = Make<RawJson>(Kind::Json);
        AddWord<RawJson>(type);
        return type;
    }
};

// Looks like a list of at most one element: Count is 0 or 1, and At ignores its index but needs a
// value to be present. Add replaces a value that is already there.
template <class T>
struct Describe<std::optional<T>> {
    using Holder = std::optional<T>;
    static Type Made() {
        Type type = Make<Holder>(Kind::Optional);
        type.ElementType = &TypeOf<T>;
        type.Count = [](const void* value) -> std::size_t { return static_cast<const Holder*>(value)->has_value(); };
        type.At = [](void* value, std::size_t) -> void* { return &**static_cast<Holder*>(value); };
        type.Clear = [](void* value) { static_cast<Holder*>(value)->reset(); };
        type.Add = [](void* value) -> void* { return &static_cast<Holder*>(value)->emplace(); };
        return type;
    }
};

template <class T>
struct Describe<std::vector<T>> {
    static_assert(!std::is_same_v<T, bool>, "a list of bool has no elements to point at: use int");
    using List = std::vector<T>;
    static Type Made() {
        Type type = Make<List>(Kind::List);
        type.ElementType = &TypeOf<T>;
        type.Count = [](const void* value) { return static_cast<const List*>(value)->size(); };
        // The index is not checked. Pointers from At and Add hold only until the list changes,
        // since adding can move all elements, so fill an element before adding the next.
        type.At = [](void* value, std::size_t i) -> void* { return &(*static_cast<List*>(value))[i]; };
        type.Clear = [](void* value) { static_cast<List*>(value)->clear(); };
        type.Add = [](void* value) -> void* { return &static_cast<List*>(value)->emplace_back(); };
        type.Remove = [](void* value, std::size_t i) {
            static_cast<List*>(value)->erase(static_cast<List*>(value)->begin() + static_cast<std::ptrdiff_t>(i));
        };
        return type;
    }
};

// Elements are added by key, so AddKey takes the place of Add. Keys are turned to text and back
// through their own type description.
template <class K, class V>
struct Describe<OrderedMap<K, V>> {
    using Map = OrderedMap<K, V>;
    static Type Made() {
        Type type = Make<Map>(Kind::Map);
        type.ElementType = &TypeOf<V>;
        type.Count = [](const void* value) { return static_cast<const Map*>(value)->size(); };
        type.At = [](void* value, std::size_t i) -> void* { return &static_cast<Map*>(value)->begin()[i].Value; };
        type.Clear = [](void* value) { static_cast<Map*>(value)->Clear(); };
        type.KeyAt = [](const void* value, std::size_t i) {
            return ::ToText(TypeOf<K>(), &static_cast<const Map*>(value)->begin()[i].Key);
        };
        type.AddKey = [](void* value, std::string_view text) -> void* {
            K key{};
            // A text that is no valid K gives null before the map is touched.
            if (!::FromText(TypeOf<K>(), &key, text)) return nullptr;
            return &(*static_cast<Map*>(value))[key];
        };
        return type;
    }
};

template <class Base>
struct Describe<Choice<Base>> {
    static Type Made() {
        Type type = Make<Choice<Base>>(Kind::Choice);
        type.Name = NameOfType<Base>();
        type.ClassOf = [](const void* value) { return static_cast<const Choice<Base>*>(value)->Class(); };
        type.RecordOf = [](const void* value) { return static_cast<const Choice<Base>*>(value)->Record(); };
        type.Choose = [](void* value, std::string_view className) {
            // Makes the new record before assigning it, so an unknown class name leaves the old
            // choice in place. The Classes<Base> must have been provided before this runs.
            Choice<Base> made = The<Classes<Base>>().Make(className);
            if (!made) return false;
            *static_cast<Choice<Base>*>(value) = std::move(made);
            return true;
        };
        type.ClassNames = [] { return The<Classes<Base>>().Names(); };
        return type;
    }
};

}  // namespace fields

template <class T>
const Type& TypeOf() {
    // Built on the first call and kept until the program ends, so references and pointers to it
    // can be stored. Made must not ask for the TypeOf of its own T while it runs.
    static const Type type = fields::Describe<T>::Made();
    return type;
}
