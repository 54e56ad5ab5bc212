// A marker sweeps over a strip of multipliers. The player stops it with a video and gets the coins times the multiplier
// under it, or takes the plain reward. This file holds its state and movement; popups use coin_multiplier_view.h.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "ecs/feature.h"

struct InteractiveCoinMultiplierConfig {
    // The multiplier runs if any of the three is on.
    bool InteractiveCoinMultiplierEnabled = false;
    bool InteractiveCoinMultiplierChallengeEnabled = false;
    bool InteractiveCoinMultiplierBossEnabled = false;

    std::string InteractiveCoinMultiplierMultipliers;      // separated by "," or ";"
    float InteractiveCoinMultiplierMoveCycleDuration = 0;  // seconds for the whole strip

    // Read and shown, but without an effect.
    bool InteractiveCoinMultiplierChallengeAlreadyClaimedEnabled = false;
    int InteractiveCoinMultiplierMinLevel = 0, InteractiveCoinMultiplierLevelInterval = 0;
};
template <class F>
void Fields(F& f, InteractiveCoinMultiplierConfig& c) {
    f("InteractiveCoinMultiplierEnabled", c.InteractiveCoinMultiplierEnabled).Under("Interactive Coin Multiplier");
    f("InteractiveCoinMultiplierChallengeEnabled", c.InteractiveCoinMultiplierChallengeEnabled);
    f("InteractiveCoinMultiplierBossEnabled", c.InteractiveCoinMultiplierBossEnabled);
    f("InteractiveCoinMultiplierChallengeAlreadyClaimedEnabled",
      c.InteractiveCoinMultiplierChallengeAlreadyClaimedEnabled);
    f("InteractiveCoinMultiplierMinLevel", c.InteractiveCoinMultiplierMinLevel);
    f("InteractiveCoinMultiplierLevelInterval", c.InteractiveCoinMultiplierLevelInterval);
    f("InteractiveCoinMultiplierMultipliers", c.InteractiveCoinMultiplierMultipliers);
    f("InteractiveCoinMultiplierMoveCycleDuration", c.InteractiveCoinMultiplierMoveCycleDuration);
}

namespace InteractiveCoinMultiplier {

// Absent while the multiplier is off or has no valid entry.
struct Multipliers {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "InteractiveCoinMultiplierMultipliers", .Unique = true};
    std::vector<int> Value;
};

// Nothing sets or reads it; popups ask IsCoinMultiplierAvailable.
struct Available {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "InteractiveCoinMultiplierAvailable", .Unique = true};
};

// These three are on the entity of each widget.
struct NormalizedPosition {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "InteractiveCoinMultiplierNormalizedPosition"};
    float Value = 0;  // of the marker, from 0 to below 1
};
struct Moving {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "InteractiveCoinMultiplierMoving"};
};
struct State {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "InteractiveCoinMultiplierState", .Events = {{On::SelfAdded, 95}}};
    int MultiplierValue = 0, Index = -1;  // of the piece under the marker
};

std::vector<int> ParseMultipliers(std::string_view text);  // skips what is not a number above 0

}  // namespace InteractiveCoinMultiplier

class InteractiveCoinMultiplierFeature : public Feature {
public:
    InteractiveCoinMultiplierFeature();
};
