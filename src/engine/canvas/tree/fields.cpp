/*
 * Links field names to places inside Node and copies single fields in and out as raw bytes.
 * FieldNumber turns a name into an index of the table, and the other functions take that index
 * without checking it. Get and Put move the bytes, and NumbersOf reads them according to the
 * field's type.
 */
#include "engine/canvas/tree/fields.h"

#include <cstring>

namespace canvas {

namespace {

// Offset and size come from the member itself. Since values are copied bytewise, a member must
// allow that and fit into the 16 bytes of a FieldValue.
#define FIELD(name, type, member) \
    FieldRow { name, FieldType::type, offsetof(Node, member), sizeof(Node::member) }

// A row's position is its field number. Several names may reach the same bytes, as "face" and
// "picture" do.
constexpr FieldRow Rows[] = {
    FIELD("width", Length, FixedWidth),
    FIELD("height", Length, FixedHeight),
    FIELD("max", Length, MaxWidth),
    FIELD("min-width", Length, MinWidth),
    FIELD("min-height", Length, MinHeight),
    FIELD("grow", Number, Grow),
    FIELD("pad", Sides, Pad),
    FIELD("gap", Pair, Gap),
    FIELD("columns", Count, Columns),
    FIELD("min-column", Length, MinColumn),
    FIELD("flow", Flow, Layout),
    FIELD("align", Alignment, Align),
    FIELD("at", Alignment, InnerAnchor),
    FIELD("on", Alignment, EdgeAnchor),
    FIELD("safe", Edges, Safe),

    FIELD("face", Picture, Picture),
    FIELD("picture", Picture, Picture),
    FIELD("tint", Color, Tint),
    FIELD("ink", Color, Ink),
    FIELD("edge", Color, Edge),
    FIELD("edge-width", Number, EdgeWidth),
    FIELD("radius", Radius, Radius),
    FIELD("letters", FontSize, FontSize),
    FIELD("weight", Count, Weight),
    FIELD("lines", Count, Lines),
    FIELD("most-letters", Count, MaxLetters),
    FIELD("letter-gap", Number, Gaps.Letters),
    FIELD("word-gap", Number, Gaps.Words),
    FIELD("paragraph-gap", Number, Gaps.Paragraphs),
    FIELD("shift", Vector, Shift),
    FIELD("shift-x", Number, Shift.X),
    FIELD("shift-y", Number, Shift.Y),
    FIELD("scale", Vector, Scale),
    FIELD("scale-x", Number, Scale.X),
    FIELD("scale-y", Number, Scale.Y),
    FIELD("pivot", Vector, Pivot),
    FIELD("shear", Vector, Shear),
    FIELD("turn", Number, Turn),
    FIELD("alpha", Number, Alpha),
    FIELD("fill", Number, Fill),
    FIELD("zoom", Number, Zoom),
    FIELD("shine", Number, Shine),
    FIELD("sounds", Sounds, Sounds),
    FIELD("moves", Motions, Motions),

    FIELD("shown", Bool, Shown),
    FIELD("enabled", Bool, Enabled),
    FIELD("wide", Bool, Wide),
    FIELD("tall", Bool, Tall),
    FIELD("hug", Bool, Hugs),
    FIELD("packed", Bool, Packed),
    FIELD("scroll", Bool, Scrolls),
    FIELD("across", Bool, Across),
    FIELD("catch", Bool, Catches),
    FIELD("wrap", Bool, Wraps),
    FIELD("even-digits", Bool, EvenDigits),
    FIELD("tags", Bool, Tagged),
    FIELD("glide", Bool, Glides),
    FIELD("filled", Bool, Filled),
    FIELD("cover", Bool, Covers),
    FIELD("repeat", Bool, Repeats),
    FIELD("radial", Bool, Radial),
    FIELD("inked", Bool, Inked),
    FIELD("ghost", Bool, Ghost),
    FIELD("popup", Bool, IsPopup),
    FIELD("slides", Bool, Slides),
    FIELD("when", Bool, FitsState),
};

#undef FIELD

}  // namespace

std::span<const FieldRow> FieldRows() { return Rows; }

int FieldNumber(std::string_view name) {
    for (std::size_t i = 0; i < std::size(Rows); ++i) {
        if (Rows[i].Name == name) return static_cast<int>(i);
    }
    // Callers must test for this before passing the number on, as it would index outside the
    // table.
    return -1;
}

bool CanAnimate(int field) {
    const FieldType type = Rows[field].Type;
    return type == FieldType::Number || type == FieldType::Length || type == FieldType::Vector ||
           type == FieldType::Color || type == FieldType::FontSize;
}

std::vector<float> NumbersOf(const FieldValue& value, int field) {
    // Font sizes are stored as 16-bit integers, so they must be read before the floats below.
    if (Rows[field].Type == FieldType::FontSize) {
        std::int16_t size = 0;
        std::memcpy(&size, value.Bytes.data(), sizeof size);
        return {static_cast<float>(size)};
    }
    // Two floats are copied whatever the type, which FieldValue has room for; a single number
    // ignores the second.
    float numbers[2];
    std::memcpy(numbers, value.Bytes.data(), sizeof numbers);
    if (Rows[field].Type == FieldType::Vector) return {numbers[0], numbers[1]};
    if (Rows[field].Type != FieldType::Color) return {numbers[0]};
    ColorRef color;
    std::memcpy(&color, value.Bytes.data(), sizeof color);
    return {static_cast<float>(color.Number())};
}

// Compares half-open byte ranges: 8 bytes at 40 and 4 bytes at 44 overlap, but 4 bytes at 48 only
// touch the first range.
bool Overlap(int a, int b) {
    const FieldRow &one = Rows[a], &other = Rows[b];
    return one.Offset < other.Offset + other.Size && other.Offset < one.Offset + one.Size;
}

FieldValue Get(const Node& node, int field) {
    const FieldRow& row = Rows[field];
    // Bytes beyond the field's size stay zero, so two values of one field can be compared whole.
    FieldValue value;
    std::memcpy(value.Bytes.data(), reinterpret_cast<const std::byte*>(&node) + row.Offset, row.Size);
    return value;
}

// Writes the bytes and nothing else: NeedsLayout and the cached sizes stay as they are.
void Put(Node& node, int field, const FieldValue& value) {
    const FieldRow& row = Rows[field];
    std::memcpy(reinterpret_cast<std::byte*>(&node) + row.Offset, value.Bytes.data(), row.Size);
}

}  // namespace canvas
