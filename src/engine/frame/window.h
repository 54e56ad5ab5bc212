// The game's window. Touch, mouse and key events go to Input; the others are kept for the frame to poll. F11 and
// Alt+Return switch the full screen.
#pragma once

#include <cstdint>
#include <filesystem>
#include <optional>
#include <utility>
#include <vector>

#include "base/math/math.h"
#include "engine/frame/window_place.h"
#include "engine/input/mouse_fingers.h"

struct SDL_Cursor;
struct SDL_Window;
union SDL_Event;

class Window {
public:
    // Whether this machine has a display. Without one, an offscreen driver must be chosen explicitly with
    // SDL_VIDEODRIVER.
    static bool HasDisplay();

    struct Options {
        std::filesystem::path Icon;       // a PNG file
        std::filesystem::path Kept = {};  // where the window's place is kept between starts; empty forgets it
        // The right mouse button is the key "MouseRight", and Control adds no second finger.
        bool IsDesktopTool = false;
    };
    Window(SDL_Window* window, Input& input, Options options);
    ~Window();

    // Handles all pending events. If there are none, it waits up to `waitMilliseconds` for one.
    void TakeEvents(int waitMilliseconds = 0);

    void SetWriting(bool on);  // shows a phone's keyboard

    bool IsSeen() const { return !isHidden; }  // neither minimised nor hidden
    bool IsInFront() const { return !isBehind; }
    void Restore();  // if it is minimised
    bool TakeCloseRequest() { return std::exchange(askedToClose, false); }
    bool TakeLowMemory() { return std::exchange(isLowOnMemory, false); }

    Vec2 Pixels() const;

    // Where the mouse is, in pixels from the lower left corner; empty outside of the window, and for fingers.
    std::optional<Vec2> MousePlace() const { return mousePlace; }
    void ShowHand(bool on);  // in place of the arrow, over what can be pressed

private:
    void Open();
    void KeepPlace();
    void SwitchFullScreen();
    void Take(const SDL_Event& event);
    Vec2 ToPixels(float x, float y) const;  // x and y are fractions of the window's size, from its upper left corner
    Vec2 MouseAt(int x, int y) const;
    int FingerFor(std::int64_t id);

    SDL_Window* window;
    Input& input;
    MouseFingers mouse;
    const Options options;
    std::optional<Vec2> mousePlace;
    SDL_Cursor *arrow = nullptr, *hand = nullptr;
    bool showsHand = false;
    WindowPlace place;                  // as it is kept
    std::uint64_t placeChangedAt = 0;   // in SDL's milliseconds; 0 if it has been kept since
    std::vector<std::int64_t> fingers;  // the device's finger ids, indexed by our finger numbers
    bool isHidden = false, isBehind = false, askedToClose = false, isLowOnMemory = false;
};
