// What the world of entities knows of a record beside its fields. A record is a plain struct that carries its row:
//
//     struct CameraZoomTarget {
//         static constexpr ecs::Row Row{.Context = In::Game, .Name = "CameraZoomTarget", .Unique = true,
//                                       .Events = {{On::Added, 22}}};
//         float ZoomTarget = 0, Duration = 0;
//     };
//
// One without fields is a flag: its presence is the value.
#pragma once

#include <concepts>
#include <cstdint>
#include <string_view>
#include <type_traits>

// The world a record lives in. Few records are at home in several: In::App | In::Game.
enum class In : std::uint8_t { App = 1, Audio = 2, BattlePass = 4, Config = 8, Game = 16, GameState = 32, Input = 64 };
constexpr In operator|(In a, In b) { return static_cast<In>(static_cast<int>(a) | static_cast<int>(b)); }
constexpr In operator&(In a, In b) { return static_cast<In>(static_cast<int>(a) & static_cast<int>(b)); }

// Changes that listeners can hear: on any entity of the world, or on the one they watch.
enum class On : std::uint8_t { Nothing, Added, Removed, SelfAdded, SelfRemoved };

// What the end of the frame takes away: the record alone, or the entity that carries it.
enum class Ends : std::uint8_t { Nothing, Record, Entity };

namespace ecs {

// Events are delivered, and one-frame records end, in the order of their places within their context.
inline constexpr int LastPlace = 511;

struct Event {
    On When = On::Nothing;
    int Place = 0;
};

struct Cleanup {
    Ends What = Ends::Nothing;
    int Place = 0;
};

// Entities can be found by the first field of a record: one entity per key, or many.
enum class Lookup : std::uint8_t { None, One, Many };

struct Row {
    In Context;
    std::string_view Name;  // in full, as errors and debug texts show it
    bool Unique = false;    // at most one entity holds it, so that the context itself can read and write it
    Event Events[4] = {};
    ecs::Cleanup Cleanup = {};
    ecs::Lookup Lookup = ecs::Lookup::None;
    std::string_view Record = {};  // only where errors call the record something else than its name and "Component"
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

constexpr int PlaceOf(const Row& row, On when) {
    for (const Event& event : row.Events) {
        if (event.When == when) return event.Place;
    }
    return 0;
}

template <class T, On when>
concept Declares = Record<T> && PlaceOf(T::Row, when) != 0;

}  // namespace ecs
