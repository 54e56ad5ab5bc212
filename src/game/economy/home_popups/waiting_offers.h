// An offer that opens by itself never covers a tutorial step, a running booster or another popup. It waits here until
// the player has been undisturbed on a map for a moment, or is at home and the limit on popups allows it.
#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "ecs/contexts.h"

struct WaitingOffer {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "WaitingOffer"};
    std::string Template;
    std::function<bool()> IsDue;  // it is dropped as soon as this is false
    std::function<void()> Open;
};

// Replaces a waiting offer of the same template. The entity lives for as long as the offer waits.
GameEntity OpenWhenUndisturbed(WaitingOffer offer);
void DropWaitingOffer(std::string_view templateName);

bool IsOnMapWithOffers();  // false at home, on maps with a timer, and against rivals

class OpenWaitingOffersSystem {
public:
    static constexpr auto While = All<WaitingOffer>();

    void Execute(GameContext& game);

private:
    float undisturbedSeconds = 0;
};
