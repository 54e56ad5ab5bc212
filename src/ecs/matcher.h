// Selects the entities of a group: All<Collectable, ItemId>().None<GenericCollectable, Destroyed>()
#pragma once

#include <array>

#include "ecs/world.h"

namespace ecs {

template <Record... T>
struct Types {
    static constexpr std::array<const RecordType*, sizeof...(T)> List = {&RecordTypeOf<T>...};
    // Intersects the contexts of the records: masks 0b011 and 0b110 give 0b010. An empty list
    // yields 0x7F, so it rules out no context.
    static constexpr int Contexts = (static_cast<int>(T::Row.Context) & ... & 0x7F);
};

// Built at compile time, so it is ready before any global that is initialized at run time.
template <class A, class B, class N>
inline constinit const TypeList TypeListOf{A::List, B::List, N::List};

template <class AllTypes, class AnyTypes, class NoneTypes>
struct Matcher;

template <class... A, class... B, class... N>
struct Matcher<Types<A...>, Types<B...>, Types<N...>> {
    // A bit mask of the contexts that all these records belong to.
    static constexpr int Contexts = Types<A..., B..., N...>::Contexts;
    static_assert(Contexts != 0, "these records belong to different contexts: no entity can have them together");

    static const TypeList& List() { return TypeListOf<Types<A...>, Types<B...>, Types<N...>>; }

    // Only the type changes: the new records are appended to the second list, and the caller has
    // to use the result because this matcher stays as it was.
    template <Record... T>
    constexpr Matcher<Types<A...>, Types<B..., T...>, Types<N...>> Any() const {
        return {};
    }
    template <Record... T>
    constexpr Matcher<Types<A...>, Types<B...>, Types<N..., T...>> None() const {
        return {};
    }
};

// One context in common is enough.
template <class M, In context>
concept Matches = requires { M::List(); } && (M::Contexts & static_cast<int>(context)) != 0;

}  // namespace ecs

template <ecs::Record... T>
constexpr ecs::Matcher<ecs::Types<T...>, ecs::Types<>, ecs::Types<>> All() {
    return {};
}
template <ecs::Record... T>
constexpr ecs::Matcher<ecs::Types<>, ecs::Types<T...>, ecs::Types<>> Any() {
    return {};
}
