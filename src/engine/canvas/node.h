// One object of a screen as a flat record: where it hangs, where it lies, how it looks. Records of one view lie side by
// side, and links are distances, so a view is made by copying its prototype as it stands.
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
struct Words;
struct Scrolling;

// A colour of the theme by its number, so that another palette recolours what is open; or a colour of its own, which is
// never wholly transparent. 0 is none.
struct Tone {
    std::uint32_t Bits = 0;

    static Tone Of(Color color);
    static constexpr Tone Named(std::uint32_t number) { return {number << 8}; }

    constexpr bool IsSet() const { return Bits != 0; }
    constexpr bool IsNamed() const { return (Bits & 0xFF) == 0; }
    constexpr std::uint32_t Number() const { return Bits >> 8; }
    friend constexpr bool operator==(Tone, Tone) = default;
};

enum class Arrange : std::uint8_t { Leaf, Row, Column, Grid, Stack };

// Two directions in one byte: 0 not set, then start, middle, end.
struct Place {
    std::uint8_t X = 0, Y = 0;
    friend constexpr bool operator==(Place, Place) = default;
};
constexpr std::uint8_t Start = 1, Middle = 2, End = 3;

// What a widget is to the finger.
enum class Use : std::uint8_t {
    None,
    Press,   // a button
    Switch,  // changes between on and off
    Choose,  // a tab: on, and its neighbours off
    Drag,    // its fill follows the finger
    Write,   // a text field
};

// The states that change looks, as bits.
enum State : std::uint8_t { IsPressed = 1, IsOn = 2, IsDisabled = 4, IsWritten = 8 };

struct Node {
    // --- the tree, as distances to other records; 0 is none
    std::int32_t ParentAt = 0, FirstAt = 0, LastAt = 0, NextAt = 0, PreviousAt = 0;
    std::uint32_t Serial = 0;  // another one after the record was given to somebody else; 0 while it is free
    Instance* In = nullptr;

    // --- layout: from the upper left corner of what it lies in
    float Left = 0, Top = 0, Width = 0, Height = 0;
    float WantedWidth = -1, WantedHeight = -1, WantedFor = -1;  // below 0: not known

    // --- what templates and themes set; fields.cpp has their names
    float FixedWidth = -1, FixedHeight = -1, MostWidth = -1, LeastWidth = 0, LeastHeight = 0, Grow = 0;
    std::int16_t Pad[4] = {0, 0, 0, 0};  // left, top, right, bottom
    std::int16_t Gap[2] = {0, 0};
    const ::Picture* Picture = nullptr;
    Tone Tint, Ink, Edge;
    Vec2 Shift, Scale{1, 1};
    float Turn = 0, Alpha = 1;
    float Zoom = 1;   // of a picture that fills its frame
    float Fill = -1;  // how much of a bar is full; below 0: it is none
    std::int16_t Radius = 0, LetterSize = 0, Weight = 0;
    float EdgeWidth = 0;
    float Shine = 0;           // a band of light on its way over it, from 0 to 1
    std::uint16_t Sounds = 0;  // of the theme, by number
    std::uint16_t Moves = 0;   // likewise: how it moves while it can be used
    Arrange Arranged = Arrange::Leaf;
    Place Align, At, On;  // At: inside that side or corner; On: half over it. Both leave the row.
    Use Used = Use::None;
    std::uint8_t Columns = 0, Lines = 0;
    std::uint8_t Safe = 0;  // sides that keep clear of the phone's own, as bits: left, top, right, bottom
    bool Shown = true, Enabled = true;
    bool FitsState = true;  // false: "when" asks for another state
    bool Wide = false;      // a line of its own in a grid
    bool Tall = false;      // takes the full height of a row
    bool Hugs = false;      // its own width in a column
    bool Scrolls = false, Across = false;
    bool Catches = false;  // input does not fall through
    bool Wraps = false;    // text breaks before it shrinks
    bool Tagged = false;   // text with <color=...>, <sprite=...>, <link=...>
    bool Glides = false;   // moves to where the layout puts it
    bool Inked = false;    // a picture in the colour of the letters round it
    bool Filled = false;   // takes the full part of the bar that it lies in
    bool Covers = false;   // a picture that fills its frame and is cut to it
    bool Repeats = false;
    bool Radial = false;
    bool Ghost = false;   // what lies in it does not catch input
    bool Dims = false;    // a root: the dimmer lies behind it
    bool Pops = false;    // a root: comes with a spring
    bool Slides = false;  // a root: comes from the right

    // --- as it runs
    std::uint8_t States = 0;
    bool Stale = true;         // it or something in it must be laid out again
    bool Empty = false;        // nothing to show: takes neither room nor gap
    bool Heard = false;        // code listens to fingers on it
    float Share = 0;           // of the line that is being laid out
    float Squeeze = 1;         // presses, springs: beside the scale that code sets
    float Presence = 1;        // of a popup: less while it comes and goes
    Vec2 Drift;                // on its way to its place
    std::uint16_t Number = 0;  // in the prototype
    Words* Text = nullptr;
    Scrolling* Scroll = nullptr;
    Effects* Special = nullptr;  // looks that few widgets have

    Node* Parent() { return At_(ParentAt); }
    Node* First() { return At_(FirstAt); }
    Node* Last() { return At_(LastAt); }
    Node* Next() { return At_(NextAt); }
    Node* Previous() { return At_(PreviousAt); }
    const Node* Parent() const { return const_cast<Node*>(this)->Parent(); }
    const Node* First() const { return const_cast<Node*>(this)->First(); }
    const Node* Next() const { return const_cast<Node*>(this)->Next(); }

    // After a change of what it wants; those round it follow.
    void MarkStale();

    bool TakesRoom() const { return Shown && FitsState; }
    bool Floats() const { return At.X || At.Y || On.X || On.Y; }

    void Add(Node& child, Node* before = nullptr);  // last without one
    void Leave();

private:
    Node* At_(std::int32_t distance) { return distance ? this + distance : nullptr; }
};
static_assert(std::is_trivially_copyable_v<Node>);

// Lends runs of records that never move. One reserved block holds them all, so distances between any two are good.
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
    std::vector<std::vector<Node*>> free;  // by count
};

}  // namespace canvas
