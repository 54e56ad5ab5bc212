// Keeps the foot of the screen free for the banner ad while AdService::HasRoomForBanner. The canvases of the game and
// the app then end above it, so no screen or popup needs to know of the banner.
#pragma once

#include "engine/canvas/canvas.h"

class BannerRoom {
public:
    static constexpr int Height = 150;  // in canvas units, above the safe area
    // Below the game's canvas, so that the banner is never the topmost view. It is still drawn over the map.
    static constexpr int CanvasOrder = -2;

    BannerRoom();

private:
    void Update();

    Canvas canvas;
    View* strip = nullptr;  // the template "UiBanner", which also shows while no banner is loaded
    Scope life{"room for the banner"};
};
