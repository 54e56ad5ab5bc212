#pragma once

#include <string>
#include <string_view>

#include "base/math/math.h"

// A colour of an offer's screen. On the wire it is an HTML colour without the "#"; null stands for black.
struct OfferColor {
    Color Value{0, 0, 0, 1};
};

std::string ToText(const OfferColor& color);  // RRGGBB

// Reads RGB, RGBA, RRGGBB or RRGGBBAA. Any other text is transparent, so that one bad colour does not cost the offer.
bool FromText(std::string_view text, OfferColor& color);
