// A timed hunt inside the map in play, which is lost when the player leaves. The hunt frenzy sets this record, so
// that the home button, the end of a map and the popups that open by themselves can ask about it.
#pragma once

#include <string>

#include "ecs/contexts.h"

struct SideHunt {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "SideHunt", .Unique = true};
    bool (*IsRunning)() = nullptr;
    std::string HomeConfirmPopup;  // the template that asks before the map is left
};

// The hunt is won, and its result opens in a moment.
struct SideHuntResultDue {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "SideHuntResultDue", .Unique = true};
};

inline const SideHunt* RunningSideHunt() {
    const SideHunt* hunt = Game().Find<SideHunt>();
    return hunt && hunt->IsRunning() ? hunt : nullptr;
}
