// Stores other types as integers, floats and strings. Existing saves must stay readable: numbers are written without
// regard to the locale, and a decimal comma in an old save is accepted.
#pragma once

#include "base/core/clock.h"
#include "base/records/fields.h"
#include "engine/store/key_values.h"

#include <optional>

// For an unreadable value these return `missing`. The value is copied to "<key>.unreadable", because the next write
// will replace it.
bool GetFlag(KeyValues& values, std::string_view key, bool missing = false);
std::int64_t GetLong(KeyValues& values, std::string_view key, std::int64_t missing = 0);
double GetDouble(KeyValues& values, std::string_view key, double missing = 0);
DateTime GetTime(KeyValues& values, std::string_view key, DateTime missing = {});

void SetFlag(KeyValues& values, std::string_view key, bool value);  // 1 or 0
void SetLong(KeyValues& values, std::string_view key, std::int64_t value);
void SetDouble(KeyValues& values, std::string_view key, double value);
void SetTime(KeyValues& values, std::string_view key, DateTime value);  // seconds since 1970

// Returns false if the key is missing or unreadable.
bool GetRecord(KeyValues& values, std::string_view key, const Type& type, void* record);
void SetRecord(KeyValues& values, std::string_view key, const Type& type, const void* record);

template <class T>
std::optional<T> GetRecord(KeyValues& values, std::string_view key) {
    std::optional<T> record(std::in_place);
    if (!GetRecord(values, key, TypeOf<T>(), &*record)) record.reset();
    return record;
}
template <class T>
void SetRecord(KeyValues& values, std::string_view key, const T& record) {
    SetRecord(values, key, TypeOf<T>(), &record);
}

// Logs that the value of the key cannot be read and keeps its text as "<key>.unreadable", once for each text.
void KeepAside(KeyValues& values, std::string_view key, std::string_view text, std::string_view reason);

// A number that stands there as text. False, and `number` stays, where there is none.
template <class T>  // int, std::int64_t, float, double
bool ReadNumber(KeyValues& values, std::string_view key, T& number);

// Reads or writes a value of any type in the matching format above. If the key is missing or unreadable, `value` keeps
// what it has. Only a record or a list may be half read: GetValue then returns false, and `value` must not be used.
bool GetValue(KeyValues& values, std::string_view key, const Type& type, void* value);
void SetValue(KeyValues& values, std::string_view key, const Type& type, const void* value);
