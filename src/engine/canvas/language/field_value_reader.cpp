/*
 * Turns the written text of one field into a FieldValue. FieldValueReader::Read looks up the
 * field's row, sets up a Reading for this one text and calls the method that suits the row's type.
 * Names of lengths, radii, letter sizes and colours are looked up in the theme. A method that
 * can't make sense of the text calls Fail, which notes a message in Fault and lets the method run
 * on to some value. Read hands that message back, so the value counts only when the message is
 * empty. Sound sets are stored in a list shared through the reader, and the field receives just
 * their index.
 */
#include "engine/canvas/language/field_value_reader.h"

#include <fmt/core.h>

#include <algorithm>
#include <array>
#include <limits>

#include "base/text/did_you_mean.h"
#include "base/text/text.h"
#include "engine/canvas/tree/theme.h"
#include "engine/draw/picture.h"

namespace canvas {

namespace {

using Names = std::vector<std::string_view>;

// Clamps to 16 bits; a larger length is practically unlimited anyway.
std::int16_t ToInt16(float value) {
    // The range is symmetric, from -32767 to 32767. The cast drops the fraction: 12.9 becomes 12,
    // and 50000 becomes 32767. Clamping has to come first, because casting a float that doesn't
    // fit is undefined.
    constexpr float Most = std::numeric_limits<std::int16_t>::max();
    return static_cast<std::int16_t>(std::clamp(value, -Most, Most));
}

// The views borrow the map's keys, which is enough for a hint that is put together at once.
template <class Map>
Names KeysOf(const Map& map) {
    Names keys;
    for (const auto& entry : map) keys.push_back(entry.Key);
    return keys;
}

// Parses one value. On an error Fault is set and the result must be ignored.
class Reading {
public:
    Reading(const Theme& theme, const FieldRow& row, std::string_view text)
        : theme(theme), values(theme.Values()), row(row), text(text) {}

    std::string Fault;

    FieldValue Number() {
        float number = 0;
        // grow=yes is another way to write grow=1. It must be tested before the parse, which would
        // refuse the word.
        if (row.Name == "grow" && text == "yes") return FieldValueOf(1.0f);
        if (!FromText(text, number)) Fail("number");
        return FieldValueOf(number);
    }

    FieldValue Count() {
        float number = 0;
        // A field of one byte takes 0 to 255, and 256 is a fault. A wider field has no upper limit
        // here, since ToInt16 clamps it: 40000 is stored as 32767. Negative numbers are refused
        // for both.
        const bool fits = FromText(text, number) && number >= 0 && (row.Size > 1 || number <= 255);
        if (!fits) return Fail("count");
        return row.Size == 1 ? FieldValueOf(static_cast<std::uint8_t>(number)) : FieldValueOf(ToInt16(number));
    }

    FieldValue FontSize() {
        float size = 0;
        // A number is tried before the names, so a font style whose name reads as a number can't
        // be reached.
        if (FromText(text, size)) return FieldValueOf(ToInt16(size));
        const FontStyle* named = values.FontStyles.Find(std::string(text));
        if (!named) return Fail("size of letters", KeysOf(values.FontStyles));
        return FieldValueOf(ToInt16(named->Size));
    }

    // A number, a name of the theme, or none.
    float Length(std::string_view part, const OrderedMap<std::string, float>& named, std::string_view what) {
        // The text "none" leaves the -1 in place, so -1 is how an absent length is stored. A
        // written -1 gives the same value.
        float length = -1;
        if (part == "none" || FromText(part, length)) return length;
        if (const float* found = named.Find(std::string(part))) return *found;
        // The part is passed on so that the hint is sought for this word and not for the whole
        // list. The 0 after it keeps one entry per part for Lengths.
        Fail(what, KeysOf(named), part);
        return 0;
    }

    // One number may stand for all, two for across and down.
    FieldValue Lengths(std::size_t count) {
        std::vector<float> lengths;
        for (const std::string_view part : Split(text)) lengths.push_back(Length(part, values.Space, "length"));
        // For four sides, "8" grows to 8 8 and then to 8 8 8 8, while "8 12" becomes 8 12 8 12.
        // The order of the two steps matters, as the second builds on the first. Three parts match
        // no count and are a fault.
        if (lengths.size() == 1) lengths.push_back(lengths[0]);
        if (lengths.size() == 2 && count == 4) lengths.insert(lengths.end(), {lengths[0], lengths[1]});
        if (lengths.size() != count) return Fail(fmt::format("list of {} lengths", count));
        // A vector keeps its fractions. Sides and pairs are cut to 16 bits below, and a pair
        // leaves the last two of the four numbers at 0.
        if (row.Type == FieldType::Vector) return FieldValueOf(Vec2{lengths[0], lengths[1]});
        std::array<std::int16_t, 4> whole{};
        std::transform(lengths.begin(), lengths.end(), whole.begin(), ToInt16);
        return FieldValueOf(whole);
    }

    FieldValue ColorOfTheme() {
        // Has to come before the lookup: there an unset colour means an unknown name, here it is
        // the wanted result.
        if (text == "none") return FieldValueOf(ColorRef());
        const ColorRef color = ColorRef::Named(theme.ColorNumber(text));
        return color.IsSet() ? FieldValueOf(color) : Fail("colour of the theme", theme.ColorNames());
    }

    FieldValue Bool() {
        if (text != "yes" && text != "no") Fail("yes or no");
        return FieldValueOf(text == "yes");
    }

    // right, top-left, centre
    FieldValue PlaceOf() {
        // A 0 marks an axis that the word says nothing about, so Start, Middle and End must all
        // differ from 0.
        static constexpr struct {
            std::string_view Name;
            canvas::Alignment Alignment;
        } Words[] = {{"left", {Start, 0}}, {"right", {End, 0}},          {"top", {0, Start}},
                     {"bottom", {0, End}}, {"centre", {Middle, Middle}}, {"none", {}}};
        Alignment place;
        for (const std::string_view part : Split(text, '-')) {
            const auto word =
                std::find_if(std::begin(Words), std::end(Words), [&](const auto& w) { return w.Name == part; });
            if (word == std::end(Words)) return Fail("place", {"left", "right", "top", "bottom", "centre"}, part);
            // The first word to set an axis wins. In "left-centre", left sets X to Start and
            // centre then fills only Y, which gives the middle of the left side.
            if (!place.X) place.X = word->Alignment.X;
            if (!place.Y) place.Y = word->Alignment.Y;
        }
        // For "at" and "on", a single side means the middle of that side. For "align", the other axis stays unset.
        if (row.Name != "align" && (place.X || place.Y)) {
            // Not reached for "none", which leaves both axes unset. With at=right, X is End
            // already and Y becomes Middle here.
            if (!place.X) place.X = Middle;
            if (!place.Y) place.Y = Middle;
        }
        return FieldValueOf(place);
    }

    FieldValue Edges() {
        static constexpr std::string_view Sides[] = {"left", "top", "right", "bottom"};
        // 15 is all four bits, 1 + 2 + 4 + 8. The loop then gets "left" in place of "yes", a known
        // side whose bit is already set, so it changes nothing and reports nothing.
        std::uint8_t edges = text == "yes" ? 15 : 0;
        for (const std::string_view part : Split(edges ? std::string_view("left") : text)) {
            const auto side = std::find(std::begin(Sides), std::end(Sides), part);
            if (side == std::end(Sides)) return Fail("side", {std::begin(Sides), std::end(Sides)});
            // The place in Sides gives the bit: "left bottom" makes 1 | 8 = 9. Reordering Sides
            // would change the stored values.
            edges |= static_cast<std::uint8_t>(1 << (side - std::begin(Sides)));
        }
        return FieldValueOf(edges);
    }

    FieldValue Flow() {
        static constexpr struct {
            std::string_view Name;
            LayoutKind Layout;
        } Flows[] = {{"row", LayoutKind::Row},
                     {"column", LayoutKind::Column},
                     {"grid", LayoutKind::Grid},
                     {"stack", LayoutKind::Stack}};
        const auto flow = std::ranges::find(Flows, text, [](const auto& known) { return known.Name; });
        if (flow == std::end(Flows)) return Fail("flow", {"row", "column", "grid", "stack"});
        return FieldValueOf(flow->Layout);
    }

    FieldValue Sounds(std::vector<SoundSet>& known) {
        const auto parts = Split(text);
        // Must come before the copy, since the set has room for three names. With fewer, the
        // remaining events keep an empty name.
        if (parts.size() > std::size(SoundSet().Names)) return Fail("list of three sounds");
        SoundSet set;
        std::copy(parts.begin(), parts.end(), set.Names);
        // Equal sets share a number. A new set gets the index at which it is then appended: with
        // two known sets and no match, the number is 2. Numbers already given out rely on the list
        // never being reordered.
        const auto found = std::find(known.begin(), known.end(), set);
        const auto number = static_cast<std::uint16_t>(found - known.begin());
        if (found == known.end()) known.push_back(set);
        return FieldValueOf(number);
    }

private:
    FieldValue Fail(std::string_view wanted, const Names& names = {}, std::string_view part = {}) {
        const std::string hint = DidYouMean(part.empty() ? text : part, names);
        // The first fault is kept, so later ones that follow from it don't hide the cause. The
        // message quotes the whole text, even if the hint is for one part.
        if (Fault.empty()) Fault = fmt::format("{}: '{}' is no {}{}", row.Name, text, wanted, hint);
        return {};
    }

    const Theme& theme;
    const Theme::Data& values;
    const FieldRow& row;
    std::string_view text;
};

}  // namespace

std::string FieldValueReader::Read(std::string_view text, int field, FieldValue& value) const {
    const FieldRow& row = FieldRows()[field];
    const Theme::Data& values = theme.Values();
    Reading reading(theme, row, text);
    switch (row.Type) {
        case FieldType::Number:
            value = reading.Number();
            break;
        case FieldType::Count:
            value = reading.Count();
            break;
        case FieldType::Length:
            value = FieldValueOf(reading.Length(text, values.Space, "length"));
            break;
        case FieldType::Radius:
            value = FieldValueOf(ToInt16(reading.Length(text, values.Radius, "radius")));
            break;
        case FieldType::FontSize:
            value = reading.FontSize();
            break;
        case FieldType::Sides:
            value = reading.Lengths(4);
            break;
        case FieldType::Pair:
        case FieldType::Vector:
            value = reading.Lengths(2);
            break;
        case FieldType::Color:
            value = reading.ColorOfTheme();
            break;
        case FieldType::Picture:
            // An empty text and "none" both mean no picture and are settled without a search. This
            // case sets no fault, whatever the search returns.
            value = FieldValueOf(text.empty() || text == "none" ? nullptr : pictures.Find(text));
            break;
        case FieldType::Bool:
            value = reading.Bool();
            break;
        case FieldType::Alignment:
            value = reading.PlaceOf();
            break;
        case FieldType::Edges:
            value = reading.Edges();
            break;
        case FieldType::Flow:
            value = reading.Flow();
            break;
        case FieldType::Sounds:
            value = reading.Sounds(sounds);
            break;
        // The value stays untouched and the message is empty. Library::MotionsNumber turns such
        // names into a number.
        case FieldType::Motions:  // parsed by Library
            break;
    }
    return reading.Fault;
}

}  // namespace canvas
