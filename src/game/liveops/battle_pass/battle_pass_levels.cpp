/*
 * Answers questions about the tokens, levels and booster of a pass, and holds the few operations
 * that change them. Added tokens become request entities that the systems work off later, while
 * the setters write to the pass at once. The cost sums build on one another: totals, remaining
 * tokens and progress all come from GetAccumulatedTokensCostToLevel. The booster is derived from
 * its purchase date and followed by a timer kept on the pass.
 */
#include "game/liveops/battle_pass/battle_pass_levels.h"

#include <algorithm>
#include <cmath>

#include "ecs/value_of.h"

namespace BattlePassService {
namespace {

double InSeconds(TimeSpan time) { return std::chrono::duration<double>(time).count(); }

// Of the latest purchase.
Period BoosterPeriod(BattlePassEntity pass) {
    const auto* bought = pass.Find<BattlePassTokensBoosterPurchaseDate>();
    // Without a purchase the period is empty.
    if (!bought) return {};
    return {bought->Value, bought->Value + std::chrono::seconds(ConfigOf(pass).TokensBoosterDurationSeconds)};
}

}  // namespace

// Changes nothing on the pass yet; BattlePassLevelUpSystem sums these requests and awards them.
void AddBattlePassTokens(std::string_view id, int value) {
    The<BattlePassContext>().Create(BattlePassId{std::string(id)}, BattlePassGrantTokens{value});
}

BattlePassEntity CreateTokensReceivedEntity(const IBattlePassConfig& config, int nbTokens, std::string source,
                                            int multiplier) {
    const std::string& eventId = config.BattlePassSettingsConfiguration.EventId;
    const BattlePassEntity pass = GetBattlePassByEventId(eventId);
    // If no pass has this event, the event id itself serves as the id.
    return The<BattlePassContext>().Create(TokensReceived{nbTokens, std::move(source), multiplier},
                                           BattlePassConfig{&config}, BattlePassId{pass ? IdOf(pass) : eventId});
}

int GetBattlePassTokenAmount(std::string_view id) { return ValueOf<BattlePassTokenAmount>(GetBattlePassById(id)); }

void SetBattlePassTokenAmount(std::string_view id, int value) {
    if (const BattlePassEntity pass = GetBattlePassById(id)) pass.Replace(BattlePassTokenAmount{std::max(value, 0)});
}

void ResetBattlePassTokens(std::string_view id) { SetBattlePassTokenAmount(id, 0); }

int GetBattlePassLevel(std::string_view id) { return LevelOf(GetBattlePassById(id)); }

void SetBattlePassLevel(std::string_view id, int value) {
    if (const BattlePassEntity pass = GetBattlePassById(id))
        pass.Replace(BattlePassLevel{std::clamp(value, 0, LevelCountOf(pass))});
}

int LevelOf(BattlePassEntity pass) { return ValueOf<BattlePassLevel>(pass); }

int LevelCountOf(BattlePassEntity pass) { return ConfigOf(pass).BattlePassSettingsConfiguration.RewardsLevelCount(); }

int LevelUpCostOf(BattlePassEntity pass, int levelIndex) {
    // The index must be below the level count, since `at` throws otherwise; callers rule out the
    // finished pass first.
    return ConfigOf(pass).BattlePassSettingsConfiguration.GetLevelUpCost(levelIndex);
}

bool IsLastLevelUnlocked(BattlePassEntity pass) { return LevelOf(pass) >= LevelCountOf(pass); }

// Sums the costs up to and including the target; a start below 1 means the initial level. Reaching
// level L is paid by entry L - 1, and the initial level is free. With costs 10, 20, 30 and initial
// level 0, target 2 gives 30; with initial level 1, target 3 gives 50.
int GetAccumulatedTokensCostToLevel(BattlePassEntity pass, int targetLevel, int fromLevel) {
    const int initial = ConfigOf(pass).InitialBattlePassLevel;
    int cost = 0;
    for (int level = fromLevel < 1 ? initial : fromLevel; level <= targetLevel; ++level) {
        if (level != initial) cost += LevelUpCostOf(pass, level - 1);
    }
    return cost;
}

int GetTotalTokensAmount(BattlePassEntity pass) {
    return GetAccumulatedTokensCostToLevel(pass, LevelOf(pass)) + pass.Get<BattlePassTokenAmount>().Value;
}

// The target should lie above the current level. At level 1 with 5 tokens and costs 10, 20, 30,
// target 3 needs 20 + 30 - 5 = 45.
int GetRemainingTokensForLevelUp(BattlePassEntity pass, int targetLevel) {
    if (IsLastLevelUnlocked(pass)) return 0;
    return GetAccumulatedTokensCostToLevel(pass, targetLevel, LevelOf(pass) + 1) -
           pass.Get<BattlePassTokenAmount>().Value;
}

int GetRemainingTokensForLevelUp(BattlePassEntity pass) {
    return GetRemainingTokensForLevelUp(pass, LevelOf(pass) + 1);
}

float GetCurrentLevelProgressPercent(BattlePassEntity pass) {
    const int cost = IsLastLevelUnlocked(pass) ? 0 : LevelUpCostOf(pass, LevelOf(pass));
    if (cost <= 0) return 1;
    // With a cost of 20 and 5 tokens held, 15 remain and the result is 0.25. The clamp matters
    // because SetBattlePassTokenAmount may store more than the level costs.
    return std::clamp(static_cast<float>(cost - GetRemainingTokensForLevelUp(pass)) / static_cast<float>(cost), 0.0f,
                      1.0f);
}

bool IsBattlePassTokenLevelUp(std::span<const BattlePassTokenAwardLevelStep> steps) {
    return std::ranges::any_of(steps, [](const auto& step) { return step.BeforeAwardLevel < step.AfterAwardLevel; });
}

int BoosterMultiplierOf(BattlePassEntity pass) { return ValueOf<BattlePassTokensBooster>(pass, 1); }

double CalculateMultiplierBoosterRemainingTime(BattlePassEntity pass) {
    return InSeconds(pass.Get<BattlePassTimers>().Booster.TimeLeft(BoosterPeriod(pass), The<Clock>().LocalNow()));
}

static void StartMultiplying(BattlePassEntity pass) {
    // At least 1, because the configured default of 0 would wipe out the tokens received.
    pass.Replace(BattlePassTokensBooster{std::max(ConfigOf(pass).TokensBoosterMultiplier, 1)});
}

void FollowBoosterDate(BattlePassEntity pass) {
    pass.Get<BattlePassTimers>().Booster.Observe(BoosterPeriod(pass), The<Clock>().LocalNow());
    const double left = CalculateMultiplierBoosterRemainingTime(pass);
    if (left <= 0) {
        pass.RemoveIfPresent<BattlePassTokensBooster>();
        pass.RemoveIfPresent<BattlePassTokensBoosterCountdown>();
        return;
    }
    if (!pass.Has<BattlePassTokensBooster>()) {
        // Consulted only when no multiplier is present, so switching the feature off does not stop
        // one that is already running.
        if (!ConfigOf(pass).TokensBoosterEnabled) return;
        StartMultiplying(pass);
    }
    pass.Replace(BattlePassTokensBoosterCountdown{left});
}

void StartTokensBooster(BattlePassEntity pass) {
    const DateTime now = The<Clock>().LocalNow();
    // Comes before the new date is stored, because BoosterPeriod still has to describe the
    // previous purchase here.
    pass.Get<BattlePassTimers>().Booster.Begin(now, BoosterPeriod(pass));
    pass.Replace(BattlePassTokensBoosterPurchaseDate{now});
    // Called directly, so a purchase takes effect even where FollowBoosterDate would refuse to
    // start the multiplier.
    StartMultiplying(pass);
    FollowBoosterDate(pass);
}

}  // namespace BattlePassService
