/*
 * Converts offer colours between their wire text and Color, adding the "#" for reading and
 * dropping it, with any alpha digits, for writing.
 */
#include "services/publisher/offers/color_converter.h"

#include "base/text/text.h"
#include "services/publisher/popups/html_color.h"

std::string ToText(const OfferColor& color) { return ToText(color.Value).substr(1, 6); }

bool FromText(std::string_view text, OfferColor& color) {
    color.Value = ParseHtmlColor("#" + std::string(text)).value_or(Color{0, 0, 0, 0});
    return true;
}
