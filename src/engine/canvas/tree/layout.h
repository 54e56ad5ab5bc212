// Widget layout in three steps: the preferred width, the height for a given width, and the placement of the children.
// Heights are derived from widths, so wrapped text needs no second pass.
#pragma once

#include <vector>

#include "engine/canvas/tree/node.h"
#include "engine/canvas/tree/node_text.h"
#include "engine/draw/picture.h"

namespace canvas {

// The state of a scroll view.
struct Scrolling {
    Vec2 Content;  // the content size, at least that of the view
    Vec2 Offset;   // how far the content has moved left and up
    Vec2 Speed;
    bool IsHeld = false;       // by a finger
    bool IsRolling = false;    // coasting, or springing back from beyond an end
    bool IsStepped = false;    // registered with Animations for updates
    float BarSecondsLeft = 0;  // until the scroll bar hides
    static constexpr float BarSeconds = 0.8f;
};

class Layout {
public:
    Layout(TextFitter& text) : text(text) {}

    // The safe area's insets in canvas units.
    Sides Safe;

    float WantedWidth(Node& node);
    float WantedHeight(Node& node, float width);
    void Place(Node& node, float width, float height);
    // Fits a label's new text into its place. Returns false if that needs another size, and thus a new layout.
    bool PlaceText(Node& label);

    // Widgets with "glide" whose position changed in this layout and must be animated.
    struct Glide {
        Node* Target;
        Vec2 OldOffset;  // of the old place from the new one
    };
    std::vector<Glide> Glides;

private:
    struct Insets {
        float Left, Top, Right, Bottom;
        float Across() const { return Left + Right; }
        float Down() const { return Top + Bottom; }
    };
    Insets InsetsOf(const Node& node) const;
    bool IsInFlow(Node& node);  // whether it takes up space in its parent's layout

    float WidthIn(Node& child, float room);
    void ShareWidths(Node& row, float room);
    class Grid;
    float GridHeight(Node& grid, float room, const Insets* insets);  // places the children if `insets` is set

    // PlaceRow and PlaceColumn return the size of the content.
    Vec2 PlaceRow(Node& row, const Insets& insets);
    Vec2 PlaceColumn(Node& column, const Insets& insets);
    void PlaceStack(Node& stack, const Insets& insets);
    void PlaceFloating(Node& node, const Insets& insets);
    float Overhang(Node& node, float width);
    void Put(Node& child, float left, float top, float width, float height);
    void FitText(Node& label);

    TextFitter& text;
};

}  // namespace canvas
