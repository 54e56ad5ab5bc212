// Where a desktop's window lies. It opens as the player left it, and never outside of the screens that are there.
// Positions are in the units of the desktop, downwards from its upper left corner.
#pragma once

#include <span>

#include "base/math/math.h"

struct WindowPlace {
    // While it is neither maximised nor full screen: the corner of its title bar, and the size below that.
    Vec2 Corner, Size;
    bool IsMaximised = false, IsFullScreen = false;
    friend bool operator==(const WindowPlace&, const WindowPlace&) = default;
};
template <class F>
void Fields(F& f, WindowPlace& p) {
    f("At", p.Corner);
    f("Size", p.Size);
    f("IsMaximised", p.IsMaximised);
    f("IsFullScreen", p.IsFullScreen);
}

// In the middle of the screen and at most this large.
WindowPlace InMiddleOf(const Rect& usable, Vec2 size);

// The place of the first window: in the middle of this screen, of which `usable` leaves out task bars and docks.
WindowPlace FirstPlace(const Rect& usable, Vec2 screen);

// The place itself if it can be reached on one of the screens, or else the nearest one that can.
WindowPlace KeptOnScreens(const WindowPlace& place, std::span<const Rect> usable);
