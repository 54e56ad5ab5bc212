// The rewards of a pass and their states.
#pragma once

#include "game/liveops/battle_pass/battle_pass_service.h"

namespace BattlePassService {

std::vector<BattlePassEntity> GetAllRewards(std::string_view id);  // by level, the free one first
std::vector<BattlePassEntity> GetAllNonEmptyRewards(std::string_view id);
std::vector<BattlePassEntity> GetFreeRewards(std::string_view id);
std::vector<BattlePassEntity> GetPremiumRewards(std::string_view id);
std::vector<BattlePassEntity> GetAvailableRewards(std::string_view id);
bool HasAnyAvailableRewards(BattlePassEntity pass);
bool HasLockedRewards(BattlePassEntity pass);  // only these are worth a purchase

int LevelIndexOf(BattlePassEntity reward);
bool IsPremiumReward(BattlePassEntity reward);
bool IsEmptyReward(BattlePassEntity reward);
bool HasState(BattlePassEntity reward, RewardState state);  // an empty reward has none
bool IsRewardClaimed(BattlePassEntity reward);
bool AreAllRewardsClaimed(BattlePassEntity pass);
bool NeedsGoldenTicket(BattlePassEntity reward);  // it is premium, and the ticket is on sale but not bought
std::string GetRewardLocation(BattlePassEntity reward);

// What the reward shows and pays: the fallback in place of something that the player owns, until it is claimed.
const IBattlePassRewardConfiguration& GiftOf(BattlePassEntity reward);
const BattlePassRewardData* FindRewardData(BattlePassEntity pass, const IBattlePassRewardConfiguration& kind);
InitializeBattlePassRewardData GetInitializeRewardData(BattlePassEntity reward);

// Also sets what follows from the state, and stores it at once, so that it is in the same save as a gift.
void SetRewardState(BattlePassEntity reward, RewardState state);
// These make the locked rewards of the reached levels claimable.
void UnlockFreeRewardsTrack(BattlePassEntity pass);
void UnlockPremiumRewardsTrack(BattlePassEntity pass);
// Only grants. Returns false if nothing could be granted.
bool ClaimReward(GrantBattlePassRewardRequest request);
struct CollectOptions {
    std::optional<Vec2> From = {};  // where its effects start on the screen; in the centre if it is not set
    bool IsClaimedAll = false;      // by the purchase of all rewards
    bool CanOpenPopup = true;
};
// Grants the reward and, if that succeeds, marks it as claimed and reports it.
bool CollectReward(BattlePassEntity reward, CollectOptions options = {});
// Collects all available rewards of a season that is over, and shows them in one popup.
void GiveReachedRewards(BattlePassEntity pass);

}  // namespace BattlePassService
