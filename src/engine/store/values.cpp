/*
 * Converts flags, long integers, doubles, times and JSON records to and from the formats of a
 * KeyValues store. GetValue and SetValue choose the format from a runtime Type and pass the work
 * to the typed functions. Numbers kept as text are parsed by ReadNumber and records by GetRecord;
 * both hand text they cannot parse to KeepAside, which copies it to a spare key before a later
 * write replaces it.
 */
#include "engine/store/values.h"

#include "base/core/log.h"
#include "base/records/json.h"

#include <algorithm>

static const Logger logger{"Store"};

// Looks for a free name in the order key.unreadable, key.unreadable-2, key.unreadable-3. If one of
// them already holds the same text, it returns before the log line, so reading the same bad value
// again neither warns nor copies twice.
void KeepAside(KeyValues& values, std::string_view key, std::string_view text, std::string_view reason) {
    std::string aside = fmt::format("{}.unreadable", key);
    for (int number = 2; values.Has(aside); ++number) {
        if (values.GetText(aside) == text) return;
        aside = fmt::format("{}.unreadable-{}", key, number);
    }
    logger.Warn("'{}' cannot be read and is kept aside: {}", key, reason);
    values.SetText(aside, text);
}

template <class T>
bool ReadNumber(KeyValues& values, std::string_view key, T& number) {
    const std::string text = values.GetText(key);
    if (text.empty()) return false;
    // The comma is replaced in a copy: "3,5" is parsed as 3.5, while KeepAside still gets the text
    // as it was stored.
    std::string withPoint = text;
    std::replace(withPoint.begin(), withPoint.end(), ',', '.');
    if (FromText(withPoint, number)) return true;
    KeepAside(values, key, text, "it is no number");
    return false;
}
template bool ReadNumber(KeyValues&, std::string_view, int&);
template bool ReadNumber(KeyValues&, std::string_view, std::int64_t&);
template bool ReadNumber(KeyValues&, std::string_view, float&);
template bool ReadNumber(KeyValues&, std::string_view, double&);

bool GetFlag(KeyValues& values, std::string_view key, bool missing) { return values.GetInt(key, missing) == 1; }
void SetFlag(KeyValues& values, std::string_view key, bool value) { values.SetInt(key, value); }

std::int64_t GetLong(KeyValues& values, std::string_view key, std::int64_t missing) {
    // The parameter doubles as the result: it keeps the caller's fallback unless a number is read
    // into it.
    ReadNumber(values, key, missing);
    return missing;
}
void SetLong(KeyValues& values, std::string_view key, std::int64_t value) { values.SetText(key, ToText(value)); }

double GetDouble(KeyValues& values, std::string_view key, double missing) {
    ReadNumber(values, key, missing);
    return missing;
}
void SetDouble(KeyValues& values, std::string_view key, double value) { values.SetText(key, ToText(value)); }

DateTime GetTime(KeyValues& values, std::string_view key, DateTime missing) {
    constexpr double LastYear = 253'402'300'800;
    const double seconds = GetDouble(values, key, -1);
    // A failed read gives -1 and so returns missing, as does NaN, which fails both comparisons.
    // Negative seconds, that is times before 1970, also count as missing.
    return seconds >= 0 && seconds < LastYear ? FromUnixSeconds(seconds) : missing;
}
void SetTime(KeyValues& values, std::string_view key, DateTime value) { SetDouble(values, key, UnixSeconds(value)); }

bool GetRecord(KeyValues& values, std::string_view key, const Type& type, void* record) {
    if (!values.Has(key)) return false;
    const std::string text = values.GetText(key);
    const std::string_view content = Trimmed(text);
    // An empty text or a JSON null counts as no record and is not kept aside.
    if (content.empty() || content == "null") return false;
    Problems problems;
    if (ReadJson(text, type, record, problems, {.File = key})) return true;
    KeepAside(values, key, text, problems.Text());
    return false;
}

void SetRecord(KeyValues& values, std::string_view key, const Type& type, const void* record) {
    values.SetText(key, WriteJson(type, record));
}

namespace {

template <class T>
T& As(void* value) {
    return *static_cast<T*>(value);
}
template <class T>
const T& As(const void* value) {
    return *static_cast<const T*>(value);
}

// Enums go through int whatever their size.
bool FitsInt(const Type& type) { return type.Kind == Kind::Enum || (type.Kind == Kind::Int && type.Size <= 4); }

}  // namespace

bool GetValue(KeyValues& values, std::string_view key, const Type& type, void* value) {
    // DateTime is recognised by the address of its Type, before the Kind is looked at, so that its
    // Kind cannot send it to another branch.
    if (&type == &TypeOf<DateTime>()) {
        As<DateTime>(value) = GetTime(values, key, As<DateTime>(value));
    } else if (FitsInt(type)) {
        // The current value is the fallback, so a missing key writes back what is already there.
        return type.SetNumber(value, values.GetInt(key, static_cast<int>(type.Number(value))));
    } else if (type.Kind == Kind::Int) {
        return type.SetNumber(value, GetLong(values, key, type.Number(value)));
    } else if (type.Kind == Kind::Bool) {
        As<bool>(value) = GetFlag(values, key, As<bool>(value));
    } else if (type.Kind == Kind::Float) {
        As<float>(value) = values.GetFloat(key, As<float>(value));
    } else if (type.Kind == Kind::Double) {
        As<double>(value) = GetDouble(values, key, As<double>(value));
    } else if (type.Kind == Kind::Text) {
        As<std::string>(value) = values.GetText(key, As<std::string>(value));
    } else {
        return GetRecord(values, key, type, value);
    }
    return true;
}

// Tests in the same order as GetValue. A type that took different branches in the two would be
// written in one format and read in another.
void SetValue(KeyValues& values, std::string_view key, const Type& type, const void* value) {
    if (&type == &TypeOf<DateTime>()) {
        SetTime(values, key, As<DateTime>(value));
    } else if (FitsInt(type)) {
        values.SetInt(key, static_cast<int>(type.Number(value)));
    } else if (type.Kind == Kind::Int) {
        SetLong(values, key, type.Number(value));
    } else if (type.Kind == Kind::Bool) {
        SetFlag(values, key, As<bool>(value));
    } else if (type.Kind == Kind::Float) {
        values.SetFloat(key, As<float>(value));
    } else if (type.Kind == Kind::Double) {
        SetDouble(values, key, As<double>(value));
    } else if (type.Kind == Kind::Text) {
        values.SetText(key, As<std::string>(value));
    } else {
        SetRecord(values, key, type, value);
    }
}
