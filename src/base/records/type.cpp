/*
 * Works on values whose type is known only at run time: a Type tells the kind of value behind an
 * untyped pointer, and each function switches on that kind. Optionals, lists, maps, records and
 * choices are handled by recursion into their parts, down to plain values. Throughout, the pointer
 * must really point to a value of the given Type, since nothing here can check it.
 */
#include "base/records/type.h"

#include "base/core/enums.h"
#include "base/records/fields.h"
#include "base/text/text.h"

#include <fmt/format.h>

#include <algorithm>

namespace {

template <class T>
const T& As(const void* value) {
    return *static_cast<const T*>(value);
}
template <class T>
T& As(void* value) {
    return *static_cast<T*>(value);
}

}  // namespace

// Keeps the member's distance from the start of the record, so one Field serves every instance;
// the member must therefore lie inside that record. valueType is stored and not called, so a
// record that contains a list of its own type does not recurse here.
Field& FieldList::Add(const char* name, const void* member, const Type& (*valueType)()) {
    const auto offset = static_cast<std::size_t>(static_cast<const char*>(member) - record);
    return type.Fields.emplace_back(Field{.Name = name, .Offset = offset, .ValueType = valueType});
}

std::string_view fields::PlainName(std::string_view written) {
    // "std::string_view fields::NameOfType() [T = ui::Popup]"
    written.remove_prefix(written.find("T = ") + 4);
    // Drops the closing bracket, leaving "ui::Popup", which ReadableName shortens to "Popup". The
    // result can point into the given text, which must outlive it.
    written.remove_suffix(1);
    return ReadableName(written);
}

std::string_view fields::ReadableName(std::string_view written) {
    const std::size_t plainEnd = written.find('<');  // colons inside < > belong to other names
    // For "std::vector<ui::Popup>" only "std::vector" is searched, so the name becomes
    // "vector<ui::Popup>" and matches the row for lists. A name without a colon is kept whole.
    const std::size_t colon = written.substr(0, plainEnd).rfind(':');
    const std::string_view name = colon == written.npos ? written : written.substr(colon + 1);
    // Names of the standard library tell an author nothing, so messages say how such a value is written.
    constexpr std::pair<std::string_view, std::string_view> Readable[] = {
        {"time_point<", "date such as 2026-05-31T18:00:00Z"},
        {"duration<", "time span such as 1.02:30:00"},
        {"basic_string<", "text in quotes"},
        {"double", "number"},
        {"float", "number"},
        {"vector<", "list in [ ]"},
        {"OrderedMap<", "group in { }"},
    };
    const auto found = std::ranges::find_if(Readable, [name](const auto& row) { return name.starts_with(row.first); });
    return found == std::end(Readable) ? name : found->second;
}

const Field* Type::Find(std::string_view name) const {
    for (const Field& field : Fields) {
        // The check for an empty second name keeps an empty search name from matching each field
        // that has no second one.
        if (field.Name == name || (!field.SecondName.empty() && field.SecondName == name)) return &field;
    }
    return nullptr;
}

std::string ToText(const Type& type, const void* value) {
    switch (type.Kind) {
        case Kind::Bool:
            return As<bool>(value) ? "true" : "false";
        case Kind::Int:
            return ToText(type.Number(value));
        case Kind::Float:
            return ToText(As<float>(value));
        case Kind::Double:
            return ToText(As<double>(value));
        case Kind::Text:
            return As<std::string>(value);
        case Kind::Enum:
            for (const EnumValue& known : type.Values) {
                if (known.Number == type.Number(value)) return std::string(known.Name);
            }
            // A number without a name is written as digits, which FromText accepts again if
            // SetNumber does.
            return ToText(type.Number(value));
        case Kind::Worded:
        case Kind::Asset:
        case Kind::Json:
            return type.Word(value);
        case Kind::Optional:
            // An empty optional and one that holds an empty text both give "", so the result
            // cannot tell them apart.
            return type.Count(value) ? ToText(type.ElementType(), type.ElementAt(value, 0)) : "";
        case Kind::List:
        case Kind::Map:
        case Kind::Record:
        case Kind::Choice:
            return {};
    }
    return {};
}

bool FromText(const Type& type, void* value, std::string_view text) {
    switch (type.Kind) {
        case Kind::Bool:
            return FromText(text, As<bool>(value));
        case Kind::Int: {
            std::int64_t number = 0;
            // Parsing with 64 bits first lets SetNumber see the whole number and refuse one that
            // does not fit the member.
            return FromText(text, number) && type.SetNumber(value, number);
        }
        case Kind::Float:
            return FromText(text, As<float>(value));
        case Kind::Double:
            return FromText(text, As<double>(value));
        case Kind::Text:
            As<std::string>(value) = text;
            return true;
        case Kind::Enum: {
            for (const EnumValue& known : type.Values) {
                // Names go before numbers: "Hard" is looked up first, and only a text that matches
                // no name is tried as digits.
                if (known.Name == text) return type.SetNumber(value, known.Number);
            }
            std::int64_t number = 0;
            return FromText(text, number) && type.SetNumber(value, number);
        }
        case Kind::Worded:
        case Kind::Asset:
        case Kind::Json:
            return type.SetWord(value, text);
        case Kind::Optional: {
            if (type.Count(value)) return FromText(type.ElementType(), type.At(value, 0), text);
            // An empty optional needs an element to parse into. If the text does not fit, the
            // element is removed again, so a failure leaves the optional empty as before.
            const bool fits = FromText(type.ElementType(), type.Add(value), text);
            if (!fits) type.Clear(value);
            return fits;
        }
        case Kind::List:
        case Kind::Map:
        case Kind::Record:
        case Kind::Choice:
            return false;
    }
    return false;
}

bool Equal(const Type& type, const void* a, const void* b) {
    switch (type.Kind) {
        case Kind::Bool:
            return As<bool>(a) == As<bool>(b);
        case Kind::Int:
        case Kind::Enum:
            return type.Number(a) == type.Number(b);
        case Kind::Float:
            // Plain floating point comparison: 0 equals -0, and a NaN makes a value unequal even
            // to itself.
            return As<float>(a) == As<float>(b);
        case Kind::Double:
            return As<double>(a) == As<double>(b);
        case Kind::Text:
            return As<std::string>(a) == As<std::string>(b);
        case Kind::Worded:
        case Kind::Asset:
        case Kind::Json:
            return type.Word(a) == type.Word(b);
        case Kind::Optional:
        case Kind::List:
        case Kind::Map: {
            const std::size_t count = type.Count(a);
            if (count != type.Count(b)) return false;
            for (std::size_t i = 0; i < count; ++i) {
                // Maps are compared by position, so {"z":1,"a":2} and {"a":2,"z":1} differ.
                if (type.Kind == Kind::Map && type.KeyAt(a, i) != type.KeyAt(b, i)) return false;
                if (!Equal(type.ElementType(), type.ElementAt(a, i), type.ElementAt(b, i))) return false;
            }
            return true;
        }
        case Kind::Record:
            for (const Field& field : type.Fields) {
                if (!Equal(field.ValueType(), field.In(a), field.In(b))) return false;
            }
            return true;
        case Kind::Choice: {
            const Type* chosen = type.ClassOf(a);
            // Two empty choices are equal. Classes are compared by the address of their Type, and
            // the records only once both have the same one, because Equal reads both sides as that
            // type.
            return chosen == type.ClassOf(b) && (!chosen || Equal(*chosen, type.RecordOf(a), type.RecordOf(b)));
        }
    }
    return false;
}

// Empties the asset references that `stays` refuses, at any depth. The place grows on the way
// down, as in "Items[2].Sound", and tells the filter where the reference was found.
void FilterAssets(const Type& type, void* value, const AssetFilter& stays, const std::string& place) {
    switch (type.Kind) {
        case Kind::Asset:
            // A reference that is already empty is not shown to the filter.
            if (!type.Word(value).empty() && !stays(type, value, place)) type.SetWord(value, {});
            break;
        case Kind::Optional:
        case Kind::List:
        case Kind::Map: {
            const Type& elementType = type.ElementType();
            // Only a list directly made of assets loses its emptied entries; optionals and maps
            // keep theirs with an empty reference.
            const bool isShortened = type.Kind == Kind::List && elementType.Kind == Kind::Asset;
            // `i` is the current position and `named` the original one. If b is refused in [a, b,
            // c], c moves to position 1 but is still reported as [2]. Count is asked again each
            // round because Remove shortens the list.
            for (std::size_t i = 0, named = 0; i < type.Count(value); ++named) {
                FilterAssets(elementType, type.At(value, i), stays, fmt::format("{}[{}]", place, named));
                // This also removes entries that were empty from the start.
                if (isShortened && elementType.Word(type.At(value, i)).empty()) {
                    type.Remove(value, i);
                } else {
                    ++i;
                }
            }
            break;
        }
        case Kind::Record:
            for (const Field& field : type.Fields) {
                // The dot is left out at the top, giving "Sound" and not ".Sound".
                FilterAssets(field.ValueType(), field.In(value), stays,
                             fmt::format("{}{}{}", place, place.empty() ? "" : ".", field.Name));
            }
            break;
        case Kind::Choice:
            // An empty choice has no class and is passed over. The place stays the same, so fields
            // of the chosen record read like fields of the choice itself.
            if (const Type* chosen = type.ClassOf(value)) FilterAssets(*chosen, type.RecordOf(value), stays, place);
            break;
        default:
            break;
    }
}
