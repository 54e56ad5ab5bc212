/*
 * Turns a colour name or a hexadecimal text into a colour. Names are tried first, then short forms
 * are widened to full ones so that FromText has to read just one notation.
 */
#include "services/publisher/popups/html_color.h"

#include <cstdint>

#include "base/text/text.h"

namespace {

struct NamedColor {
    std::string_view Name;
    // Red is in the highest byte and alpha in the lowest, so 0xFF0000FF is opaque red.
    std::uint32_t Rgba;
};

constexpr NamedColor NamedColors[] = {
    {"aqua", 0x00FFFFFF},   {"black", 0x000000FF},   {"blue", 0x0000FFFF},    {"brown", 0xA52A2AFF},
    {"cyan", 0x00FFFFFF},   {"fuchsia", 0xFF00FFFF}, {"gray", 0x808080FF},    {"green", 0x008000FF},
    {"grey", 0x808080FF},   {"lime", 0x00FF00FF},    {"magenta", 0xFF00FFFF}, {"maroon", 0x800000FF},
    {"navy", 0x000080FF},   {"olive", 0x808000FF},   {"orange", 0xFFA500FF},  {"purple", 0x800080FF},
    {"red", 0xFF0000FF},    {"silver", 0xC0C0C0FF},  {"teal", 0x008080FF},    {"white", 0xFFFFFFFF},
    {"yellow", 0xFFFF00FF},
};

}  // namespace

std::optional<Color> ParseHtmlColor(std::string_view text) {
    for (const NamedColor& color : NamedColors) {
        if (EqualAnyCase(text, color.Name)) return Color::FromHex(color.Rgba);
    }
    if (!text.starts_with('#')) return {};

    // Up to five characters, the "#" included, count as short. Their digits are doubled, so "#F80"
    // becomes "#FF8800" and "#F80C" becomes "#FF8800CC", while longer texts pass unchanged.
    const bool isShort = text.size() <= std::string_view("#RGBA").size();
    std::string full = "#";
    for (const char digit : text.substr(1)) full.append(isShort ? 2 : 1, digit);
    if (Color color; FromText(full, color)) return color;
    return {};
}
