// Conversions between values and text. They ignore the locale: the decimal separator is always a point.
#pragma once

#include "base/core/clock.h"
#include "base/math/math.h"

#include <initializer_list>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

// Shortest text that reads back as the same number.
std::string ToText(float value);
std::string ToText(double value);
std::string ToText(std::int64_t value);
inline std::string ToText(int value) { return ToText(std::int64_t{value}); }

std::string ToText(Color value);     // #RRGGBBAA
std::string ToText(DateTime value);  // 2027-01-02T03:04:05.5Z
std::string ToText(TimeSpan value);  // 1.02:03:04.5: days, hours, minutes, seconds

// These return false and leave the value unchanged if the text does not parse.
bool FromText(std::string_view text, float& value);
bool FromText(std::string_view text, double& value);
bool FromText(std::string_view text, std::int64_t& value);
bool FromText(std::string_view text, int& value);
bool FromText(std::string_view text, bool& value);      // true or false, in any letter case
bool FromText(std::string_view text, Color& value);     // also #RRGGBB
bool FromText(std::string_view text, DateTime& value);  // without a zone it is UTC
bool FromText(std::string_view text, TimeSpan& value);  // also plain seconds: 1.5

// An argument of FormatText.
using TextValue = std::variant<std::string_view, std::int64_t, float, double, TimeSpan, DateTime>;

// FormatText("{0:00}:{1:00}", {minutes, seconds}). After the colon stands one of
//     0  00  00.000  0.0#  #,0     digits and decimals; halves go away from zero
//     F2  N2  D5                   two decimals; the same in groups of thousands; five digits
//     %d  hh  mm  ss  dd\.hh\:mm   parts of a time span; of a date yyyy MM dd HH mm ss
// A placeholder without an argument is left as it is, because a faulty translation must not stop the game.
std::string FormatText(std::string_view pattern, std::initializer_list<TextValue> values);
std::string FormatValue(const TextValue& value, std::string_view format);

std::string UnderscoreCase(std::string_view name);  // "MagnifyingGlass" gives "magnifying_glass"
std::string LowerCase(std::string_view text);       // Latin letters only
std::string ReplaceFirst(std::string_view text, std::string_view search, std::string_view replacement);
// `search` must not be empty.
std::string ReplaceAll(std::string text, std::string_view search, std::string_view replacement);

std::string_view Trimmed(std::string_view text);
std::vector<std::string_view> Split(std::string_view text, char at = ',');  // returns at least one part
bool EqualAnyCase(std::string_view a, std::string_view b);                  // ignores the case of Latin letters

void AddLetter(std::string& text, char32_t letter);  // as UTF-8
