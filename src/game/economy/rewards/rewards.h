// Pays rewards.
#pragma once

#include <optional>
#include <span>
#include <string_view>

#include "ecs/reactive.h"
#include "game/economy/currencies/currency_label.h"

struct GameModeData;
struct ProductReward;

// Grants one line and raises ProductRewardReceived. A currency flies into its purse from `from`, if that is given;
// `details` is then reported with it.
void AddToInventory(const ProductReward& line, std::string_view location, int multiplier = 1,
                    std::optional<FlyingCurrencyOrigin> from = {}, std::string_view details = {});

// A line that cannot be paid is logged, and the other lines are still paid.
void GrantRewards(std::span<const ProductReward> rewards, std::string_view location, int multiplier = 1,
                  std::optional<FlyingCurrencyOrigin> from = {}, std::string_view details = {});

int AmountOf(const CurrencyData& currency, std::span<const ProductReward> rewards);

bool HasReward(const GameModeData& mode);

// Pays the mode's reward in the frame in which a map is won.
class ClaimMapRewardSystem : public Reactive {
public:
    ClaimMapRewardSystem();
};
