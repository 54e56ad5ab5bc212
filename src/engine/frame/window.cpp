#include "engine/frame/window.h"

#include <SDL.h>
#include <png.h>

#include <algorithm>
#include <optional>
#include <string_view>

#include "base/core/log.h"

namespace {

const Logger logger{"Window"};

constexpr std::int64_t Free = -1;

constexpr Vec2 PreferredSize{540, 960}, MinimumSize{270, 480};
constexpr Vec2 PreferredToolSize{1600, 900}, MinimumToolSize{800, 450};
// For the title bar and the borders. The window manager tells their size only once the window is shown.
constexpr Vec2 FrameAllowance{16, 80};

// The main screen without its task bars and docks.
std::optional<SDL_Rect> UsableArea() {
    SDL_Rect area;
    if (!SDL_WasInit(SDL_INIT_VIDEO) || SDL_GetDisplayUsableBounds(0, &area) != 0) return {};
    return area;
}

void SetIcon(SDL_Window* window, const std::filesystem::path& file) {
    png_image image{.version = PNG_IMAGE_VERSION};
    if (!png_image_begin_read_from_file(&image, file.c_str())) {
        return logger.Warn("the icon {} cannot be read: {}", file.string(), image.message);
    }
    image.format = PNG_FORMAT_RGBA;
    SDL_Surface* icon = SDL_CreateRGBSurfaceWithFormat(0, static_cast<int>(image.width), static_cast<int>(image.height),
                                                       32, SDL_PIXELFORMAT_RGBA32);
    if (icon && png_image_finish_read(&image, nullptr, icon->pixels, icon->pitch, nullptr)) {
        SDL_SetWindowIcon(window, icon);
    }
    png_image_free(&image);
    SDL_FreeSurface(icon);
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
            return SDL_GetKeyName(key.sym);
    }
}

}  // namespace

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

Vec2 Window::FirstSize(bool isDesktopTool) {
    const Vec2 preferred = isDesktopTool ? PreferredToolSize : PreferredSize;
    const Vec2 minimum = isDesktopTool ? MinimumToolSize : MinimumSize;
    const std::optional<SDL_Rect> area = UsableArea();
    if (!area) return preferred;
    const Vec2 room = Vec2{static_cast<float>(area->w), static_cast<float>(area->h)} - FrameAllowance;
    const float scale = std::min(room.X / preferred.X, room.Y / preferred.Y);
    return preferred * std::clamp(scale, minimum.Y / preferred.Y, 1.0f);
}

Window::Window(SDL_Window* window, Input& input, const std::filesystem::path& icon, bool isDesktopTool)
    : window(window), input(input), mouse(input), isDesktopTool(isDesktopTool) {
    const Vec2 minimum = isDesktopTool ? MinimumToolSize : MinimumSize;
    SDL_SetWindowMinimumSize(window, static_cast<int>(minimum.X), static_cast<int>(minimum.Y));
    SetIcon(window, icon);
    if (const std::optional<SDL_Rect> area = UsableArea()) {
        int width = 0, height = 0;
        SDL_GetWindowSize(window, &width, &height);
        SDL_SetWindowPosition(window, area->x + (area->w - width) / 2, area->y + std::max(area->h - height, 0) / 2);
    }
}

void Window::SetWriting(bool on) {
    if (on) {
        SDL_StartTextInput();
    } else {
        SDL_StopTextInput();
    }
}

void Window::Restore() {
    if (SDL_GetWindowFlags(window) & SDL_WINDOW_MINIMIZED) SDL_RestoreWindow(window);
}

void Window::TakeEvents(int waitMilliseconds) {
    SDL_Event event;
    if (waitMilliseconds > 0 && SDL_WaitEventTimeout(&event, waitMilliseconds)) Take(event);
    while (SDL_PollEvent(&event)) Take(event);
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
            }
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
            fingers[static_cast<std::size_t>(finger)] = Free;
            break;
        }
        // SDL also reports touches as mouse events; skip those duplicates.
        case SDL_MOUSEMOTION:
            if (event.motion.which == SDL_TOUCH_MOUSEID) break;
            mouse.Move(MouseAt(event.motion.x, event.motion.y));
            break;
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP:
            if (isDesktopTool && event.button.button == SDL_BUTTON_RIGHT) {
                event.type == SDL_MOUSEBUTTONDOWN ? input.KeyDown("MouseRight") : input.KeyUp("MouseRight");
            }
            if (event.button.which == SDL_TOUCH_MOUSEID || event.button.button != SDL_BUTTON_LEFT) break;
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
            if (name == "Control" && !isDesktopTool) mouse.Control(down);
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

Rect Window::Shown() const {
    const Vec2 all = Pixels();
    const float width = isDesktopTool ? all.X : std::min(all.X, std::round(all.Y * WidestAspect));
    const float left = std::floor((all.X - width) / 2);
    return {{left, 0}, {left + width, all.Y}};
}

Vec2 Window::ToPixels(float x, float y) const { return Vec2{x, 1 - y} * Pixels() - Shown().Min; }

Vec2 Window::MouseAt(int x, int y) const {
    int width = 0, height = 0;
    SDL_GetWindowSize(window, &width, &height);
    return ToPixels(static_cast<float>(x) / static_cast<float>(std::max(width, 1)),
                    static_cast<float>(y) / static_cast<float>(std::max(height, 1)));
}
