/*
 * Moves the markers and works out which multiplier each one is over. The config is read into
 * Multipliers once, at the start, and the presence of that record tells popups that the feature is
 * on. The move system is added before the state system, so that a state follows from the position
 * of the same pass.
 */
#include "game/economy/coin_multiplier/coin_multiplier.h"

#include <cmath>

#include "app/config/config.h"
#include "base/core/clock.h"
#include "base/text/text.h"
#include "ecs/contexts.h"

namespace InteractiveCoinMultiplier {

// "2; 3,x,-1,5" gives 2, 3 and 5, in the order of the text. Duplicates stay, as each entry is a
// piece of the strip.
std::vector<int> ParseMultipliers(std::string_view text) {
    const std::string list = ReplaceAll(std::string(text), ";", ",");
    std::vector<int> multipliers;
    for (const std::string_view entry : Split(list)) {
        if (int value = 0; FromText(Trimmed(entry), value) && value > 0) multipliers.push_back(value);
    }
    return multipliers;
}

namespace {

struct InitializeSystem {
    void Initialise(GameContext& game) {
        const auto& config = Config<InteractiveCoinMultiplierConfig>();
        const bool isOn = config.InteractiveCoinMultiplierEnabled || config.InteractiveCoinMultiplierChallengeEnabled ||
                          config.InteractiveCoinMultiplierBossEnabled;
        std::vector<int> multipliers = ParseMultipliers(config.InteractiveCoinMultiplierMultipliers);
        // The duration must be above 0, because LoopedMoveSystem divides by it.
        if (isOn && !multipliers.empty() && config.InteractiveCoinMultiplierMoveCycleDuration > 0) {
            game.Replace(Multipliers{std::move(multipliers)});
        }
    }
};

struct LoopedMoveSystem {
    static constexpr auto While = All<NormalizedPosition, Moving>();

    void Execute(GameContext& game, const Clock& clock) {
        for (GameEntity widget : game.Group(While)) {
            const float cycle = Config<InteractiveCoinMultiplierConfig>().InteractiveCoinMultiplierMoveCycleDuration;
            float& position = widget.Get<NormalizedPosition>().Value;
            // Wraps from the right end to the left: 0.98 + 0.05 becomes 0.03.
            position = std::fmod(position + clock.Delta() / cycle, 1.0f);
        }
    }
};

struct UpdateStateSystem {
    static constexpr auto While = All<NormalizedPosition, State>();

    void Execute(GameContext& game) {
        for (GameEntity widget : game.Group(While)) {
            const std::vector<int>& multipliers = game.Get<Multipliers>().Value;
            const auto count = static_cast<int>(multipliers.size());
            // On five pieces, position 0.5 gives 2.5 and so index 2. The cap guards against a
            // product that rounds up to the count.
            const int index = std::min(
                static_cast<int>(widget.Get<NormalizedPosition>().Value * static_cast<float>(count)), count - 1);
            // Replaced only on a change, since the view answers each replacement with animations.
            if (index != widget.Get<State>().Index) {
                widget.Replace(State{multipliers[static_cast<std::size_t>(index)], index});
            }
        }
    }
};

}  // namespace
}  // namespace InteractiveCoinMultiplier

InteractiveCoinMultiplierFeature::InteractiveCoinMultiplierFeature() : Feature("InteractiveCoinMultiplierFeature") {
    Add<InteractiveCoinMultiplier::InitializeSystem>();
    Add<InteractiveCoinMultiplier::LoopedMoveSystem>();
    Add<InteractiveCoinMultiplier::UpdateStateSystem>();
}
