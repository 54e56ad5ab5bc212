// The metadata of a record (an ECS component). A record is a plain struct with a static Row:
//
//     struct CameraZoomTarget {
//         static constexpr ecs::Row Row{.Context = In::Game, .Name = "CameraZoomTarget", .Unique = true,
//                                       .Events = {{On::Added, 22}}};
//         float ZoomTarget = 0, Duration = 0;
//     };
//
// A record without fields is a flag: its presence is the value.
#pragma once

#include <concepts>
#include <cstdint>
#include <string_view>
#include <type_traits>

// The context a record belongs to. A few belong to several: In::App | In::Game.
enum class In : std::uint8_t { App = 1, Audio = 2, BattlePass = 4, Config = 8, Game = 16, GameState = 32, Input = 64 };
constexpr In operator|(In a, In b) { return static_cast<In>(static_cast<int>(a) | static_cast<int>(b)); }
constexpr In operator&(In a, In b) { return static_cast<In>(static_cast<int>(a) & static_cast<int>(b)); }

// The changes that listeners can subscribe to: on any entity of the context, or (Self) on one given entity.
enum class On : std::uint8_t { Nothing, Added, Removed, SelfAdded, SelfRemoved };

// What the cleanup at the end of the frame removes: only the record, or its whole entity.
enum class Ends : std::uint8_t { Nothing, Record, Entity };

namespace ecs {

// A place is a position in the order in which a context delivers its events and cleans up its one-frame records. Those
// that name none come late, at places that the program chooses (places.h).
inline constexpr int AnyPlace = 0, LastPlace = 511;

struct Event {
    On Change = On::Nothing;
    int Place = AnyPlace;
};

struct Cleanup {
    Ends Target = Ends::Nothing;
    int Place = AnyPlace;
};

// Entities can be found by the first field of a record: one entity per key, or many.
enum class Lookup : std::uint8_t { None, One, Many };

struct Row {
    In Context;
    std::string_view Name;     // as shown in errors and debug output
    bool Unique = false;       // at most one entity has it, and it is accessed through the context
    bool EndsWithMap = false;  // belongs to the map in play; see ContextOf::EndMap
    Event Events[4] = {};
    ecs::Cleanup Cleanup = {};
    ecs::Lookup Lookup = ecs::Lookup::None;
    std::string_view Record = {};  // the record's name in errors, if that is not Name + "Component"
};

template <class T>
concept Record = std::same_as<std::remove_cv_t<decltype(T::Row)>, Row>;

template <class T>
concept Flag = Record<T> && std::is_empty_v<T>;

template <class T>
concept Data = Record<T> && !std::is_empty_v<T>;

template <class T>
concept Unique = Record<T> && T::Row.Unique;

template <class T, In context>
concept BelongsTo = Record<T> && (T::Row.Context & context) == context;

constexpr const Event* FindEvent(const Row& row, On when) {
    for (const Event& event : row.Events) {
        if (event.Change == when) return &event;
    }
    return nullptr;
}

template <class T, On when>
concept Declares = Record<T> && FindEvent(T::Row, when) != nullptr;

}  // namespace ecs
