// Tokens, the levels that they make, and the booster that multiplies them.
#pragma once

#include "game/liveops/battle_pass/battle_pass_service.h"

namespace BattlePassService {

// Both take effect when the systems next run. The booster multiplies only the second.
void AddBattlePassTokens(std::string_view id, int value);
BattlePassEntity CreateTokensReceivedEntity(const IBattlePassConfig& config, int nbTokens, std::string source,
                                            int multiplier);

// For an unknown id the reads return 0 and the writes do nothing.
int GetBattlePassTokenAmount(std::string_view id);
void SetBattlePassTokenAmount(std::string_view id, int value);
void ResetBattlePassTokens(std::string_view id);
int GetBattlePassLevel(std::string_view id);
void SetBattlePassLevel(std::string_view id, int value);

int LevelOf(BattlePassEntity pass);
int LevelCountOf(BattlePassEntity pass);
int LevelUpCostOf(BattlePassEntity pass, int levelIndex);
bool IsLastLevelUnlocked(BattlePassEntity pass);
// The cost of reaching each level from `fromLevel` to `targetLevel`. A `fromLevel` below 1 means the initial level.
int GetAccumulatedTokensCostToLevel(BattlePassEntity pass, int targetLevel, int fromLevel = -1);
int GetTotalTokensAmount(BattlePassEntity pass);
int GetRemainingTokensForLevelUp(BattlePassEntity pass, int targetLevel);
int GetRemainingTokensForLevelUp(BattlePassEntity pass);
float GetCurrentLevelProgressPercent(BattlePassEntity pass);  // from 0 to 1
bool IsBattlePassTokenLevelUp(std::span<const BattlePassTokenAwardLevelStep> steps);

int BoosterMultiplierOf(BattlePassEntity pass);                         // 1 without a booster
double CalculateMultiplierBoosterRemainingTime(BattlePassEntity pass);  // in seconds; may be negative
void StartTokensBooster(BattlePassEntity pass);                         // a second one starts anew; times do not add up
void FollowBoosterDate(BattlePassEntity pass);                          // starts, counts down and ends the booster

}  // namespace BattlePassService
