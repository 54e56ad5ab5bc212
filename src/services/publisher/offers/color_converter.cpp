#include "services/publisher/offers/color_converter.h"

#include "base/text/text.h"

std::string ToText(const OfferColor& color) { return ToText(color.Value).substr(1, 6); }

bool FromText(std::string_view text, OfferColor& color) {
    const std::size_t repeats = text.size() <= 4 ? 2 : 1;
    std::string hex = "#";
    for (const char digit : text) hex.append(repeats, digit);
    color.Value = {0, 0, 0, 0};
    FromText(hex, color.Value);
    return true;
}
