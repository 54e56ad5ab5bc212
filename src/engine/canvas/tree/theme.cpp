/*
 * Loads the theme's JSON, checks it and answers lookups by name or colour number. The Fields
 * functions tie JSON keys to members, both for reading and for the walk over the font styles in
 * Read. Read fills a temporary ThemeFile, moves it into values once the checks pass, and then has
 * ChoosePalette rebuild the colour table. The palette "Default" sets the order of the colours, on
 * which all colour numbers depend.
 */
#include "engine/canvas/tree/theme.h"

#include "base/records/json.h"

namespace {

// The structure of theme.json, without the parts that only the art tools read.
struct TypeFile {
    std::string Font;
    float LineHeight = 0, SmallestOnScreen = 0;
    FontStyle Hero, Title, Big, Heading, Button, Name, Number, Body, Small, Tiny;
};
struct ShadowFile {
    float DimmerAlpha = 0;
};
// The file's sections differ from Theme::Data: Type and Shadow are read separately, and Read
// copies their values over.
struct ThemeFile {
    Theme::Data Values;
    TypeFile Type;
    ShadowFile Shadow;
};

}  // namespace

template <class F>
void Fields(F& f, FontStyle& l) {
    f("size", l.Size);
    f("weight", l.Weight);
}
template <class F>
void Fields(F& f, TransitionStyle& m) {
    f("seconds", m.Seconds);
    f("ease", m.Ease);
    f("scale", m.Scale);
    f("fromScale", m.FromScale);
    f("toScale", m.ToScale);
    f("overshoot", m.Overshoot);
}
template <class F>
void Fields(F& f, ButtonColors& b) {
    f("face", b.Face);
    f("light", b.Light);
    f("lip", b.Lip);
    f("text", b.Text);
}
template <class F>
void Fields(F& f, TypeFile& t) {
    f("font", t.Font);
    f("lineHeight", t.LineHeight);
    f("smallestOnScreen", t.SmallestOnScreen);
    f("hero", t.Hero);
    f("title", t.Title);
    f("big", t.Big);
    f("heading", t.Heading);
    f("button", t.Button);
    f("name", t.Name);
    f("number", t.Number);
    f("body", t.Body);
    f("small", t.Small);
    f("tiny", t.Tiny);
}
template <class F>
void Fields(F& f, ShadowFile& s) {
    f("dimmerAlpha", s.DimmerAlpha);
}
template <class F>
void Fields(F& f, ThemeFile& t) {
    f("palettes", t.Values.Palettes);
    f("buttons", t.Values.Buttons);
    f("type", t.Type);
    f("radius", t.Values.Radius);
    f("space", t.Values.Space);
    f("shadow", t.Shadow);
    f("motion", t.Values.Transitions);
}

bool Theme::Read(std::string_view json, const std::string& file, Problems& problems) {
    ThemeFile read;
    if (!ReadJson(json, read, problems, {.File = file})) return false;
    if (!read.Values.Palettes.Find("Default")) {
        problems.Add(file, 0, "there is no palette 'Default'");
        return false;
    }
    // Colour numbers are shared by all palettes, so every palette needs the same names.
    const auto& names = *read.Values.Palettes.Find("Default");
    for (const auto& [name, colors] : read.Values.Palettes) {
        // This checks one direction only. A colour that "Default" lacks is accepted in another
        // palette but gets no number.
        for (const auto& [color, value] : names) {
            if (!colors.Find(color)) {
                problems.Add(file, 0, "palette '{}' has no colour '{}'", name, color);
                return false;
            }
        }
    }

    values = std::move(read.Values);
    values.Font = read.Type.Font;
    values.LineHeight = read.Type.LineHeight;
    values.SmallestFontSize = read.Type.SmallestOnScreen;
    values.DimmerAlpha = read.Shadow.DimmerAlpha;
    // Picks the members of TypeFile whose type is FontStyle, recognised by the address of their
    // type description, and skips the font name and the two numbers. A new style therefore needs
    // only a member and its line in Fields.
    for (const Field& field : TypeOf<TypeFile>().Fields) {
        if (&field.ValueType() == &TypeOf<FontStyle>()) {
            values.FontStyles[std::string(field.Name)] = *static_cast<const FontStyle*>(field.In(&read.Type));
        }
    }
    // The table still holds colours of the old values, so it is rebuilt even if the palette keeps
    // its name. If that palette is gone, "Default" takes over, which the check above has found to
    // exist.
    if (!ChoosePalette(palette)) ChoosePalette("Default");
    return true;
}

bool Theme::ChoosePalette(std::string_view name) {
    const auto* found = values.Palettes.Find(std::string(name));
    if (!found) return false;
    palette = name;
    // Entry 0 is the plain Color{} that an unknown name leads to.
    colors.assign(1, Color{});
    // Goes by the order of "Default", not of the chosen palette. If "Default" lists ink, gold and
    // another lists gold, ink, then ink is 1 in both. Read has made sure that Find succeeds here.
    for (const auto& entry : *values.Palettes.Find("Default")) colors.push_back(*found->Find(entry.Key));
    return true;
}

// The views point into the keys of values, so they must not be kept across a successful Read.
std::vector<std::string_view> Theme::PaletteNames() const {
    std::vector<std::string_view> names;
    for (const auto& entry : values.Palettes) names.push_back(entry.Key);
    return names;
}

// The number is the position in "Default", so it can change when Read loads a file with another
// order.
std::uint32_t Theme::ColorNumber(std::string_view name) const {
    std::uint32_t number = 0;
    if (const auto* names = values.Palettes.Find("Default")) {
        for (const auto& entry : *names) {
            ++number;
            if (entry.Key == name) return number;
        }
    }
    return 0;
}

std::vector<std::string_view> Theme::ColorNames() const {
    std::vector<std::string_view> names;
    if (const auto* colors = values.Palettes.Find("Default")) {
        for (const auto& entry : *colors) names.push_back(entry.Key);
    }
    return names;
}

TransitionStyle Theme::TransitionOf(std::string_view name) const {
    const TransitionStyle* style = values.Transitions.Find(std::string(name));
    return style ? *style : TransitionStyle{};
}
