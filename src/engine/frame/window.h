// Handles window events. Touch, mouse and key events go to Input; the others are kept for the frame to poll.
#pragma once

#include <cstdint>
#include <filesystem>
#include <utility>
#include <vector>

#include "base/math/math.h"
#include "engine/input/mouse_fingers.h"

struct SDL_Window;
union SDL_Event;

class Window {
public:
    // The game is made for phones. In a wider window it is centred at this aspect ratio.
    static constexpr float WidestAspect = 3.0f / 4;

    // Whether this machine has a display. Without one, an offscreen driver must be chosen explicitly with
    // SDL_VIDEODRIVER.
    static bool HasDisplay();

    // The size of the first window, which fits the usable area of the screen. Call it after HasDisplay.
    static Vec2 FirstSize(bool isDesktopTool = false);

    // Centres the window in the usable area, and gives it its minimum size and the icon from a PNG file.
    // A desktop tool fills a window of any shape. Its right mouse button is the key "MouseRight", and Control adds no
    // second finger.
    Window(SDL_Window* window, Input& input, const std::filesystem::path& icon, bool isDesktopTool = false);

    // Handles all pending events. If there are none, it waits up to `waitMilliseconds` for one.
    void TakeEvents(int waitMilliseconds = 0);

    void SetWriting(bool on);  // shows a phone's keyboard

    bool IsSeen() const { return !isHidden; }  // neither minimised nor hidden
    void Restore();                            // if it is minimised
    bool TakeCloseRequest() { return std::exchange(askedToClose, false); }
    bool TakeLowMemory() { return std::exchange(isLowOnMemory, false); }

    // Where the game is shown, in pixels from the window's lower left corner.
    Rect Shown() const;

private:
    Vec2 Pixels() const;
    void Take(const SDL_Event& event);
    Vec2 ToPixels(float x, float y) const;  // x and y are fractions of the window's size, from its upper left corner
    Vec2 MouseAt(int x, int y) const;
    int FingerFor(std::int64_t id);

    SDL_Window* window;
    Input& input;
    MouseFingers mouse;
    const bool isDesktopTool;
    std::vector<std::int64_t> fingers;  // the device's finger ids, indexed by our finger numbers
    bool isHidden = false, askedToClose = false, isLowOnMemory = false;
};
