#include "engine/canvas/tree/fields.h"

#include <cstring>

namespace canvas {

namespace {

#define FIELD(name, form, member) \
    FieldRow { name, Form::form, offsetof(Node, member), sizeof(Node::member) }

constexpr FieldRow Rows[] = {
    FIELD("width", Length, FixedWidth),
    FIELD("height", Length, FixedHeight),
    FIELD("max", Length, MostWidth),
    FIELD("min-width", Length, LeastWidth),
    FIELD("min-height", Length, LeastHeight),
    FIELD("grow", Number, Grow),
    FIELD("pad", Sides, Pad),
    FIELD("gap", Pair, Gap),
    FIELD("columns", Count, Columns),
    FIELD("min-column", Length, LeastColumn),
    FIELD("flow", Flow, Arranged),
    FIELD("align", Alignment, Align),
    FIELD("at", Alignment, At),
    FIELD("on", Alignment, On),
    FIELD("safe", Edges, Safe),

    FIELD("face", Picture, Picture),
    FIELD("picture", Picture, Picture),
    FIELD("tint", Color, Tint),
    FIELD("ink", Color, Ink),
    FIELD("edge", Color, Edge),
    FIELD("edge-width", Number, EdgeWidth),
    FIELD("radius", Radius, Radius),
    FIELD("letters", Letters, LetterSize),
    FIELD("weight", Count, Weight),
    FIELD("lines", Count, Lines),
    FIELD("most-letters", Count, MostLetters),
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
    FIELD("moves", Moves, Moves),

    FIELD("shown", Truth, Shown),
    FIELD("enabled", Truth, Enabled),
    FIELD("wide", Truth, Wide),
    FIELD("tall", Truth, Tall),
    FIELD("hug", Truth, Hugs),
    FIELD("packed", Truth, Packed),
    FIELD("scroll", Truth, Scrolls),
    FIELD("across", Truth, Across),
    FIELD("catch", Truth, Catches),
    FIELD("wrap", Truth, Wraps),
    FIELD("even-digits", Truth, EvenDigits),
    FIELD("tags", Truth, Tagged),
    FIELD("glide", Truth, Glides),
    FIELD("filled", Truth, Filled),
    FIELD("cover", Truth, Covers),
    FIELD("repeat", Truth, Repeats),
    FIELD("radial", Truth, Radial),
    FIELD("inked", Truth, Inked),
    FIELD("ghost", Truth, Ghost),
    FIELD("dims", Truth, Dims),
    FIELD("pops", Truth, Pops),
    FIELD("slides", Truth, Slides),
    FIELD("when", Truth, FitsState),
};

#undef FIELD

}  // namespace

std::span<const FieldRow> FieldRows() { return Rows; }

int FieldNumber(std::string_view name) {
    for (std::size_t i = 0; i < std::size(Rows); ++i) {
        if (Rows[i].Name == name) return static_cast<int>(i);
    }
    return -1;
}

bool Moves(int field) {
    const Form form = Rows[field].Is;
    return form == Form::Number || form == Form::Length || form == Form::Vector || form == Form::Color ||
           form == Form::Letters;
}

std::vector<float> NumbersOf(const Setting& setting, int field) {
    if (Rows[field].Is == Form::Letters) {
        std::int16_t size = 0;
        std::memcpy(&size, setting.Bytes.data(), sizeof size);
        return {static_cast<float>(size)};
    }
    float numbers[2];
    std::memcpy(numbers, setting.Bytes.data(), sizeof numbers);
    if (Rows[field].Is == Form::Vector) return {numbers[0], numbers[1]};
    if (Rows[field].Is != Form::Color) return {numbers[0]};
    Tone tone;
    std::memcpy(&tone, setting.Bytes.data(), sizeof tone);
    return {static_cast<float>(tone.Number())};
}

bool Overlap(int a, int b) {
    const FieldRow &one = Rows[a], &other = Rows[b];
    return one.Offset < other.Offset + other.Size && other.Offset < one.Offset + one.Size;
}

Setting Get(const Node& node, int field) {
    const FieldRow& row = Rows[field];
    Setting setting;
    std::memcpy(setting.Bytes.data(), reinterpret_cast<const std::byte*>(&node) + row.Offset, row.Size);
    return setting;
}

void Put(Node& node, int field, const Setting& setting) {
    const FieldRow& row = Rows[field];
    std::memcpy(reinterpret_cast<std::byte*>(&node) + row.Offset, setting.Bytes.data(), row.Size);
}

}  // namespace canvas
