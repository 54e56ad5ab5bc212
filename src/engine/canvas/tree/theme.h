// The theme's values from content/interface/theme.json: named colours in several palettes, text styles, spacing and
// timings.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "base/containers/ordered_map.h"
#include "base/math/math.h"

class Problems;

struct FontStyle {
    float Size = 0;
    int Weight = 800;
};

// How a transition runs, such as "popupIn" of the theme's section "motion".
struct TransitionStyle {
    float Seconds = 0;
    std::string Ease = "outQuad";
    float Scale = 1, FromScale = 1, ToScale = 1;
    float Overshoot = 1.70158f;
};

struct ButtonColors {
    std::string Face, Light, Lip, Text;
};

class Theme {
public:
    // Returns false and changes nothing if the JSON is invalid.
    bool Read(std::string_view json, const std::string& file, Problems& problems);

    // Switches to the named palette. Returns false if there is none.
    bool ChoosePalette(std::string_view palette);
    const std::string& Palette() const { return palette; }
    std::vector<std::string_view> PaletteNames() const;

    // Colours are numbered from 1, the same in all palettes. An unknown name gives 0.
    std::uint32_t ColorNumber(std::string_view name) const;
    Color ColorOf(std::uint32_t number) const { return number < colors.size() ? colors[number] : Color{}; }
    Color ColorOf(std::string_view name) const { return ColorOf(ColorNumber(name)); }
    std::vector<std::string_view> ColorNames() const;

    struct Data {
        OrderedMap<std::string, OrderedMap<std::string, Color>> Palettes;
        OrderedMap<std::string, ButtonColors> Buttons;
        OrderedMap<std::string, FontStyle> FontStyles;
        std::string Font = "Baloo 2";
        float LineHeight = 1.2f, SmallestFontSize = 24;
        OrderedMap<std::string, float> Radius, Space;
        float DimmerAlpha = 0.66f;
        OrderedMap<std::string, TransitionStyle> Transitions;
    };
    const Data& Values() const { return values; }
    TransitionStyle TransitionOf(std::string_view name) const;  // an unknown name gives an instant transition

private:
    Data values;
    std::string palette = "Default";
    std::vector<Color> colors;  // of the palette, by number
};
