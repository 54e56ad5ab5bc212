// Pays rewards.
#pragma once

#include <span>
#include <string_view>

#include "ecs/reactive.h"

struct GameModeData;
struct ProductReward;

// A line that cannot be paid is logged, and the other lines are still paid.
void GrantRewards(std::span<const ProductReward> rewards, std::string_view location);

bool HasReward(const GameModeData& mode);

// Pays the mode's reward in the frame in which a map is won.
class ClaimMapRewardSystem : public Reactive {
public:
    ClaimMapRewardSystem();
};
