// The type-erased description of a record type. The core uses it instead of templates, which keeps the build quick.
#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <memory>
#include <string>
#include <type_traits>
#include <utility>

#include "ecs/field_text.h"
#include "ecs/row.h"

namespace ecs {

struct RecordType {
    const ecs::Row& Row;
    std::uint32_t Size = 0, Align = 1;                   // the size is 0 for a flag
    void (*Move)(void* to, void* from) = nullptr;        // move-constructs
    void (*Copy)(void* to, const void* from) = nullptr;  // null where it cannot be copied
    void (*Swap)(void* a, void* b) = nullptr;
    void (*Drop)(void* record) = nullptr;               // the destructor; null if trivial
    std::string (*Key)(const void* record) = nullptr;   // the first field; null without a look-up
    std::string (*Text)(const void* record) = nullptr;  // "Value = 3, Name = bear"; null for flags

    // The type's bit in a TypeSet, assigned at first use so that types used together get nearby bits. 0 is unassigned.
    mutable std::uint16_t Bit = 0;
};

inline constexpr int MostTypes = 768;
inline constexpr std::uint32_t RecordsPerPage = 64;

// A set of record types.
class TypeSet {
public:
    bool Has(int bit) const { return words[bit >> 6] >> (bit & 63) & 1; }
    void Flip(int bit) { words[bit >> 6] ^= std::uint64_t{1} << (bit & 63); }
    bool Covers(const TypeSet& other) const {
        for (std::size_t i = 0; i < words.size(); ++i) {
            if (other.words[i] & ~words[i]) return false;
        }
        return true;
    }
    bool Meets(const TypeSet& other) const {
        for (std::size_t i = 0; i < words.size(); ++i) {
            if (other.words[i] & words[i]) return true;
        }
        return false;
    }
    std::size_t Hash() const {
        std::uint64_t hash = 0;
        for (std::uint64_t word : words) {
            hash = (hash ^ word) * 0x9E3779B97F4A7C15u;
            hash ^= hash >> 32;
        }
        return hash;
    }
    template <class F>
    void Each(F run) const {
        for (std::size_t i = 0; i < words.size(); ++i) {
            for (std::uint64_t rest = words[i]; rest; rest &= rest - 1) {
                run(static_cast<int>(i * 64) + __builtin_ctzll(rest));
            }
        }
    }
    friend bool operator==(const TypeSet&, const TypeSet&) = default;

private:
    std::array<std::uint64_t, MostTypes / 64> words = {};
};

// Adds a row to UsedRows() (ecs/places.h) before main begins.
bool NoteUsedRow(const Row& row);
template <Record T>
inline const bool IsRowNoted = NoteUsedRow(T::Row);

template <Record T>
constexpr RecordType Describe() {
    static_cast<void>(&IsRowNoted<T>);  // instantiates the variable, so that its initializer runs
    RecordType type{.Row = T::Row};
    if constexpr (Data<T>) {
        type.Size = sizeof(T);
        type.Align = alignof(T);
        type.Move = [](void* to, void* from) { new (to) T(std::move(*static_cast<T*>(from))); };
        type.Swap = [](void* a, void* b) { std::swap(*static_cast<T*>(a), *static_cast<T*>(b)); };
        if constexpr (std::is_copy_constructible_v<T>) {
            type.Copy = [](void* to, const void* from) { new (to) T(*static_cast<const T*>(from)); };
        }
        if constexpr (!std::is_trivially_destructible_v<T>) {
            type.Drop = [](void* record) { static_cast<T*>(record)->~T(); };
        }
        if constexpr (T::Row.Lookup != Lookup::None) {
            type.Key = [](const void* record) { return FirstField(*static_cast<const T*>(record)); };
        }
        type.Text = [](const void* record) { return FieldsText(*static_cast<const T*>(record)); };
    }
    return type;
}

template <Record T>
inline constinit const RecordType RecordTypeOf = Describe<std::remove_cv_t<T>>();

// RecordTypeOf with checks that give a readable compile error if the record does not belong to the context.
template <class T, In context>
constexpr const RecordType& RecordTypeIn() {
    static_assert(Record<T>, "a record carries its row: static constexpr ecs::Row Row{.Context = ..., .Name = ...}");
    static_assert(BelongsTo<T, context>, "this record lives in another context: see its row");
    return RecordTypeOf<T>;
}

}  // namespace ecs
