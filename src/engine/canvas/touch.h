// Fingers on the interface: one test for what lies under them, presses and clicks, lists that follow.
#pragma once

#include <memory>
#include <vector>

#include "base/tasks/signal.h"
#include "engine/canvas/instance.h"

namespace canvas {

struct Finger {
    int Id = 0;
    Vec2 Start, At;            // pixels
    Widget Hit;                // the topmost that it went down on
    Widget Pressed;            // the nearest round that which is used
    Widget Dragged;            // the list, or who listens, once it moved far enough
    std::vector<Widget> Held;  // all lists round it
    bool IsOver = false, IsDragging = false;
    Vec2 Moved, Speed;  // of the list: units since the last frame, units a second
};

// Code that listens to the fingers on a widget.
struct Hearing {
    Widget What;
    Signal<const Touching&> Touched;
    Signal<const Act&> Clicked;
};

class Touches {
public:
    explicit Touches(Runtime& runtime) : runtime(runtime) {}

    // Places are pixels.
    bool Press(int finger, Vec2 at);  // true: something caught it
    void Move(int finger, Vec2 at);
    void Lift(int finger, Vec2 at, bool isClick);
    bool Wheel(Vec2 at, Vec2 notches);

    Node* HitTest(Vec2 pixels) const;  // the topmost
    std::vector<Node*> AllAt(Vec2 pixels) const;

    Hearing& Hear(Node& node);
    Hearing* HearingOf(const Node& node) const;  // null when nobody listens

    void Clear() { fingers.clear(); }
    void Step(float seconds);

private:
    std::shared_ptr<Finger> FingerWith(int id) const;
    void BeginDrag(Finger& finger, Vec2 units, Vec2 moved);
    void Pull(Finger& finger, Node& list, Vec2 moved);
    void DragFill(Node& node, Vec2 pixels);
    void SetPressed(Node& node, bool pressed);
    void Tell(Node& node, const Touching& touching);

    Runtime& runtime;
    std::vector<std::shared_ptr<Finger>> fingers;  // kept by whoever handles one: callbacks may lift it
    std::vector<std::unique_ptr<Hearing>> hearings;
};

}  // namespace canvas
