/*
 * Turns reward lines into payments and tells the rest of the game about them. A list is granted
 * line by line; each line pays through its kind and then leaves a ProductRewardReceived, which
 * features watch. Winning a map sends the current mode's reward along this path. The remaining
 * functions only read the lines, to total a currency or to find faults in the content.
 */
#include "game/economy/rewards/rewards.h"

#include "base/core/log.h"
#include "base/files/files.h"
#include "base/records/problems.h"
#include "game/economy/rewards/reward_check.h"
#include "game/economy/rewards/reward_kinds.h"
#include "game/economy/rewards/reward_records.h"
#include "game/map/map_records.h"
#include "game/map/map_service.h"
#include "game/model/check/reward_lines.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/products/consumable_data.h"
#include "game/model/progression/game_mode_rules.h"
#include "game/model/worlds/world_data.h"

static const Logger logger{"Rewards"};

// The record comes after the payment, so a grant that throws announces nothing. It carries the
// multiplied amount: a line of 50 with a multiplier of 2 pays 100 and announces 100.
void AddToInventory(const ProductReward& line, std::string_view location, int multiplier,
                    std::optional<FlyingCurrencyOrigin> from, std::string_view details) {
    const int amount = multiplier * line.Amount;
    // Only currencies can fly from a place, also when wrapped in a variant. Other kinds, or a call
    // without a place, take the plain grant, which ignores the details.
    if (const auto* currency = RewardAs<CurrencyRewardData>(line.RewardData.Get()); currency && from) {
        currency->GrantAtPosition(*from, amount, location, details);
    } else {
        line.RewardData->Grant(amount, location);
    }
    // A copy, because the line belongs to the caller and must keep its own amount.
    ProductReward received = line;
    received.Amount = amount;
    Game().Create(ProductRewardReceived{std::move(received)});
}

void GrantRewards(std::span<const ProductReward> rewards, std::string_view location, int multiplier,
                  std::optional<FlyingCurrencyOrigin> from, std::string_view details) {
    for (const ProductReward& line : rewards) {
        // The guard is around the single line and not the loop, so that a failure is reported with
        // its reward and location.
        Guarded(logger, fmt::format("reward '{}' for {}", line.RewardData.Key, location),
                [&] { AddToInventory(line, location, multiplier, from, details); });
    }
}

// Compares currencies by address and leaves out any multiplier. Lines of 100 and 50 coins and one
// booster give 150 for coins; without a match the sum is 0.
int AmountOf(const CurrencyData& currency, std::span<const ProductReward> rewards) {
    int sum = 0;
    for (const ProductReward& line : rewards) {
        const auto* kind = RewardAs<CurrencyRewardData>(line.RewardData.Get());
        if (kind && kind->CurrencyData.Get() == &currency) sum += line.Amount;
    }
    return sum;
}

void CheckRewardLines(std::span<const ProductReward> lines, Faults& faults) {
    if (lines.empty()) faults.emplace_back("a reward has no lines");
    for (const ProductReward& line : lines) {
        if (GrantsNothing(line)) faults.push_back(fmt::format("the line '{}' grants nothing", line.RewardData.Key));
    }
}

void ReportFaults(const std::string& file, std::string_view key, const Faults& faults, Problems& problems) {
    for (const std::string& fault : faults) {
        // A file that cannot be read counts as empty text, so its faults are still reported.
        problems.Add(file, LineOf(ReadFile(file).value_or(""), {key}), "{}: {}", key, fault);
    }
}

bool HasReward(const GameModeData& mode) { return mode.Reward.Get() && mode.Reward->IsFilled(); }

// Runs when MapWon is added. The entity is not used, as the reward depends on the current mode
// alone; without a mode or a filled reward nothing is granted.
ClaimMapRewardSystem::ClaimMapRewardSystem()
    : Reactive(Added<MapWon>(), [](GameEntity) {
          const GameModeData* mode = GetCurrentMode();
          if (mode && HasReward(*mode))
              GrantRewards(mode->Reward->Rewards, UnderscoreTypeName(mode->Type) + "_success");
      }) {}
