// The rules of SkelvarFest. Each entry tier has one event at a time. For its fee the player races five simulated
// opponents; the first to find all items ends the race, and the first three places win coins.
#pragma once

#include <string>
#include <vector>

#include "game/liveops/skelvar_fest/fest_config.h"

namespace SkelvarFestService {

constexpr int SkelvarFestSaveVersion = 3;
std::string SaveKey(std::string_view name);

const SkelvarFestConfig& Settings();

bool UserDataIsSkelvarFestUnlocked();
void SetUserDataIsSkelvarFestUnlocked(bool isUnlocked);
bool IsEnabled();  // switched on and unlocked
bool HasCollectedSufficientItemsToUnlock();
bool TryUnlockMode();

// The announcement stays due, also over a restart, until there is a moment for it.
bool IsAnnouncementDue();
void SetAnnouncementDue(bool isDue);
void ShowUnlockPopup();

int GetTierCount();
int GetCoinCostForTier(int tier);
int GetCoinRewardForTierAndRank(int tier, int rank);

}  // namespace SkelvarFestService
