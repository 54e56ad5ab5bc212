// Fingers, pointer, wheel and keys as one frame sees them. A source (window, script, test) tells what happens whenever
// it happens; each frame takes a snapshot of it. Positions are pixels of the screen from its lower left corner.
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "base/math/math.h"

enum class TouchPhase : std::uint8_t { Began, Moved, Stationary, Ended, Cancelled };

struct Touch {
    int Id = 0;
    TouchPhase Phase = TouchPhase::Stationary;
    Vec2 Position, Delta;
};

class Input {
public:
    // --- this frame

    // In the order in which they went down. A touch shows one phase per frame: a tap between two frames begins in the
    // first and ends in the second.
    std::span<const Touch> Touches() const { return touches; }

    // The first finger, or the mouse, which has a position even when nothing is pressed.
    Vec2 Pointer() const { return pointer; }
    bool PointerWentDown() const { return wentDown; }
    bool PointerIsDown() const { return primary >= 0; }
    bool PointerWentUp() const { return wentUp; }

    Vec2 Wheel() const { return wheel; }  // in notches, up is positive

    // "Escape", "Return", "A"; both keys of a pair are "Control", "Command", "Shift", "Alt".
    bool WentDown(std::string_view key) const { return Has(keysDown, key); }
    bool IsDown(std::string_view key) const { return Has(keysHeld, key); }
    std::span<const std::string> KeysDown() const { return keysDown; }
    const std::string& Typed() const { return typed; }

    // --- for sources

    void Press(int finger, Vec2 at);
    void Move(int finger, Vec2 at);
    void Release(int finger, Vec2 at);
    void Cancel(int finger);
    void Hover(Vec2 at) { hover = at; }
    void Scroll(Vec2 notches) { nextWheel += notches; }
    void KeyDown(std::string_view key);
    void KeyUp(std::string_view key);
    void Type(std::string_view text) { nextTyped += text; }

    // What has happened since the last snapshot becomes the input of this frame.
    void TakeSnapshot();

    // All fingers are lifted without a click, all keys too: the window is no longer seen.
    void CancelAll();

private:
    // From going down to being shown as gone.
    struct Contact {
        int Finger;
        Vec2 Start, Latest, Shown;
        bool IsShown = false, HasEnded = false, WasCancelled = false, IsOver = false;
    };

    static bool Has(const std::vector<std::string>& keys, std::string_view key);
    Contact* Running(int finger);

    std::vector<Contact> contacts;
    std::vector<Touch> touches;
    Vec2 pointer, hover, wheel, nextWheel;
    int primary = -1;  // the finger that works the pointer's button
    bool wentDown = false, wentUp = false;
    std::vector<std::string> keysDown, keysHeld, nextKeysDown;
    std::string typed, nextTyped;
};
