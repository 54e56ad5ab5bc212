// Runtime type descriptions: the kind of a value and, for a record, its named fields. They are built from the field
// lists (fields.h) and used by JSON, remote configuration, template bindings and debug pages.
#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

struct EnumValue;
struct Type;

enum class Kind : std::uint8_t {
    Bool,
    Int,  // of any width
    Float,
    Double,
    Text,
    Enum,      // saved as its number
    Worded,    // has its own ToText and FromText, like a colour or a time
    Asset,     // an asset key; the type's name is the asset's class
    Json,      // any JSON value, kept as text
    Optional,  // accessed like a list of at most one element
    List,
    Map,     // accessed like a list whose elements have keys
    Record,  // has named fields
    Choice,  // a record of one of several classes, or none
};

// The remote numbers that a field takes, of all that its type could hold.
enum class RemoteRange : std::uint8_t { Any, NotNegative, Positive };

struct Field {
    std::string_view Name;
    std::size_t Offset = 0;
    const Type& (*ValueType)() = nullptr;

    std::string_view SecondName = {};  // an alias accepted when reading
    bool SkipsEmpty = false;           // not written when empty
    bool IsRemote = false;             // remote configuration may override it
    std::string_view RemoteKey = {};   // empty: the default key, "Module_Field"
    RemoteRange Range = RemoteRange::Any;
    bool HasEffect = true;          // false: nothing reads it, and --print-config tells so
    std::string_view Heading = {};  // the title of a group of fields that starts with this one

    Field& AlsoNamed(std::string_view name) {
        SecondName = name;
        return *this;
    }
    Field& SkipEmpty() {
        SkipsEmpty = true;
        return *this;
    }
    Field& Remote(std::string_view key = {}) {
        IsRemote = true;
        RemoteKey = key;
        return *this;
    }
    // Both also for a text of several numbers, such as "40,60,90".
    Field& NotNegative() {
        Range = RemoteRange::NotNegative;
        return *this;
    }
    Field& Positive() {
        Range = RemoteRange::Positive;
        return *this;
    }
    Field& WithoutEffect() {
        HasEffect = false;
        return *this;
    }
    Field& Under(std::string_view heading) {
        Heading = heading;
        return *this;
    }

    void* In(void* record) const { return static_cast<char*>(record) + Offset; }
    const void* In(const void* record) const { return static_cast<const char*>(record) + Offset; }
};

struct Type {
    ::Kind Kind = Kind::Record;
    std::string_view Name;
    std::size_t Size = 0;

    std::vector<Field> Fields = {};          // Record
    std::span<const EnumValue> Values = {};  // Enum

    // Int, Enum
    std::int64_t (*Number)(const void*) = nullptr;
    bool (*SetNumber)(void*, std::int64_t) = nullptr;  // returns false and changes nothing if out of range

    // Worded, Asset, Json
    std::string (*Word)(const void*) = nullptr;
    bool (*SetWord)(void*, std::string_view) = nullptr;  // returns false and changes nothing if unparsable

    void (*PointAt)(void*, const void* asset) = nullptr;  // Asset

    // Optional, List, Map
    const Type& (*ElementType)() = nullptr;
    std::size_t (*Count)(const void*) = nullptr;
    void* (*At)(void*, std::size_t) = nullptr;
    void (*Clear)(void*) = nullptr;
    void* (*Add)(void*) = nullptr;                             // Optional, List: returns the new element
    void (*Remove)(void*, std::size_t) = nullptr;              // List
    std::string (*KeyAt)(const void*, std::size_t) = nullptr;  // Map
    void* (*AddKey)(void*, std::string_view) = nullptr;        // Map: null if the key does not parse

    // Choice
    const Type* (*ClassOf)(const void*) = nullptr;  // null for none
    void* (*RecordOf)(const void*) = nullptr;
    bool (*Choose)(void*, std::string_view className) = nullptr;  // creates the record; false for an unknown class
    std::vector<std::string_view> (*ClassNames)() = nullptr;

    const void* ElementAt(const void* value, std::size_t i) const { return At(const_cast<void*>(value), i); }
    const Field* Find(std::string_view name) const;  // null when no field has that name
};

// A value as human-readable text: 2.5, true, Compass, #FFBC33FF. Empty for types without a text form.
std::string ToText(const Type& type, const void* value);

// Returns false and leaves the value unchanged if the text does not parse. Parsing ignores the locale.
bool FromText(const Type& type, void* value, std::string_view text);

bool Equal(const Type& type, const void* a, const void* b);

// Calls the filter for every asset reference in a value, recursively, with its type and its path ("Maps[2]"). A
// reference for which the filter returns false is cleared, or removed from its list.
using AssetFilter = std::function<bool(const Type& type, void* ref, const std::string& place)>;
void FilterAssets(const Type& type, void* value, const AssetFilter& stays, const std::string& place = {});
