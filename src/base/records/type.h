// What a value looks like, known while the game runs: its kind and, for a record, its fields by name. Made from the
// field lists (fields.h). All that treats records alike stands on it: JSON, remote values, bindings, debug pages.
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
    Worded,    // has a text form of its own: a colour, a time
    Asset,     // the key of an asset; the type's name says of what class
    Json,      // any JSON value, kept as text
    Optional,  // a list of at most one
    List,
    Map,     // a list whose elements have a key
    Record,  // fields
    Choice,  // a record of one of several classes, or none
};

struct Field {
    std::string_view Name;
    std::size_t Offset = 0;
    const Type& (*ValueType)() = nullptr;

    std::string_view SecondName = {};  // also understood when reading
    bool SkipsEmpty = false;           // not written while it holds nothing
    bool IsRemote = false;             // the publisher may change it from afar
    std::string_view RemoteKey = {};   // where it is not the usual "Module_Field"
    std::string_view Heading = {};     // of the group that begins here

    Field& AlsoNamed(std::string_view name) { return SecondName = name, *this; }
    Field& SkipEmpty() { return SkipsEmpty = true, *this; }
    Field& Remote(std::string_view key = {}) { return IsRemote = true, RemoteKey = key, *this; }
    Field& Under(std::string_view heading) { return Heading = heading, *this; }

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
    bool (*SetNumber)(void*, std::int64_t) = nullptr;  // false, and nothing changed, for what does not fit

    // Worded, Asset, Json
    std::string (*Word)(const void*) = nullptr;
    bool (*SetWord)(void*, std::string_view) = nullptr;  // false, and nothing changed, for what it does not understand

    void (*PointAt)(void*, const void* asset) = nullptr;  // Asset

    // Optional, List, Map
    const Type& (*ElementType)() = nullptr;
    std::size_t (*Count)(const void*) = nullptr;
    void* (*At)(void*, std::size_t) = nullptr;
    void (*Clear)(void*) = nullptr;
    void* (*Add)(void*) = nullptr;                             // Optional, List: the new element
    void (*Remove)(void*, std::size_t) = nullptr;              // List
    std::string (*KeyAt)(const void*, std::size_t) = nullptr;  // Map
    void* (*AddKey)(void*, std::string_view) = nullptr;        // Map: null for what is no key

    // Choice
    const Type* (*ClassOf)(const void*) = nullptr;  // null for none
    void* (*RecordOf)(const void*) = nullptr;
    bool (*Choose)(void*, std::string_view className) = nullptr;  // a new record; false for an unknown class

    const void* ElementAt(const void* value, std::size_t i) const { return At(const_cast<void*>(value), i); }
    const Field* Find(std::string_view name) const;  // null when no field has that name
};

// A value as one reads and writes it by hand: 2.5, true, Compass, #FFBC33FF. Empty for what has no such form.
std::string ToText(const Type& type, const void* value);

// False, and the value stays, where the text does not fit. Numbers are read the same in every country.
bool FromText(const Type& type, void* value, std::string_view text);

bool Equal(const Type& type, const void* a, const void* b);

// Asks of every asset that a value names, however deep, whether it stays. The reference to one that does not is
// emptied, or taken out of its list. Told are the reference, its type, and where it stands: "Maps[2]".
using AssetFilter = std::function<bool(const Type& type, void* ref, const std::string& place)>;
void FilterAssets(const Type& type, void* value, const AssetFilter& stays, const std::string& place = {});
