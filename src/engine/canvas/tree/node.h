// A widget as a flat record: tree links, layout and appearance. The nodes of a view are contiguous and their links are
// relative offsets, so a view is instantiated by copying its prototype's nodes.
#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <type_traits>
#include <vector>

#include "base/math/math.h"

struct Picture;

namespace canvas {

struct Instance;
struct Effects;
struct NodeText;
struct Scrolling;

// Either the number of a theme colour, so that a palette change recolours open views, or a literal colour with an alpha
// above 0. The value 0 means unset.
struct ColorRef {
    std::uint32_t Bits = 0;

    static ColorRef Of(Color color);
    static constexpr ColorRef Named(std::uint32_t number) { return {number << 8}; }

    constexpr bool IsSet() const { return Bits != 0; }
    constexpr bool IsNamed() const { return (Bits & 0xFF) == 0; }
    constexpr std::uint32_t Number() const { return Bits >> 8; }
    friend constexpr bool operator==(ColorRef, ColorRef) = default;
};

enum class LayoutKind : std::uint8_t { Leaf, Row, Column, Grid, Stack };

// An alignment per axis: 0 (unset), Start, Middle or End.
struct Alignment {
    std::uint8_t X = 0, Y = 0;
    friend constexpr bool operator==(Alignment, Alignment) = default;
};
constexpr std::uint8_t Start = 1, Middle = 2, End = 3;

// How a widget reacts to touches.
enum class ControlKind : std::uint8_t {
    None,
    Button,
    Switch,  // changes between on and off
    Tab,     // turns itself on and its siblings off
    Slider,  // its fill follows the finger
    TextField,
};

// The states that change looks, as bits. IsWritten says that a text field is not empty. IsOnLandscape is set on the
// root of each view if the screen is wider than high.
enum State : std::uint8_t { IsPressed = 1, IsOn = 2, IsDisabled = 4, IsWritten = 8, IsOnLandscape = 16 };

// Extra spacing of a text, in units.
struct TextGaps {
    float Letters = 0, Words = 0, Paragraphs = 0;
    friend bool operator==(const TextGaps&, const TextGaps&) = default;
};

struct Node {
    // --- the tree, as offsets to other nodes; 0 is none
    std::int32_t ParentOffset = 0, FirstOffset = 0, LastOffset = 0, NextOffset = 0, PreviousOffset = 0;
    std::uint32_t Serial = 0;  // changes when the node is reused; 0 while it is free
    canvas::Instance* Instance = nullptr;

    // --- the last layout, relative to the parent's upper left corner
    float Left = 0, Top = 0, Width = 0, Height = 0;
    // What its content needs, below 0 until it is measured. A height is measured for a certain width.
    float WantedWidth = -1, WantedHeight = -1, WidthOfWantedHeight = -1;

    // --- what templates and themes set; fields.cpp has their names
    float FixedWidth = -1, FixedHeight = -1, MaxWidth = -1, MinWidth = 0, MinHeight = 0, Grow = 0;
    float MinColumn = 0;                 // a grid has more than `Columns` if each can be this wide; 0 never adds any
    std::int16_t Pad[4] = {0, 0, 0, 0};  // left, top, right, bottom
    std::int16_t Gap[2] = {0, 0};
    const ::Picture* Picture = nullptr;
    ColorRef Tint, Ink, Edge;
    Vec2 Shift, Scale{1, 1};
    Vec2 Pivot{0.5f, 0.5f};  // what stays in place when it is scaled or turned: 0,0 is its lower left corner
    Vec2 Shear;              // how far the top edge is pushed to the right, and the right edge upwards
    float Turn = 0, Alpha = 1;
    float Zoom = 1;   // of a picture that fills its frame
    float Fill = -1;  // the filled fraction of a bar; negative if it is not a bar
    std::int16_t Radius = 0, FontSize = 0, Weight = 0;
    float EdgeWidth = 0;
    TextGaps Gaps;
    float Shine = 0;            // the progress of a highlight sweeping across it, from 0 to 1
    std::uint16_t Sounds = 0;   // the id of its sound set
    std::uint16_t Motions = 0;  // the id of the theme motions that play while it is enabled
    LayoutKind Layout = LayoutKind::Leaf;
    Alignment Align;
    Alignment InnerAnchor, EdgeAnchor;  // hold it inside a side or corner, or centred on one; both leave the flow
    ControlKind Control = ControlKind::None;
    std::uint8_t Columns = 0, Lines = 0;
    std::uint8_t MaxLetters = 0;  // that a text field takes; 0 for any number
    std::uint8_t Safe = 0;        // bits for the sides padded by the safe area: left, top, right, bottom
    bool Shown = true, Enabled = true;
    bool FitsState = true;  // false while its "when" condition hides it
    bool Wide = false;      // spans as many columns of a grid as that has at least
    bool Tall = false;      // takes the full height of a row
    bool Hugs = false;      // keeps its own width in a column
    bool Packed = false;    // a grid without lines: each child goes to the column that ends first
    bool Scrolls = false, Across = false;
    bool Catches = false;  // input does not fall through
    bool Wraps = false;    // text breaks before it shrinks
    bool EvenDigits = false;
    bool Tagged = false;  // text with <color=...>, <sprite=...>, <link=...>
    bool Glides = false;  // animates to its new position after a layout change
    bool Inked = false;   // a picture tinted with the inherited text colour
    bool Filled = false;  // sized to the filled part of its parent bar
    bool Covers = false;  // a picture that fills its frame and is cut to it
    bool Repeats = false;
    bool Radial = false;
    bool Ghost = false;    // its descendants do not catch input
    bool IsPopup = false;  // for a root: opens with a spring, and has the dimmer behind it
    bool Slides = false;   // for a root: slides in from the right

    // --- runtime state
    std::uint8_t States = 0;
    bool NeedsLayout = true;   // it or something in it must be laid out again
    bool Empty = false;        // nothing to show: takes neither room nor gap
    bool HasListener = false;  // code has a touch listener on it
    float Share = 0;           // its share of the line being laid out
    float Squeeze = 1;         // the scale of presses and springs, separate from Scale
    float Presence = 1;        // below 1 while a popup opens or closes
    Vec2 Drift;                // an animated offset from its layout position
    std::uint16_t Number = 0;  // its index in the prototype
    NodeText* Text = nullptr;
    Scrolling* Scroll = nullptr;
    canvas::Effects* Effects = nullptr;  // null unless it has effects

    Node* Parent() { return Relative(ParentOffset); }
    Node* First() { return Relative(FirstOffset); }
    Node* Last() { return Relative(LastOffset); }
    Node* Next() { return Relative(NextOffset); }
    Node* Previous() { return Relative(PreviousOffset); }
    const Node* Parent() const { return const_cast<Node*>(this)->Parent(); }
    const Node* First() const { return const_cast<Node*>(this)->First(); }
    const Node* Next() const { return const_cast<Node*>(this)->Next(); }

    // Marks this node and its ancestors for the next layout.
    void RequestLayout();

    bool TakesRoom() const { return Shown && FitsState; }
    bool Floats() const { return InnerAnchor.X || InnerAnchor.Y || EdgeAnchor.X || EdgeAnchor.Y; }

    void Add(Node& child, Node* before = nullptr);  // appends if `before` is null
    void Detach();

private:
    Node* Relative(std::int32_t distance) { return distance ? this + distance : nullptr; }
};
static_assert(std::is_trivially_copyable_v<Node>);

// Allocates contiguous runs of nodes that never move. All come from one block, so any two can be linked by an offset.
class NodeStore {
public:
    explicit NodeStore(std::size_t most = 100'000);

    Node* Take(const std::vector<Node>& prototype);
    void GiveBack(Node* first, std::size_t count);

private:
    struct Free {
        void operator()(Node* nodes) const { ::operator delete(nodes); }
    };
    std::unique_ptr<Node[], Free> nodes;
    std::size_t most, used = 0;
    std::uint32_t serial = 0;
    std::vector<std::vector<Node*>> free;  // free runs, indexed by length
};

}  // namespace canvas
