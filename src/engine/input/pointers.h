// Brings the frame's fingers to what lies under them: to the interface if it catches them, else to the frontmost
// collider that somebody listens to. Who has a finger keeps it until it is lifted.
#pragma once

#include <vector>

#include "engine/input/input.h"
#include "engine/input/pointer_surface.h"
#include "engine/scene/object.h"

class Stage;

struct PointerEvent {
    int Finger = 0;
    Vec2 Screen, Delta;  // in pixels
    Vec2 World;          // as the camera sees it that shows the thing
    Vec2 Wheel;          // in notches
};

// For components that hear of fingers on their object's collider, or one below it. Each call answers whether it wanted
// the event; if not, the next object above hears it.
class PointerListener {
public:
    virtual bool OnPointerDown(const PointerEvent&) { return false; }
    virtual bool OnPointerUp(const PointerEvent&) { return false; }
    virtual bool OnClick(const PointerEvent&) { return false; }        // lifted where it went down
    virtual bool OnPointerExit(const PointerEvent&) { return false; }  // still down, but elsewhere
    virtual bool OnBeginDrag(const PointerEvent&) { return false; }    // who takes it gets the drag and its end
    virtual void OnDrag(const PointerEvent&) {}
    virtual void OnEndDrag(const PointerEvent&) {}  // after the up of the same release
    virtual bool OnWheel(const PointerEvent&) { return false; }

protected:
    ~PointerListener() = default;
};

class Pointers {
public:
    Pointers(const Input& input, Stage& stage, PointerSurface* surface)
        : input(input), stage(stage), surface(surface) {}

    void Deliver();  // the events of this frame

    bool IsOverInterface(Vec2 screen) const;
    bool IsAnyInputOverInterface() const;  // any finger; the mouse when there is none

    // What would hear a finger put down there, if the interface let it through.
    Object* Under(Vec2 screen) const;

private:
    struct Press {
        int Finger;
        bool OnSurface = false;
        ObjectRef Hit, DownTaker, Dragged;  // the collider's object; who took the events
        Vec2 Start;
        bool HasLeft = false, WasLetGo = false, DragWasOffered = false;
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

    // Asked several times a frame for the same few places.
    struct Asked {
        Vec2 At;
        bool Covered;
    };
    mutable std::vector<Asked> asked;
};
