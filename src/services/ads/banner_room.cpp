/*
 * Makes or ends the banner strip and sets the bottom insets of the game and app canvases to match,
 * at construction and on each BannerRoomChanged.
 */
#include "services/ads/banner_room.h"

#include "engine/canvas/interface.h"
#include "services/ads/ad_service.h"
#include "ui/views/views.h"

BannerRoom::BannerRoom() : canvas(The<Interface>(), {.Name = "BannerRoom", .Order = CanvasOrder}) {
    The<AdService>().BannerRoomChanged.Connect(life, [this] { Update(); });
    Update();
}

void BannerRoom::Update() {
    const bool hasRoom = The<AdService>().HasRoomForBanner();
    // The strip itself records the current state, so a repeated signal changes nothing.
    if (hasRoom == (strip != nullptr)) return;
    for (const CanvasType type : {CanvasType::Game, CanvasType::App}) {
        The<Views>().On(type).SetBottomInset(hasRoom ? Height : 0);
    }
    if (hasRoom) {
        strip = &canvas.Make("UiBanner");
    } else {
        // Clears strip before the view ends, so no dangling pointer is left for the next
        // comparison.
        canvas.End(*std::exchange(strip, nullptr));
    }
}
