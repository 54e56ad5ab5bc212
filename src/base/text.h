// Values as text and back. The same in every country: a point, never a comma, whatever the phone is set to.
#pragma once

#include "base/clock.h"
#include "base/math.h"

#include <string>
#include <string_view>

// Shortest text that reads back as the same number.
std::string ToText(float value);
std::string ToText(double value);
std::string ToText(std::int64_t value);

std::string ToText(Color value);     // #RRGGBBAA
std::string ToText(DateTime value);  // 2027-01-02T03:04:05.5Z
std::string ToText(TimeSpan value);  // 1.02:03:04.5: days, hours, minutes, seconds

// False, and the value stays, where the text is something else.
bool FromText(std::string_view text, float& value);
bool FromText(std::string_view text, double& value);
bool FromText(std::string_view text, std::int64_t& value);
bool FromText(std::string_view text, bool& value);      // true or false, in any letter case
bool FromText(std::string_view text, Color& value);     // also #RRGGBB
bool FromText(std::string_view text, DateTime& value);  // without a zone it is UTC
bool FromText(std::string_view text, TimeSpan& value);  // also plain seconds: 1.5

std::string_view Trimmed(std::string_view text);
bool EqualAnyCase(std::string_view a, std::string_view b);  // of Latin letters

void AddLetter(std::string& text, char32_t letter);  // as UTF-8
