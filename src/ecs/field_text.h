// Converts record fields to text, for debug output and for index keys. With text keys one table type serves strings,
// numbers, enumerations, entities and shared objects.
#pragma once

#include <string>
#include <string_view>
#include <type_traits>

namespace ecs {

std::string NumberText(double number);
std::string AddressText(const void* object);

template <class T>
std::string FieldText(const T& value) {
    if constexpr (std::is_same_v<T, const char*>) {
        return value ? value : "null";
    } else if constexpr (std::is_convertible_v<const T&, std::string_view>) {
        return std::string(std::string_view(value));
    } else if constexpr (std::is_same_v<T, bool>) {
        return value ? "true" : "false";
    } else if constexpr (std::is_enum_v<T>) {
        return std::to_string(static_cast<long long>(value));
    } else if constexpr (std::is_integral_v<T>) {
        return std::to_string(value);
    } else if constexpr (std::is_floating_point_v<T>) {
        return NumberText(value);
    } else if constexpr (std::is_pointer_v<T>) {
        return AddressText(reinterpret_cast<const void*>(value));
    } else if constexpr (requires { AddressText(value.get()); }) {
        return AddressText(value.get());
    } else if constexpr (requires { ToString(value); }) {
        return ToString(value);  // an entity
    } else if constexpr (requires { value.size(); }) {
        return "[" + std::to_string(value.size()) + "]";
    } else {
        return "...";
    }
}

// The printf-like callback for __builtin_dump_struct. Fields of types that printf cannot format are passed by address.
// The record is passed as volatile so that such an address can be told apart from a field that is a pointer.
struct FieldWriter {
    std::string& Text;
    bool* IsFirst = nullptr;  // set if only the first field's value is wanted

    template <class T>
    void operator()(const char*, const char*, const char*, const char* name, const volatile T& value) const {
        if (!IsFirst || *IsFirst) Add(name, FieldText(const_cast<const T&>(value)));
    }
    template <class T>
    void operator()(const char*, const char*, const char*, const char* name, volatile T* address) const {
        if (!IsFirst || *IsFirst) Add(name, FieldText(*const_cast<const T*>(address)));
    }
    void operator()(const char*, const char*, const char*, const char* name) const { Open(name); }
    void operator()(const char* format, const char* = {}) const { Close(format); }

private:
    void Add(const char* name, const std::string& value) const;
    void Open(const char* name) const;
    void Close(const char* format) const;
};

template <class T>
std::string FieldsText(const T& record) {
    std::string text;
    __builtin_dump_struct(const_cast<volatile T*>(&record), FieldWriter{text});
    return text;
}
template <class T>
std::string FirstField(const T& record) {
    std::string text;
    bool isFirst = true;
    __builtin_dump_struct(const_cast<volatile T*>(&record), FieldWriter{text, &isFirst});
    return text;
}

}  // namespace ecs
