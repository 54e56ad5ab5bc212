// Compile-time reflection of enumerator names: for (const EnumValue& value : ValuesOf<GameMode>()) ... It finds the
// values from -1 to 1024, or to 127 for one-byte enumerations.
#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <string_view>
#include <type_traits>
#include <utility>

struct EnumValue {
    std::int64_t Number = 0;
    std::string_view Name;
};

namespace enums {

inline constexpr int First = -1;
template <class E>
inline constexpr int Count = sizeof(E) == 1 ? 129 : 1026;

// The compiler writes "GameMode::Classic" for a value with a name and "(GameMode)7" for one without.
template <class E, E... Values>
consteval std::string_view Written() {
    return __PRETTY_FUNCTION__;
}
template <class E, int... I>
consteval std::string_view WrittenRange(std::integer_sequence<int, I...>) {
    return Written<E, static_cast<E>(I + First)...>();
}

struct Found {
    int Number = 0, Start = 0, Length = 0;
};
struct AllFound {
    std::array<Found, 256> Names;
    int Count = 0, Letters = 0;
};

consteval bool IsInName(char letter) {
    return (letter >= 'a' && letter <= 'z') || (letter >= '0' && letter <= '9') || (letter >= 'A' && letter <= 'Z') ||
           letter == '_';
}

consteval AllFound Find(std::string_view written) {
    AllFound found;
    const char* const end = written.data() + written.size() - 2;  // without ">]"
    const char* at = __builtin_char_memchr(written.data(), '<', written.size()) + 1;
    for (int number = First; at; ++number) {
        const char* const comma = __builtin_char_memchr(at, ',', end - at);
        const char* const stop = comma ? comma : end;
        const char* name = stop;
        while (IsInName(name[-1])) --name;
        if (name[-1] == ':') {
            const int length = static_cast<int>(stop - name);
            found.Names[found.Count++] = {number, static_cast<int>(name - written.data()), length};
            found.Letters += length;
        }
        at = comma ? comma + 2 : nullptr;
    }
    return found;
}

// The names are copied out so that the compiler's long function signature does not end up in the binary.
template <class E>
struct Table {
    static constexpr std::string_view Written = WrittenRange<E>(std::make_integer_sequence<int, Count<E>>());
    static constexpr AllFound Found = Find(Written);
    static constexpr std::array<char, Found.Letters + 1> Letters = [] {
        std::array<char, Found.Letters + 1> letters = {};
        char* to = letters.data();
        for (int i = 0; i < Found.Count; ++i) {
            for (int k = 0; k < Found.Names[i].Length; ++k) *to++ = Written[Found.Names[i].Start + k];
        }
        return letters;
    }();
    static constexpr std::array<EnumValue, Found.Count> Values = [] {
        std::array<EnumValue, Found.Count> values = {};
        const char* name = Letters.data();
        for (int i = 0; i < Found.Count; ++i) {
            values[i] = {Found.Names[i].Number, {name, static_cast<std::size_t>(Found.Names[i].Length)}};
            name += Found.Names[i].Length;
        }
        return values;
    }();
};

}  // namespace enums

// All enumerators in ascending order.
template <class E>
constexpr std::span<const EnumValue> ValuesOf() {
    static_assert(std::is_enum_v<E>);
    return enums::Table<E>::Values;
}

// Empty for a number without a name.
template <class E>
constexpr std::string_view NameOf(E value) {
    for (const EnumValue& known : ValuesOf<E>()) {
        if (known.Number == static_cast<std::int64_t>(value)) return known.Name;
    }
    return {};
}
