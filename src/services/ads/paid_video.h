// A video that pays for something:
//
//   PayForVideo(*this, {"shop", "lantern"}, act.Widget, [] { AddConsumable(Lantern, 3); },
//               [](LanternCard& card, bool isEarned) { if (isEarned) card.Refresh(); });
//
// The reward is paid even if the view has closed by then. The last function runs only while the view is open.
#pragma once

#include "engine/canvas/view.h"
#include "services/ads/ad_service.h"

template <class V>
void PayForVideo(V& view, AdCallParameters where, Widget button, std::function<void()> pay,
                 std::type_identity_t<std::function<void(V&, bool isEarned)>> then = {}) {
    const auto finish = [root = view.Root(), pay = std::move(pay), then = std::move(then)](bool isEarned) {
        if (isEarned && pay) pay();
        V* const left = then && root ? dynamic_cast<V*>(root.Owner()) : nullptr;
        if (left) then(*left, isEarned);
    };
    The<AdService>().PlayPaidVideo(std::move(where), button, finish);
}
