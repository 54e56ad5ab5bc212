/*
 * Wraps an SDL window: it opens it where it was last, turns SDL's events into calls on Input, and
 * writes its place to a file. TakeEvents drains the queue through Take, which forwards fingers,
 * mouse and keys at once but only sets flags for closing, hiding and low memory. Window events
 * also set placeChangedAt, where 0 means that nothing is to be kept; KeepPlace runs once that mark
 * is old enough, before a switch of the full screen, or at destruction.
 */
#include "engine/frame/window.h"

#include <SDL.h>
#include <png.h>

#include <algorithm>
#include <optional>
#include <string_view>

#include "base/core/log.h"
#include "base/files/files.h"
#include "base/records/json.h"

namespace {

const Logger logger{"Window"};

// Marks an entry of 'fingers' that no finger holds.
constexpr std::int64_t Free = -1;

constexpr Vec2 MinimumSize{320, 240}, ToolSize{1600, 900};
constexpr std::uint64_t SettledAfter = 500;  // milliseconds without a change

Rect RectOf(const SDL_Rect& area) {
    const Vec2 corner{static_cast<float>(area.x), static_cast<float>(area.y)};
    return {corner, corner + Vec2{static_cast<float>(area.w), static_cast<float>(area.h)}};
}

// All screens without their task bars and docks, the main one first.
std::vector<Rect> UsableAreas() {
    std::vector<Rect> areas;
    SDL_Rect area;
    for (int i = 0; i < SDL_GetNumVideoDisplays(); ++i) {
        if (SDL_GetDisplayUsableBounds(i, &area) == 0) areas.push_back(RectOf(area));
    }
    return areas;
}

// Returns nothing when no file is named, it cannot be read, its JSON has any problem or the size
// is below one pixel, so a damaged file leads to the default place.
std::optional<WindowPlace> ReadPlace(const std::filesystem::path& file) {
    const std::optional<std::string> text = file.empty() ? std::nullopt : ReadFile(file.string());
    WindowPlace place;
    Problems problems;
    if (!text) return {};
    if (!ReadJson(*text, place, problems, {.File = file.string()})) logger.Warn("{}", problems.Text());
    if (problems.Any() || place.Size.X < 1 || place.Size.Y < 1) return {};
    return place;
}

void SetIcon(SDL_Window* window, const std::filesystem::path& file) {
    png_image image{.version = PNG_IMAGE_VERSION};
    if (!png_image_begin_read_from_file(&image, file.c_str())) {
        return logger.Warn("the icon {} cannot be read: {}", file.string(), image.message);
    }
    image.format = PNG_FORMAT_RGBA;
    SDL_Surface* icon = SDL_CreateRGBSurfaceWithFormat(0, static_cast<int>(image.width), static_cast<int>(image.height),
                                                       32, SDL_PIXELFORMAT_RGBA32);
    // The surface's own pitch is passed as the row length, since SDL may pad its rows. If decoding
    // fails, the window just keeps its usual icon.
    if (icon && png_image_finish_read(&image, nullptr, icon->pixels, icon->pitch, nullptr)) {
        SDL_SetWindowIcon(window, icon);
    }
    png_image_free(&image);
    SDL_FreeSurface(icon);
}

// A projector with 1920 pixels on a reported 16 mm would come to 3048 pixels per inch; that is
// above the limit, so 96 is used.
float PixelsPerInch(SDL_Window* window) {
    constexpr float Usual = 96;      // where the density is unknown
    constexpr float Highest = 1000;  // of phones; a projector may report a size of 16 x 9 mm, and thus far more
    float density = 0;
    const bool isKnown = SDL_GetDisplayDPI(SDL_GetWindowDisplayIndex(window), &density, nullptr, nullptr) == 0;
    return isKnown && density <= Highest ? density : Usual;
}

// Both keys of a pair are one.
std::string_view NameOf(const SDL_Keysym& key) {
    switch (key.sym) {
        case SDLK_LCTRL:
        case SDLK_RCTRL:
            return "Control";
        case SDLK_LGUI:
        case SDLK_RGUI:
            return "Command";
        case SDLK_LSHIFT:
        case SDLK_RSHIFT:
            return "Shift";
        case SDLK_LALT:
        case SDLK_RALT:
            return "Alt";
        case SDLK_AC_BACK:  // the back button of a phone
            return "Escape";
        default:
            // SDL keeps this text valid only until the next call of SDL_GetKeyName, so whoever
            // stores the name must copy it.
            return SDL_GetKeyName(key.sym);
    }
}

}  // namespace

// A driver named in the environment counts if it starts, and "offscreen" counts untried. Otherwise
// a display server must be announced and SDL must really choose x11 or wayland, as it could fall
// back to a driver that shows nothing.
bool Window::HasDisplay() {
    if (const char* named = SDL_getenv("SDL_VIDEODRIVER")) {
        return std::string_view(named) == "offscreen" || SDL_InitSubSystem(SDL_INIT_VIDEO) == 0;
    }
    if (!SDL_getenv("DISPLAY") && !SDL_getenv("WAYLAND_DISPLAY")) return false;
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) return false;
    const std::string_view driver = SDL_GetCurrentVideoDriver();
    // Stay connected: a display server resets when its last client leaves, and opening the window could then fail.
    if (driver == "x11" || driver == "wayland") return true;
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
    return false;
}

Window::Window(SDL_Window* window, Input& input, Options options)
    : window(window),
      input(input),
      mouse(input),
      options(std::move(options)),
      arrow(SDL_CreateSystemCursor(SDL_SYSTEM_CURSOR_ARROW)),
      hand(SDL_CreateSystemCursor(SDL_SYSTEM_CURSOR_HAND)) {
    // The parameter has been moved from by now, hence this->options.
    SetIcon(window, this->options.Icon);
    Open();
}

Window::~Window() {
    // Saves a change that had not settled yet. This still asks the SDL window for its state, so
    // the window must outlive this object.
    if (placeChangedAt) KeepPlace();
    SDL_FreeCursor(arrow);
    SDL_FreeCursor(hand);
}

void Window::Open() {
    SDL_SetWindowMinimumSize(window, static_cast<int>(MinimumSize.X), static_cast<int>(MinimumSize.Y));
    const std::vector<Rect> usable = UsableAreas();
    SDL_Rect screen;
    // A kept place wins, adjusted to the present screens. Without one, the place is derived from
    // the first usable area, and if no screen is known, only a size is set.
    if (const std::optional<WindowPlace> kept = ReadPlace(options.Kept)) {
        place = KeptOnScreens(*kept, usable);
    } else if (!usable.empty() && SDL_GetDisplayBounds(0, &screen) == 0) {
        place = options.IsDesktopTool ? InMiddleOf(usable[0], ToolSize) : FirstPlace(usable[0], RectOf(screen).Size());
    } else {
        place.Size = ToolSize;
    }
    SDL_SetWindowSize(window, static_cast<int>(place.Size.X), static_cast<int>(place.Size.Y));
    // Before the window is shown, it has no borders yet, so this is the place of its upper left border.
    if (!usable.empty())
        SDL_SetWindowPosition(window, static_cast<int>(place.Corner.X), static_cast<int>(place.Corner.Y));
    // The normal size and corner are set first, so that a maximised or full window has them to
    // return to.
    SDL_ShowWindow(window);
    if (place.IsMaximised) SDL_MaximizeWindow(window);
    if (place.IsFullScreen) SwitchFullScreen();
}

void Window::SwitchFullScreen() {
    const bool isFull = SDL_GetWindowFlags(window) & SDL_WINDOW_FULLSCREEN_DESKTOP;
    // Keeps a pending change now, because in full screen the normal corner and size can no longer
    // be read.
    if (placeChangedAt) KeepPlace();
    if (SDL_SetWindowFullscreen(window, isFull ? 0 : SDL_WINDOW_FULLSCREEN_DESKTOP) != 0) {
        return logger.Warn("the full screen cannot be switched: {}", SDL_GetError());
    }
    // A window that was maximised before would come back in its smaller size.
    if (isFull && place.IsMaximised) SDL_MaximizeWindow(window);
}

void Window::KeepPlace() {
    placeChangedAt = 0;
    const Uint32 flags = SDL_GetWindowFlags(window);
    // Starts from the last known place, so a maximised or full window keeps its normal corner and
    // size. In full screen IsMaximised also stays as it was, which SwitchFullScreen needs on the
    // way back.
    WindowPlace now = place;
    now.IsFullScreen = flags & SDL_WINDOW_FULLSCREEN_DESKTOP;
    if (!now.IsFullScreen) now.IsMaximised = flags & SDL_WINDOW_MAXIMIZED;
    if (!now.IsFullScreen && !now.IsMaximised) {
        int x = 0, y = 0, width = 0, height = 0, left = 0, top = 0;
        SDL_GetWindowPosition(window, &x, &y);
        SDL_GetWindowSize(window, &width, &height);
        SDL_GetWindowBordersSize(window, &top, &left, nullptr, nullptr);
        // SDL reports the corner of the content, but Open places the border. Content at (108, 130)
        // with borders of 8 and 30 is kept as (100, 100); without this the window would wander at
        // each start.
        now.Corner = {static_cast<float>(x - left), static_cast<float>(y - top)};
        now.Size = {static_cast<float>(width), static_cast<float>(height)};
    }
    // The new place is remembered even without a file to write. An unchanged one is not written
    // again.
    if (std::exchange(place, now) == now || options.Kept.empty()) return;
    if (!WriteFile(options.Kept.string(), WriteJson(place)))
        logger.Warn("'{}' cannot be written", options.Kept.string());
}

void Window::ShowHand(bool on) {
    if (std::exchange(showsHand, on) != on) SDL_SetCursor(on ? hand : arrow);
}

void Window::SetWriting(bool on) {
    if (on) {
        SDL_StartTextInput();
    } else {
        SDL_StopTextInput();
    }
}

void Window::Restore() {
    // Restoring a maximised window would shrink it, so only a minimised one is restored.
    if (SDL_GetWindowFlags(window) & SDL_WINDOW_MINIMIZED) SDL_RestoreWindow(window);
}

void Window::TakeEvents(int waitMilliseconds) {
    SDL_Event event;
    // Waits for the first event only; the loop then empties the queue without waiting.
    if (waitMilliseconds > 0 && SDL_WaitEventTimeout(&event, waitMilliseconds)) Take(event);
    while (SDL_PollEvent(&event)) Take(event);
    // Dragging renews the mark with each event, so the file is written once the window rests. A
    // mark of 10000 is kept from 10501 on.
    if (placeChangedAt && SDL_GetTicks64() - placeChangedAt > SettledAfter) KeepPlace();
}

void Window::Take(const SDL_Event& event) {
    switch (event.type) {
        case SDL_QUIT:
            askedToClose = true;
            break;
        case SDL_APP_LOWMEMORY:
            isLowOnMemory = true;
            break;
        case SDL_APP_WILLENTERBACKGROUND:
            isHidden = true;
            break;
        case SDL_APP_DIDENTERFOREGROUND:
            isHidden = false;
            break;
        case SDL_WINDOWEVENT:
            if (event.window.event == SDL_WINDOWEVENT_MINIMIZED || event.window.event == SDL_WINDOWEVENT_HIDDEN) {
                isHidden = true;
            } else if (event.window.event == SDL_WINDOWEVENT_RESTORED || event.window.event == SDL_WINDOWEVENT_SHOWN) {
                isHidden = false;
            } else if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) {
                isBehind = true;
            } else if (event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED) {
                isBehind = false;
            } else if (event.window.event == SDL_WINDOWEVENT_LEAVE) {
                mousePlace.reset();
            }
            input.PixelsPerInch = PixelsPerInch(window);  // it may have moved to another screen
            // Any window event sets the mark, even a change of focus, as KeepPlace finds out
            // whether the place differs. At least 1, because 0 means that nothing is pending.
            placeChangedAt = std::max<std::uint64_t>(SDL_GetTicks64(), 1);
            break;

        case SDL_FINGERDOWN:
            input.Press(FingerFor(event.tfinger.fingerId), ToPixels(event.tfinger.x, event.tfinger.y));
            break;
        case SDL_FINGERMOTION:
            input.Move(FingerFor(event.tfinger.fingerId), ToPixels(event.tfinger.x, event.tfinger.y));
            break;
        case SDL_FINGERUP: {
            const int finger = FingerFor(event.tfinger.fingerId);
            input.Release(finger, ToPixels(event.tfinger.x, event.tfinger.y));
            // Freed only after the release has been reported, so that the next finger can take the
            // number.
            fingers[static_cast<std::size_t>(finger)] = Free;
            break;
        }
        // SDL also reports touches as mouse events; skip those duplicates.
        case SDL_MOUSEMOTION:
            if (event.motion.which == SDL_TOUCH_MOUSEID) break;
            mousePlace = MouseAt(event.motion.x, event.motion.y);
            mouse.Move(*mousePlace);
            break;
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP:
            // The right button acts as a key, and only in a desktop tool. The next check then ends
            // its handling.
            if (options.IsDesktopTool && event.button.button == SDL_BUTTON_RIGHT) {
                event.type == SDL_MOUSEBUTTONDOWN ? input.KeyDown("MouseRight") : input.KeyUp("MouseRight");
            }
            if (event.button.which == SDL_TOUCH_MOUSEID || event.button.button != SDL_BUTTON_LEFT) break;
            // Moves first, so that the button acts at the event's own place even if no motion came
            // before.
            mouse.Move(MouseAt(event.button.x, event.button.y));
            mouse.Button(event.type == SDL_MOUSEBUTTONDOWN);
            break;
        case SDL_MOUSEWHEEL:
            input.Scroll({event.wheel.preciseX, event.wheel.preciseY});
            break;

        case SDL_KEYDOWN:
        case SDL_KEYUP: {
            const std::string_view name = NameOf(event.key.keysym);
            const bool down = event.type == SDL_KEYDOWN;
            const bool isAlt = event.key.keysym.mod & KMOD_ALT;
            // These keys never reach Input, neither down nor up. Repeats are ignored, or holding
            // the key would switch back and forth.
            if (name == "F11" || (name == "Return" && isAlt)) {
                if (down && !event.key.repeat) SwitchFullScreen();
                break;
            }
            if (name == "Control" && !options.IsDesktopTool) mouse.Control(down);
            if (down) {
                input.KeyDown(name);
            } else {
                input.KeyUp(name);
            }
            break;
        }
        case SDL_TEXTINPUT:
            input.Type(event.text.text);
            break;
    }
}

// Maps a device's ever-increasing finger id to the lowest free finger number.
int Window::FingerFor(std::int64_t id) {
    // Looks for the id first, so a finger keeps its number while it is down. Ids 7 and 8 get 0 and
    // 1; when 7 lifts, a new id 9 gets 0 and 8 stays 1.
    auto finger = std::ranges::find(fingers, id);
    if (finger == fingers.end()) finger = std::ranges::find(fingers, Free);
    if (finger == fingers.end()) finger = fingers.insert(fingers.end(), Free);
    *finger = id;
    return static_cast<int>(finger - fingers.begin());
}

Vec2 Window::Pixels() const {
    int width = 0, height = 0;
    SDL_GL_GetDrawableSize(window, &width, &height);
    return {static_cast<float>(width), static_cast<float>(height)};
}

// Takes shares of the window from its upper left corner and returns pixels from the lower left.
// With 1080 x 1920 pixels, (0.5, 0.25) becomes (540, 1440).
Vec2 Window::ToPixels(float x, float y) const { return Vec2{x, 1 - y} * Pixels(); }

// The mouse comes in window units, which can be larger than pixels on dense screens, so it is
// first turned into a share of the window. The minimum of 1 avoids a division by zero.
Vec2 Window::MouseAt(int x, int y) const {
    int width = 0, height = 0;
    SDL_GetWindowSize(window, &width, &height);
    return ToPixels(static_cast<float>(x) / static_cast<float>(std::max(width, 1)),
                    static_cast<float>(y) / static_cast<float>(std::max(height, 1)));
}
