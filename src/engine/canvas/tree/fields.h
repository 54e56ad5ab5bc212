// The table of widget fields, under the names that templates and themes use. Parsing, state styles and runtime looks
// all use it.
#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <cstring>
#include <span>
#include <string_view>
#include <vector>

#include "engine/canvas/tree/node.h"

namespace canvas {

// How a field's value is written.
enum class FieldType : std::uint8_t {
    Number,
    Length,    // a number or a name of the theme's spaces; "none" unsets it
    Sides,     // one for all, two for across and down, or left,top,right,bottom
    Pair,      // one for both, or across,down
    Vector,    // x,y or one for both
    Radius,    // a number or a name of the theme's radii
    FontSize,  // a number or the name of a text style of the theme
    Color,
    Picture,
    Bool,  // yes or no; the bare name is yes
    Count,
    Alignment,  // left, top-right, centre ...
    Edges,      // sides as a list; the bare name is all of them
    Flow,       // row, column, grid or stack
    Sounds,     // press,release,refused by name
    Motions,    // motions of the theme by name
};

struct FieldRow {
    std::string_view Name;
    FieldType Type;
    std::uint16_t Offset, Size;
};

std::span<const FieldRow> FieldRows();
int FieldNumber(std::string_view name);  // below 0: no such field

// The bytes of one field.
struct FieldValue {
    alignas(8) std::array<std::byte, 16> Bytes{};
    friend bool operator==(const FieldValue&, const FieldValue&) = default;
};
template <class T>
FieldValue FieldValueOf(T value) {
    FieldValue result;
    std::memcpy(result.Bytes.data(), &value, sizeof value);
    return result;
}
// Whether a field can be animated, and its value as up to four floats. A theme colour is given as its number.
bool CanAnimate(int field);
std::vector<float> NumbersOf(const FieldValue& value, int field);
bool Overlap(int a, int b);  // whether two fields share bytes, as scale and scale-x do

FieldValue Get(const Node& node, int field);
void Put(Node& node, int field, const FieldValue& value);

}  // namespace canvas
