// The analytics events of a pass. The names and the order of their parameters are a contract with the reports.
#pragma once

#include <string>

#include "ecs/entity.h"

void TrackBattlePassStart(BattlePassEntity pass);
void TrackBattlePassEnd(BattlePassEntity pass);
void TrackBattlePassRewardCollect(BattlePassEntity reward, const std::string& rewardName, bool allClaimed);
void TrackBattlePassTokensReceived(BattlePassEntity pass, const std::string& location, int quantity);
void TrackBattlePassCurrencyReceived(BattlePassEntity reward, int coins, int balance);
// Reports the rewards of that level configuration, the free one first.
void TrackRewardStageOnNewLevelUnlock(BattlePassEntity pass, int levelIndex, bool isClaimedAll);
void TrackBattlePassRewardsScreenView(const std::string& location);
