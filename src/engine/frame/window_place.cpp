/*
 * Fits a window's rectangle to the desktop by plain arithmetic, without state. FirstPlace derives
 * a size from the screen's height and lets InMiddleOf shrink and centre it. KeptOnScreens checks a
 * stored place and turns to InMiddleOf when that place has to be replaced.
 */
#include "engine/frame/window_place.h"

#include <algorithm>

namespace {

// For the title bar and the borders. The window manager tells their size only once the window is shown.
constexpr Vec2 Frame{16, 80};
constexpr float TitleBar = 40;
constexpr float LeastHandle = 120;  // so much of the title bar must be seen to move the window by it

float SharedArea(const Rect& a, const Rect& b) {
    if (!a.Overlaps(b)) return 0;
    const Vec2 common = a.Common(b).Size();
    return common.X * common.Y;
}

}  // namespace

WindowPlace InMiddleOf(const Rect& usable, Vec2 size) {
    const Vec2 room = usable.Size() - Frame;
    // The least factor keeps the shape and never enlarges: 2560 x 1600 in a room of 1064 x 1800
    // becomes 1064 x 665. Neither side of `size` may be 0.
    const Vec2 fitting = size * std::min({room.X / size.X, room.Y / size.Y, 1.0f});
    const Vec2 whole{std::floor(fitting.X), std::floor(fitting.Y)};
    const Vec2 left = usable.Size() - whole;
    // With 140 left over in height, 50 stay above the title bar and 50 below the window.
    return {.Corner = usable.Min + Vec2{std::floor(left.X / 2), std::floor((left.Y - TitleBar) / 2)}, .Size = whole};
}

WindowPlace FirstPlace(const Rect& usable, Vec2 screen) {
    constexpr float Shape = 1.6f, ShareOfHeight = 5.0f / 6, LeastUsable = 800;
    const float height = std::round(screen.Y * ShareOfHeight);
    WindowPlace place = InMiddleOf(usable, {std::round(height * Shape), height});
    place.IsMaximised = usable.Height() < LeastUsable;
    return place;
}

WindowPlace KeptOnScreens(const WindowPlace& place, std::span<const Rect> usable) {
    if (usable.empty()) return place;
    const Rect all{place.Corner, place.Corner + place.Size};
    // If no screen shares any area with the window, the first one is taken.
    const Rect& nearest =
        *std::ranges::max_element(usable, {}, [&](const Rect& screen) { return SharedArea(all, screen); });
    const Rect titleBar{place.Corner, place.Corner + Vec2{place.Size.X, TitleBar}};
    const bool canBeMoved = titleBar.Overlaps(nearest) && titleBar.Common(nearest).Width() >= LeastHandle;
    const Vec2 room = nearest.Size();
    if (canBeMoved && place.Size.X <= room.X && place.Size.Y <= room.Y) return place;

    WindowPlace kept = InMiddleOf(nearest, place.Size);
    // InMiddleOf leaves both flags false, so they are carried over.
    kept.IsMaximised = place.IsMaximised;
    kept.IsFullScreen = place.IsFullScreen;
    return kept;
}
