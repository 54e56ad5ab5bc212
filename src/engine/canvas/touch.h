// Touch handling for the interface: hit testing, presses, clicks and the dragging of lists.
#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "base/tasks/signal.h"
#include "engine/canvas/instance.h"

namespace canvas {

struct Finger {
    int Id = 0;
    Vec2 Start, Position;             // pixels
    Widget Hit;                       // the topmost widget under the press
    Widget Pressed;                   // the nearest interactive widget at or above Hit
    Widget Dragged;                   // the list or listener being dragged, once past the threshold
    std::vector<Widget> ScrollViews;  // all scroll views that contain Hit
    bool IsOnButton = false;          // it began on something that can be pressed
    bool IsOver = false;              // it is over Pressed
    bool IsDragging = false;          // also if nothing takes the drag
    Vec2 Movement, Speed;             // the list's movement: units since the last frame, and units per second
};

// The touch and click signals of one widget.
struct TouchListener {
    Widget Target;
    Signal<const TouchEvent&> Touched;
    Signal<const Act&> Clicked;
};

class Touches {
public:
    explicit Touches(Runtime& runtime) : runtime(runtime) {}

    // Positions are in pixels.
    bool Press(int finger, Vec2 at);  // returns true if a widget caught it
    void Move(int finger, Vec2 at);
    void Release(int finger, Vec2 at);
    void Cancel(int finger);  // ends the touch where it is, without a click
    bool Wheel(Vec2 at, Vec2 notches);
    // Tells where the mouse is, or nothing if it has left the window. A button under it grows a little. Returns true
    // over anything that can be pressed.
    bool Hover(std::optional<Vec2> at);

    Node* HitTest(Vec2 pixels) const;  // the topmost
    // Whether a press there belongs to a double click whose first click has brought something else under the finger. It
    // clicks nothing.
    bool IsStray(Vec2 at) const;

    TouchListener& ListenTo(Node& node);
    TouchListener* FindListener(const Node& node) const;  // null when nobody listens

    void Clear() { fingers.clear(); }
    void Step(float seconds);

private:
    struct Click {
        Widget Clicked;
        Vec2 Position;    // pixels
        float Reach = 0;  // pixels; a press farther away is no second click
        double Time = 0;
    };

    std::shared_ptr<Finger> FindFinger(int id) const;
    void BeginDrag(Finger& finger, Vec2 units, Vec2 moved);
    void DropPress(Finger& finger, Node& pressed, Vec2 units);  // ends it without a click
    void DragList(Finger& finger, Node& list, Vec2 moved);
    void DragSlider(Node& node, Vec2 pixels);
    void End(Finger& finger, bool isCancelled);
    void SetPressed(Node& node, bool pressed);
    float RestingScale(const Node& node) const;
    void Dispatch(Node& node, const TouchEvent& touch);

    Runtime& runtime;
    std::vector<std::shared_ptr<Finger>> fingers;  // shared, because a callback may release the finger being handled
    std::optional<Click> lastClick;
    std::vector<std::unique_ptr<TouchListener>> listeners;
    std::optional<Vec2> mouse;
    int lastPaintCount = -1;  // Runtime::PaintCount when it was last looked at
    Widget hovered;
};

}  // namespace canvas
