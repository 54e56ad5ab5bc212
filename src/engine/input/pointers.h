// Dispatches the frame's touches: to the interface if it captures them, otherwise to the frontmost collider that has a
// listener. The receiver keeps the touch until it is released.
#pragma once

#include <vector>

#include "engine/input/input.h"
#include "engine/input/pointer_surface.h"
#include "engine/scene/object.h"

class Stage;

struct PointerEvent {
    int Finger = 0;
    Vec2 Screen, Delta;  // in pixels
    Vec2 World;          // through the camera that shows the hit object
    Vec2 Wheel;          // in notches
    bool IsTap = false;  // of a release: the touch is a Touch::IsTap, and nothing has opened above it
};

// For components that handle touches on a collider of their object or its descendants. A handler returns true to
// consume the event; otherwise it bubbles up to the parent object.
class PointerListener {
public:
    virtual bool OnPointerDown(const PointerEvent&) { return false; }
    virtual bool OnPointerUp(const PointerEvent&) { return false; }
    virtual bool OnClick(const PointerEvent&) { return false; }  // a tap that ends over the object that was pressed
    virtual bool OnPointerExit(const PointerEvent&) { return false; }  // the finger left the object while down
    virtual bool OnBeginDrag(const PointerEvent&) { return false; }    // true subscribes to OnDrag and OnEndDrag
    virtual void OnDrag(const PointerEvent&) {}
    virtual void OnEndDrag(const PointerEvent&) {}  // called after OnPointerUp
    virtual bool OnWheel(const PointerEvent&) { return false; }

protected:
    ~PointerListener() = default;
};

class Pointers {
public:
    Pointers(const Input& input, Stage& stage, PointerSurface* surface)
        : input(input), stage(stage), surface(surface) {}

    void Deliver();  // dispatches this frame's events

    bool IsOverInterface(Vec2 screen) const;
    bool IsAnyInputOverInterface() const;  // any finger; the mouse when there is none

    // The object that a touch at this position would hit, ignoring the interface.
    Object* Under(Vec2 screen) const;

private:
    struct Press {
        int Finger;
        bool OnSurface = false;
        ObjectRef Hit, DownHandler, Dragged;  // the collider's object, and those that consumed the down and the drag
        bool HasLeft = false, WasReleased = false, DragWasOffered = false;
    };
    struct Hit {
        Object* Target = nullptr;
        Vec2 World;
    };

    Hit HitAt(Vec2 screen) const;
    void Begin(const Touch& touch);
    void Move(Press& press, const Touch& touch);
    void End(Press& press, const Touch& touch);
    void LetGo(Press& press, const PointerEvent& event, bool isClick);
    void Scroll();

    const Input& input;
    Stage& stage;
    PointerSurface* surface;
    std::vector<Press> presses;

    // Caches IsOverInterface, which is called several times per frame for the same few positions.
    struct CoverTest {
        Vec2 Position;
        bool IsCovered;
    };
    mutable std::vector<CoverTest> coverTests;
};
