// Colours as the publisher's server writes them.
#pragma once

#include <optional>
#include <string_view>

#include "base/math/math.h"

// Reads #RGB, #RGBA, #RRGGBB, #RRGGBBAA or a name such as "red".
std::optional<Color> ParseHtmlColor(std::string_view text);
