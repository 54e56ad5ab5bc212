// What the window tells: fingers, mouse and keys go to the input, the rest waits here for the frame.
#pragma once

#include <cstdint>
#include <utility>
#include <vector>

#include "base/math/math.h"
#include "engine/input/mouse_fingers.h"

struct SDL_Window;
union SDL_Event;

class Window {
public:
    // The game is made for phones: wider than this it stays in the middle.
    static constexpr float WidestAspect = 3.0f / 4;

    // Whether this machine has a display. Where it has none, one that shows nothing must be asked for by name, with
    // SDL_VIDEODRIVER.
    static bool HasDisplay();

    Window(SDL_Window* window, Input& input);

    // Takes all that came since the last call. Waits up to so long for something to come.
    void TakeEvents(int waitMilliseconds = 0);

    void SetWriting(bool on);  // shows a phone's keyboard

    bool IsSeen() const { return !isHidden; }  // neither minimised nor hidden
    bool AskedToClose() const { return askedToClose; }
    bool TakeLowMemory() { return std::exchange(isLowOnMemory, false); }

    // Where the game is shown, in pixels from the window's lower left corner.
    Rect Shown() const;

private:
    Vec2 Pixels() const;
    void Take(const SDL_Event& event);
    Vec2 ToPixels(float x, float y) const;  // both as parts of the window's size, from its upper left corner
    Vec2 MouseAt(int x, int y) const;
    int FingerFor(std::int64_t id);

    SDL_Window* window;
    Input& input;
    MouseFingers mouse;
    std::vector<std::int64_t> fingers;  // those of the device, by our numbers
    bool isHidden = false, askedToClose = false, isLowOnMemory = false;
};
