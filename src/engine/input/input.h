// The per-frame state of touches, pointer, wheel and keys. A source (window, script or test) reports events at any
// time, and each frame takes a snapshot. Positions are screen pixels from the lower left corner.
//
// A hand slips while it clicks. So a touch rests where it began until the finger is SlipDistance away, and then follows
// without a jump. All who read touches thus agree on what is a click and what is a drag.
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "base/math/math.h"
#include "base/tasks/signal.h"

enum class TouchPhase : std::uint8_t { Began, Moved, Stationary, Ended, Cancelled };

struct Touch {
    int Id = 0;
    TouchPhase Phase = TouchPhase::Stationary;
    Vec2 Position, Delta;
    bool IsTap = true;  // until it is cancelled, or until it or a touch beside it is dragged, as in a pinch
};

class Input {
public:
    // --- this frame

    // The touches in the order in which they began. A touch has one phase per frame, so a tap that falls between two
    // frames begins in one frame and ends in the next. A drag moves in at least one frame before it ends.
    std::span<const Touch> Touches() const { return touches; }

    // The first finger, or the mouse, which has a position even when nothing is pressed.
    Vec2 Pointer() const { return pointer; }
    bool PointerWentDown() const { return wentDown; }
    bool PointerIsDown() const { return primary >= 0; }
    bool PointerWentUp() const { return wentUp; }

    Vec2 Wheel() const { return wheel; }        // in notches, up is positive
    bool HasMouse() const { return hasMouse; }  // one has been moved since the start
    Signal<> MouseFound;                        // raised when that happens

    // Key names are like "Escape", "Return" and "A". "Control", "Command", "Shift" and "Alt" match the left and right
    // key.
    bool WentDown(std::string_view key) const { return Has(keysDown, key); }
    bool IsDown(std::string_view key) const { return Has(keysHeld, key); }
    void Consume(std::string_view key) { std::erase(keysDown, key); }  // for the rest of the frame it did not go down

    // For text fields: the keys that went down, and a held key each time that it repeats.
    std::span<const std::string> KeyStrokes() const { return keyStrokes; }
    const std::string& Typed() const { return typed; }

    // --- clicks and drags

    // In pixels of an ordinary screen. On a dense one it is the same length: 2 millimetres.
    float ClickCancelDistance = 10;
    float PixelsPerInch = 96;
    float SlipDistance() const;  // in pixels of this screen

    // Between the clicks of a double click.
    static constexpr double DoubleClickSeconds = 0.5;

    // From now on this touch follows the smallest movement, as on a slider, where nothing is clicked.
    void FollowClosely(int finger);

    // --- for sources

    void Press(int finger, Vec2 at);
    void Move(int finger, Vec2 at);
    void Release(int finger, Vec2 at);
    void Cancel(int finger);
    void Hover(Vec2 at) {
        hover = at;
        if (!std::exchange(hasMouse, true)) MouseFound.Raise();
    }
    void Scroll(Vec2 notches) { nextWheel += notches; }
    void KeyDown(std::string_view key);
    void KeyUp(std::string_view key);
    void Type(std::string_view text) { nextTyped += text; }

    // Turns the events since the last snapshot into this frame's input.
    void TakeSnapshot();

    // Cancels all touches without a click and releases all keys, for when the window is hidden.
    void CancelAll();

private:
    // Tracks a finger from its press until a snapshot has reported its end.
    struct Contact {
        int Finger;
        Vec2 Start, Latest, Shown;
        float SlipDistance = 0;
        float Slipped = 0;  // the finger's distance from its start in the last frame of rest
        Vec2 Lag;           // how far a dragging finger is ahead of its touch
        bool IsShown = false, IsDragging = false, HasEnded = false, WasCancelled = false, IsOver = false;
        bool IsTap = true;
    };

    static bool Has(const std::vector<std::string>& keys, std::string_view key);
    Contact* Running(int finger);
    static bool BeginsDrag(Contact& contact);

    std::vector<Contact> contacts;
    std::vector<Touch> touches;
    Vec2 pointer, hover, wheel, nextWheel;
    int primary = -1;  // the finger that acts as the pointer
    bool wentDown = false, wentUp = false, hasMouse = false;
    std::vector<std::string> keysDown, keysHeld, nextKeysDown, keyStrokes, nextKeyStrokes;
    std::string typed, nextTyped;
};
