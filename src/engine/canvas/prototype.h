// A template as it was read: the records of its widgets, and what changes them. Views are copies.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/canvas/fields.h"
#include "engine/canvas/lines.h"
#include "engine/canvas/node.h"
#include "engine/canvas/substitution.h"
#include "engine/canvas/value.h"
#include "engine/tween/animation.h"

class Lifecycle;

namespace canvas {

struct Prototype;

constexpr std::uint16_t None = 0xFFFF;

// "{Found}/{Total}" in pieces.
struct Piece {
    std::string Fixed;  // when there is no value
    std::uint16_t Slot = None;
    Expression Says;
};

struct TextRow {
    std::uint16_t Node = 0;
    Given Says;
    std::vector<Piece> Pieces;  // empty: always the same text
    Words* Shared = nullptr;    // for that; all views show this one until theirs changes
};

// A value that sets a field.
struct FieldBinding {
    std::uint16_t Slot = 0, Node = 0;
    std::uint8_t Field = 0;
    bool Not = false, Chooses = false;
    Setting Yes, No;
    std::string Pattern = {};  // icon-*: the value is part of a picture's name
};

// What a field is while its widget, or the one round it, is in a state. The last that fits wins; state 0 is the base.
struct Cell {
    std::uint16_t Node = 0, Owner = 0;
    std::uint8_t Field = 0, States = 0;  // all of them
    bool Not = false;                    // or none of them
    Setting Says;
    std::uint16_t Variation = None, Place = 0;  // its value comes from there
};

// A widget whose look changes while running: the cells that differ, for each look.
struct Variation {
    struct Choice {
        std::string Look;
        std::vector<Setting> Settings;
    };
    std::uint16_t Node = 0, Slot = None;
    Expression Says;
    std::vector<std::uint16_t> Cells;
    std::vector<Choice> Choices;  // it begins with the first
};

struct EventRow {
    std::uint16_t Node = 0;
    std::string Operation, Argument;
    Spot At;
};

struct NamedNode {
    std::string Name;
    std::uint16_t Node = 0;
};

// A template with a class of its own, or the rows of a list.
struct InnerRow {
    struct Handed {
        std::string Name;
        Given Says;
        std::vector<Piece> Pieces;
    };
    std::uint16_t Node = 0;
    std::string Template;
    bool IsList = false;
    std::vector<Handed> Values;
    Spot At;
};

// What a track of "animate" shows: a field, a colour by its number in the theme.
struct MovedField {
    std::uint8_t Field = 0;
    bool IsBeside = false;  // a motion of the theme: its values are added to the widget's own, or multiplied
    float Step = 0;         // above 0: all that lies in the part moves, one after the other
};
using Animation = AnimationRecord<MovedField>;

// A value and one row that follows it, of the prototype's texts, fields, variations, values or inner templates.
struct Wire {
    enum class To : std::uint8_t { Text, Field, Variation, Value, Inner };
    std::uint16_t Slot = 0;
    To Goes = To::Text;
    std::uint16_t Row = 0;
};

// What the dry run of a class found.
struct ViewClass {
    struct Member {
        std::string Name;
        std::ptrdiff_t Offset = 0;  // from the View
    };
    struct Run {
        std::string Name;
        canvas::Operation Do;
    };
    std::string Name;
    std::unique_ptr<View> (*Make)() = nullptr;
    void (*Register)(Lifecycle&, View&) = nullptr;
    std::vector<Member> Values, Lists, Widgets;
    std::vector<Run> Operations;

    const Run* FindOperation(std::string_view name) const;
};

// Of the cells for one field, from the first to the end of them, the one that fits the states.
const Cell& FittingCell(const std::vector<Cell>& cells, std::size_t first, std::size_t end, const Node* nodes);

struct Prototype {
    std::string Name, Kind;
    Spot At;
    const ViewClass* Class = nullptr;

    std::vector<Node> Nodes;
    std::vector<Spot> Lines;         // of the template, for each node
    std::vector<std::string> Slots;  // the names of its values; those of the class come first, in its order
    std::vector<TextRow> Texts;
    std::vector<FieldBinding> Fields;
    std::vector<Cell> Cells;  // by node and field, the base first
    std::vector<Variation> Variations;
    std::vector<Wire> Wires;  // by slot
    std::vector<EventRow> Events;
    std::vector<NamedNode> Names, Ids;
    std::vector<std::pair<std::uint16_t, std::string>> Pages;     // tabs and what they show
    std::vector<std::pair<std::uint16_t, std::uint16_t>> Values;  // bars, switches, text fields and the slot they show
    std::vector<InnerRow> Inner;
    std::vector<Animation> Animations;

    void Settle();  // its own records show the states in which they begin
    int FindSlot(std::string_view name) const;
    int FindNode(std::string_view name) const;
};

}  // namespace canvas
