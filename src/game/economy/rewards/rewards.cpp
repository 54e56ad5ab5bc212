#include "game/economy/rewards/rewards.h"

#include "base/core/log.h"
#include "game/map/map_records.h"
#include "game/map/map_service.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/products/consumable_data.h"
#include "game/model/progression/game_mode_rules.h"
#include "game/model/worlds/world_data.h"

static const Logger logger{"Rewards"};

void GrantRewards(std::span<const ProductReward> rewards, std::string_view location) {
    for (const ProductReward& line : rewards) {
        Guarded(logger, fmt::format("reward '{}' for {}", line.RewardData.Key, location),
                [&] { line.RewardData->Grant(line.Amount, location); });
    }
}

bool HasReward(const GameModeData& mode) { return mode.Reward.Get() && mode.Reward->IsFilled(); }

ClaimMapRewardSystem::ClaimMapRewardSystem()
    : Reactive(Added<MapWon>(), [](GameEntity) {
          const GameModeData* mode = GetCurrentMode();
          if (mode && HasReward(*mode))
              GrantRewards(mode->Reward->Rewards, UnderscoreTypeName(mode->Type) + "_success");
      }) {}
