// The state of the battle passes. A pass, each of its rewards and each request is an entity of the BattlePass context,
// and all of them carry the id of their pass.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "base/core/clock.h"
#include "base/core/predicate.h"
#include "ecs/contexts.h"
#include "game/map/device_time/period_timer.h"

struct IBattlePassConfig;
struct IBattlePassRewardConfiguration;
struct PremiumMapData;
struct PremiumMapPartsBattlePassRewardConfiguration;

enum class RewardState { Locked = 0, Claimable = 1, Claimed = 2 };
enum class BattlePassRewardTrackType { Free = 0, Premium = 1 };

// The part of an award that falls into one level.
struct BattlePassTokenAwardLevelStep {
    int StartTokenAmount = 0, EndTokenAmount = 0;
    int BeforeAwardLevel = 0, MaxLevel = 0, AfterAwardLevel = 0;

    friend bool operator==(const BattlePassTokenAwardLevelStep&, const BattlePassTokenAwardLevelStep&) = default;
};

// --- a pass

struct BattlePass {
    static constexpr ecs::Row Row{.Context = In::BattlePass, .Name = "BattlePass"};
};
struct BattlePassConfig {
    static constexpr ecs::Row Row{.Context = In::BattlePass, .Name = "BattlePassConfig"};
    const IBattlePassConfig* Value = nullptr;
};
struct BattlePassId {
    static constexpr ecs::Row Row{.Context = In::BattlePass, .Name = "BattlePassId"};
    std::string Value;
};
// Counts the runs of a recurring pass, from 1.
struct BattlePassSeason {
    static constexpr ecs::Row Row{.Context = In::BattlePass, .Name = "BattlePassSeason"};
    int Value = 1;
};
// The name of the effect of its flying tokens.
struct BattlePassFlyingParticleType {
    static constexpr ecs::Row Row{.Context = In::BattlePass, .Name = "BattlePassFlyingParticleType"};
    std::string Value;
};
struct BattlePassDestroyed {
    static constexpr ecs::Row Row{.Context = In::BattlePass,
                                  .Name = "BattlePassDestroyed",
                                  .Events = {{On::SelfAdded, 41}},
                                  .Cleanup = {Ends::Entity, 1}};
};

// --- its life cycle

struct TryStartBattlePass {
    static constexpr ecs::Row Row{.Context = In::BattlePass,
                                  .Name = "TryStartBattlePass",
                                  .Events = {{On::Added, 40}},
                                  .Cleanup = {Ends::Record, 4}};
};
struct BattlePassStartConditions {
    static constexpr ecs::Row Row{.Context = In::BattlePass, .Name = "BattlePassStartConditions", .Unique = true};
    std::vector<BasicPredicate<BattlePassEntity>> Value;
};
// The pass is running. That includes its extra duration and its last chance.
struct BattlePassActive {
    static constexpr ecs::Row Row{
        .Context = In::BattlePass, .Name = "BattlePassActive", .Events = {{On::Added, 1}, {On::Removed, 2}}};
};
struct BattlePassActiveLastSession {
    static constexpr ecs::Row Row{.Context = In::BattlePass, .Name = "BattlePassActiveLastSession"};
};
struct BattlePassFirstActivation {
    static constexpr ecs::Row Row{
        .Context = In::BattlePass, .Name = "BattlePassFirstActivation", .Cleanup = {Ends::Record, 2}};
};
struct BattlePassCountdown {
    static constexpr ecs::Row Row{.Context = In::BattlePass, .Name = "BattlePassCountdown", .Events = {{On::Added, 6}}};
    double Value = 0;  // seconds until the end of the season or of its last chance; set by FollowDates
};
// Not saved. The countdown stands still while the offer of extra days is open.
struct BattlePassCountdownPaused {
    static constexpr ecs::Row Row{.Context = In::BattlePass, .Name = "BattlePassCountdownPaused"};
};
// Their keys contain the id of the pass. Here they need not be composed anew each second.
struct BattlePassTimers {
    static constexpr ecs::Row Row{.Context = In::BattlePass, .Name = "BattlePassTimers"};
    PeriodTimer Season, Booster;
};
// Set by testers.
struct BattlePassEarlyEnd {
    static constexpr ecs::Row Row{.Context = In::BattlePass, .Name = "BattlePassEarlyEnd"};
    double Value = 0;  // Unix seconds
};
struct BattlePassPlayerStartDate {
    static constexpr ecs::Row Row{.Context = In::BattlePass, .Name = "BattlePassPlayerStartDate"};
    std::int64_t Value = 0;  // Unix seconds
};
// A pass that has an end date never starts again.
struct BattlePassPlayerEndDate {
    static constexpr ecs::Row Row{.Context = In::BattlePass, .Name = "BattlePassPlayerEndDate"};
    std::int64_t Value = 0;  // Unix seconds
};
// With it, the runs of all players line up on periods that are counted from this moment.
struct BattlePassUniversalTimerEpoch {
    static constexpr ecs::Row Row{.Context = In::BattlePass, .Name = "BattlePassUniversalTimerEpoch"};
    DateTime Value;
};
struct BattlePassTimePeriodAvailable {
    static constexpr ecs::Row Row{.Context = In::BattlePass,
                                  .Name = "BattlePassTimePeriodAvailable",
                                  .Events = {{On::Added, 27}, {On::Removed, 28}}};
};
// The season is over. What was reached is given, and the rest is on sale once more.
struct BattlePassLastChance {
    static constexpr ecs::Row Row{
        .Context = In::BattlePass, .Name = "BattlePassLastChance", .Events = {{On::Added, 12}}};
};
struct BattlePassLastChanceSeen {
    static constexpr ecs::Row Row{
        .Context = In::BattlePass, .Name = "BattlePassLastChanceSeen", .Events = {{On::Added, 13}, {On::Removed, 14}}};
};
// Not saved: the offer is made once in each session.
struct BattlePassExtraDurationOfferSeen {
    static constexpr ecs::Row Row{.Context = In::BattlePass, .Name = "BattlePassExtraDurationOfferSeen"};
};

// --- tokens and levels

struct BattlePassLevel {
    static constexpr ecs::Row Row{.Context = In::BattlePass, .Name = "BattlePassLevel", .Events = {{On::Added, 15}}};
    int Value = 0;
};
// The tokens collected towards the next level.
struct BattlePassTokenAmount {
    static constexpr ecs::Row Row{
        .Context = In::BattlePass, .Name = "BattlePassTokenAmount", .Events = {{On::Added, 29}}};
    int Value = 0;
};
struct BattlePassPreviousTokenAmount {
    static constexpr ecs::Row Row{
        .Context = In::BattlePass, .Name = "BattlePassPreviousTokenAmount", .Events = {{On::Added, 17}}};
    int Value = 0;
};
// Tokens from a source that the booster multiplies and analytics reports.
struct TokensReceived {
    static constexpr ecs::Row Row{.Context = In::BattlePass, .Name = "TokensReceived", .Events = {{On::Added, 39}}};
    int ReceivedTokens = 0;
    std::string Source;
    int Multiplier = 1;
};
struct BattlePassGrantTokens {
    static constexpr ecs::Row Row{.Context = In::BattlePass,
                                  .Name = "BattlePassGrantTokens",
                                  .Events = {{On::Added, 11}},
                                  .Cleanup = {Ends::Entity, 5}};
    int Value = 0;
};
struct BattlePassTokensAwarded {
    static constexpr ecs::Row Row{.Context = In::BattlePass,
                                  .Name = "BattlePassTokensAwarded",
                                  .Events = {{On::Added, 30}},
                                  .Cleanup = {Ends::Entity, 6}};
    std::vector<BattlePassTokenAwardLevelStep> AwardLevelSteps;
    int TotalTokenCount = 0;
};

// --- purchases

struct BattlePassGetAllRewardsIapPurchased {
    static constexpr ecs::Row Row{.Context = In::BattlePass,
                                  .Name = "BattlePassGetAllRewardsIapPurchased",
                                  .Events = {{On::Added, 8}, {On::Removed, 9}}};
};
struct BattlePassGoldenTicketIapPurchased {
    static constexpr ecs::Row Row{
        .Context = In::BattlePass, .Name = "BattlePassGoldenTicketIapPurchased", .Events = {{On::Added, 10}}};
};
struct BattlePassExtraDurationIapPurchased {
    static constexpr ecs::Row Row{
        .Context = In::BattlePass, .Name = "BattlePassExtraDurationIapPurchased", .Events = {{On::Added, 7}}};
};
struct BattlePassTokensBooster {
    static constexpr ecs::Row Row{
        .Context = In::BattlePass, .Name = "BattlePassTokensBooster", .Events = {{On::Added, 31}, {On::Removed, 32}}};
    int Value = 1;  // the multiplier
};
struct BattlePassTokensBoosterCountdown {
    static constexpr ecs::Row Row{
        .Context = In::BattlePass, .Name = "BattlePassTokensBoosterCountdown", .Events = {{On::Added, 33}}};
    double Value = 0;  // seconds
};
struct BattlePassTokensBoosterPurchaseDate {
    static constexpr ecs::Row Row{
        .Context = In::BattlePass, .Name = "BattlePassTokensBoosterPurchaseDate", .Events = {{On::Added, 34}}};
    DateTime Value;  // local time
};

// --- a reward

// The index of its level configuration. The reward unlocks when the pass reaches the level after that.
struct BattlePassRewardLevel {
    static constexpr ecs::Row Row{.Context = In::BattlePass, .Name = "BattlePassRewardLevel"};
    int Value = 0;
};
struct BattlePassType {
    static constexpr ecs::Row Row{.Context = In::BattlePass, .Name = "BattlePassType"};
    BattlePassRewardTrackType Value = {};
};
struct BattlePassRewardDataRecord {
    static constexpr ecs::Row Row{.Context = In::BattlePass, .Name = "BattlePassRewardData"};
    const IBattlePassRewardConfiguration* Value = nullptr;
};
// An empty reward has no state.
struct BattlePassRewardState {
    static constexpr ecs::Row Row{.Context = In::BattlePass,
                                  .Name = "BattlePassRewardState",
                                  .Events = {{On::Added, 22}, {On::SelfAdded, 23}, {On::SelfRemoved, 24}}};
    RewardState Value = {};
};
struct BattlePassRewardAvailable {
    static constexpr ecs::Row Row{
        .Context = In::BattlePass,
        .Name = "BattlePassRewardAvailable",
        .Events = {{On::SelfAdded, 18}, {On::SelfRemoved, 19}, {On::Added, 20}, {On::Removed, 21}}};
};
// On the pass.
struct BattlePassAllRewardsClaimed {
    static constexpr ecs::Row Row{
        .Context = In::BattlePass, .Name = "BattlePassAllRewardsClaimed", .Events = {{On::Added, 3}}};
};
struct BattlePassTutorialTarget {
    static constexpr ecs::Row Row{
        .Context = In::BattlePass,
        .Name = "BattlePassTutorialTarget",
        .Events = {{On::SelfAdded, 35}, {On::SelfRemoved, 36}, {On::Added, 37}, {On::Removed, 38}}};
};
struct BattlePassTutorialTargetDelay {
    static constexpr ecs::Row Row{.Context = In::BattlePass, .Name = "BattlePassTutorialTargetDelay"};
    float Value = 0;  // seconds
};

// --- views

struct BattlePassScreenSeen {
    static constexpr ecs::Row Row{
        .Context = In::BattlePass, .Name = "BattlePassScreenSeen", .Events = {{On::Added, 25}, {On::Removed, 26}}};
};
struct BattlePassButtonBlocker {
    static constexpr ecs::Row Row{
        .Context = In::BattlePass, .Name = "BattlePassButtonBlocker", .Events = {{On::Added, 4}, {On::Removed, 5}}};
};
// The level of the host game at which the intro popup is due.
struct BattlePassIntroPopupShowLevel {
    static constexpr ecs::Row Row{.Context = In::BattlePass, .Name = "BattlePassIntroPopupShowLevel"};
    int Value = 0;
};
struct BattlePassMainScreenForceHide {
    static constexpr ecs::Row Row{.Context = In::BattlePass,
                                  .Name = "BattlePassMainScreenForceHide",
                                  .Unique = true,
                                  .Events = {{On::Added, 16}},
                                  .Cleanup = {Ends::Entity, 3}};
};
// The pass that a view shows, or that a token on the map belongs to.
struct BattlePassBridge {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "BattlePassBridge"};
    BattlePassEntity Value;
};
// What the end of a season has given: the amount by its picture, and 0 for something that is owned once.
struct BattlePassReachedRewards {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "BattlePassReachedRewards"};
    std::map<std::string, int> Amounts;
};
struct BattlePassPremiumMapPartsReward {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "BattlePassPremiumMapPartsReward"};
    const PremiumMapPartsBattlePassRewardConfiguration* RewardConfig = nullptr;
    const ::PremiumMapData* PremiumMapData = nullptr;
};

inline constexpr auto BattlePassesMatcher = All<BattlePass, BattlePassConfig>().None<BattlePassDestroyed>();
