/*
 * Draws the booster offered with a new area by weight from those that are configured and known to
 * the player. An empty result means that nothing is offered.
 */
#include "game/level/flow/next_area_reward.h"

#include "app/config/config.h"
#include "base/math/random.h"
#include "ecs/contexts.h"
#include "game/boosters/activation/booster_records.h"
#include "game/level/flow/next_area_reward_config.h"
#include "game/model/products/boosters.h"
#include "game/model/products/consumable_data.h"

#include <algorithm>
#include <vector>

BoosterAmountData DrawNextAreaReward() {
    const NextAreaRewardConfig& config = Config<NextAreaRewardConfig>();
    if (!config.UnlockNextAreaPopupRewardEnabled) return {};
    struct Candidate {
        const BoosterData* Booster;
        int Weight;
    };
    std::vector<Candidate> candidates = {
        {FindBooster(ConsumableType::MagnifyingGlass), config.UnlockNextAreaPopupRewardMagnifierProbability},
        {FindBooster(ConsumableType::Hourglass), config.UnlockNextAreaPopupRewardHourglassProbability},
    };
    // The compass takes part only once it is unlocked, whatever its weight.
    if (Game().Has<CompassUnlocked>()) {
        candidates.push_back(
            {FindBooster(ConsumableType::Compass), config.UnlockNextAreaPopupRewardCompassProbability});
    }
    // A type without booster data is dropped, because a null Booster in the result would mean that
    // there is no offer.
    std::erase_if(candidates, [](const Candidate& candidate) { return !candidate.Booster; });
    if (candidates.empty()) return {};
    const Candidate& drawn = PickByWeight(candidates, &Candidate::Weight, The<RandomServices>().Game);
    // The amount is at least 1, so the default of 0 still gives one booster.
    return {drawn.Booster, std::max(config.UnlockNextAreaPopupRewardBoosterAmount, 1)};
}
