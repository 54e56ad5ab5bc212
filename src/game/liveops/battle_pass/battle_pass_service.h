// The operations on passes and their rewards. The service keeps no data of its own.
#pragma once

#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "game/liveops/battle_pass/battle_pass_config.h"
#include "game/liveops/battle_pass/battle_pass_records.h"

namespace BattlePassService {

// --- passes

// The id is the event id of the configuration, followed by "_" and the season if there is one. A pass that is created
// after the systems were initialised also needs SetUpBattlePass (battle_pass_feature.h).
BattlePassEntity CreateBattlePassEntity(const IBattlePassConfig& config, std::optional<int> season = {});
void DestroyBattlePass(BattlePassEntity pass);  // with its rewards, at the end of the frame

ecs::Group<In::BattlePass> GetAllBattlePasses();
ecs::Group<In::BattlePass> GetAllActiveBattlePasses();

// These return null if there is none.
BattlePassEntity GetBattlePassById(std::string_view id);
BattlePassEntity GetBattlePassByEventId(std::string_view eventId);  // of whichever season
BattlePassEntity GetBattlePassFromRewardEntity(BattlePassEntity reward);
BattlePassEntity GetFirstActiveBattlePass();
BattlePassEntity GetFirstActiveBattlePassWithLevelCompleteAsTokenSource();
BattlePassEntity FindBattlePassByIapId(std::string_view iapId);
const IBattlePassConfig* GetBattlePassConfigById(std::string_view id);  // logs an error for an unknown id

const std::string& IdOf(BattlePassEntity entity);  // of a pass, or of the pass of a reward or request
const IBattlePassConfig& ConfigOf(BattlePassEntity pass);
const BattlePassThemeConfiguration& ThemeOf(BattlePassEntity pass);
std::string GetBattlePassTokenID(BattlePassEntity pass);  // also the currency's name in analytics

bool IsBattlePassActiveAndSeen(BattlePassEntity pass);
bool IsBattlePassActiveAndNeedMoreTokens(BattlePassEntity pass);

// --- tokens and levels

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
void SetBattlePassCooldown(std::string_view id, double seconds);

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

// --- rewards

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

// --- start and end

void AddBattlePassStartCondition(BasicPredicate<BattlePassEntity> condition);
bool CanStartBattlePass(BattlePassEntity pass);
void TryStart(BattlePassEntity pass);

double SecondsUntilEndDate(BattlePassEntity pass);  // negative once it has passed
// Sets the countdown of a running pass by the clock. A damaged end date is repaired.
void ReadCountdown(BattlePassEntity pass);
bool HasEnded(BattlePassEntity pass);  // for good

// Returns false while something is left to give or to sell. The pass is then in its last chance.
bool TryEndBattlePass(BattlePassEntity pass);
void ShowExtraDurationPopup(BattlePassEntity pass);
bool CanShowExtraDurationOfferPopup(BattlePassEntity pass);
bool IsExtraDurationExpired(BattlePassEntity pass);
void ApplyExtraDuration(BattlePassEntity pass);  // from now, or from the end date if that is still to come

bool IsGoldenTicketFeatureEnabled(BattlePassEntity pass);
bool IsGoldenTicketPurchased(BattlePassEntity pass);
bool IsExtraDurationFeatureEnabled(BattlePassEntity pass);
bool IsExtraDurationPurchased(BattlePassEntity pass);

// --- screens and popups

void ShowIntroPopup(BattlePassEntity pass);
void ShowInstructionPopup(BattlePassEntity pass);
bool ShowMainScreen(BattlePassEntity pass, const std::string& location);  // false if one is open already
void ShowOfferPopup(BattlePassEntity pass);
void ShowTokensBoosterPopup(BattlePassEntity pass);
void ShowGoldenTicketPopup(BattlePassEntity pass);
void TryShowGoldenTicketPurchasedPopup(BattlePassEntity pass);
void TryShowExtraDurationPurchasedPopup(BattlePassEntity pass);
void TryShowGetAllRewardsIapSuccessPopup(BattlePassEntity pass);

}  // namespace BattlePassService
