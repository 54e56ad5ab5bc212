// Where widgets lie. Three functions: the width one wants, the height for a width, and placing what lies in it. Widths
// first, heights from them, so wrapped text needs no second round.
#pragma once

#include <vector>

#include "base/tasks/signal.h"
#include "engine/canvas/node.h"
#include "engine/canvas/words.h"
#include "engine/draw/picture.h"

namespace canvas {

// Of a scroll view, as last laid out and moved.
struct Scrolling {
    Vec2 Content;  // all of it, at least as large as the view
    Vec2 Offset;   // how far it was moved: to the left and up
    Vec2 Speed;
    bool IsHeld = false;     // by a finger
    bool IsRolling = false;  // goes on by itself, or comes back from beyond an end
    bool IsStepped = false;  // by the motions of the canvas
    float BarFor = 0;        // seconds for which its bar is still seen after it came to rest
    static constexpr float BarSeconds = 0.8f;
    Signal<> Moved;
};

class Layout {
public:
    Layout(TextFitter& text) : text(text) {}

    // What the phone keeps for itself, in units.
    Sides Safe;

    float WantedWidth(Node& node);
    float WantedHeight(Node& node, float width);
    void Place(Node& node, float width, float height);

    // Widgets that glide and now lie elsewhere, with the way back to where they were.
    struct Moved {
        Node* What;
        Vec2 Back;  // from the new place to the old one
    };
    std::vector<Moved> Gliding;

private:
    struct Insets {
        float Left, Top, Right, Bottom;
        float Across() const { return Left + Right; }
        float Down() const { return Top + Bottom; }
    };
    Insets InsetsOf(const Node& node) const;
    bool Counts(Node& node);  // takes part in its row

    float WidthIn(Node& child, float room);
    void ShareWidths(Node& row, float room);
    float GridHeight(Node& grid, float room, const Insets* placesIn);

    // Each answers how much room the content takes.
    Vec2 PlaceRow(Node& row, const Insets& in);
    Vec2 PlaceColumn(Node& column, const Insets& in);
    void PlaceStack(Node& stack, const Insets& in);
    void PlaceFloating(Node& node, const Insets& in);
    float Overhang(Node& node, float width);
    void Put(Node& child, float left, float top, float width, float height);

    TextFitter& text;
};

}  // namespace canvas
