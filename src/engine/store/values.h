// How the game keeps values of other kinds among integers, floats and texts. What a save holds in this form stays
// readable: numbers are written the same in every country, and a comma in an old one is understood.
#pragma once

#include "base/core/clock.h"
#include "base/records/fields.h"
#include "engine/store/key_values.h"

#include <optional>

// What cannot be read is answered with `missing`, and kept under "<key>.unreadable", for the next write will replace
// it.
bool GetFlag(KeyValues& values, std::string_view key, bool missing = false);
std::int64_t GetLong(KeyValues& values, std::string_view key, std::int64_t missing = 0);
double GetDouble(KeyValues& values, std::string_view key, double missing = 0);
DateTime GetTime(KeyValues& values, std::string_view key, DateTime missing = {});

void SetFlag(KeyValues& values, std::string_view key, bool value);  // 1 or 0
void SetLong(KeyValues& values, std::string_view key, std::int64_t value);
void SetDouble(KeyValues& values, std::string_view key, double value);
void SetTime(KeyValues& values, std::string_view key, DateTime value);  // seconds since 1970

// False where there is none or it cannot be read.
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

// A number that stands there as text. False, and `number` stays, where there is none.
template <class T>  // int, std::int64_t, float, double
bool ReadNumber(KeyValues& values, std::string_view key, T& number);

// Any value, kept in the form above that suits its type. False where there is none that can be read; `value`, which was
// the default, is then of no use.
bool GetValue(KeyValues& values, std::string_view key, const Type& type, void* value);
void SetValue(KeyValues& values, std::string_view key, const Type& type, const void* value);
