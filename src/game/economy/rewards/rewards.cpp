#include "game/economy/rewards/rewards.h"

#include "base/core/log.h"
#include "game/economy/rewards/reward_kinds.h"
#include "game/economy/rewards/reward_records.h"
#include "game/map/map_records.h"
#include "game/map/map_service.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/products/consumable_data.h"
#include "game/model/progression/game_mode_rules.h"
#include "game/model/worlds/world_data.h"

static const Logger logger{"Rewards"};

void AddToInventory(const ProductReward& line, std::string_view location, int multiplier,
                    std::optional<FlyingCurrencyOrigin> from, std::string_view details) {
    const int amount = multiplier * line.Amount;
    if (const auto* currency = RewardAs<CurrencyRewardData>(line.RewardData.Get()); currency && from) {
        currency->GrantAtPosition(*from, amount, location, details);
    } else {
        line.RewardData->Grant(amount, location);
    }
    The<GameContext>().Create(ProductRewardReceived{line});
}

void GrantRewards(std::span<const ProductReward> rewards, std::string_view location, int multiplier,
                  std::optional<FlyingCurrencyOrigin> from, std::string_view details) {
    for (const ProductReward& line : rewards) {
        Guarded(logger, fmt::format("reward '{}' for {}", line.RewardData.Key, location),
                [&] { AddToInventory(line, location, multiplier, from, details); });
    }
}

int AmountOf(const CurrencyData& currency, std::span<const ProductReward> rewards) {
    int sum = 0;
    for (const ProductReward& line : rewards) {
        const auto* kind = RewardAs<CurrencyRewardData>(line.RewardData.Get());
        if (kind && kind->CurrencyData.Get() == &currency) sum += line.Amount;
    }
    return sum;
}

bool HasReward(const GameModeData& mode) { return mode.Reward.Get() && mode.Reward->IsFilled(); }

ClaimMapRewardSystem::ClaimMapRewardSystem()
    : Reactive(Added<MapWon>(), [](GameEntity) {
          const GameModeData* mode = GetCurrentMode();
          if (mode && HasReward(*mode))
              GrantRewards(mode->Reward->Rewards, UnderscoreTypeName(mode->Type) + "_success");
      }) {}
