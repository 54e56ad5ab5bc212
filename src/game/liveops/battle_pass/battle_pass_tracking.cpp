/*
 * Turns what happens to a pass into analytics events. Callers hand over a pass or a reward, and
 * the functions here read the remaining values from its records at that moment, so they must be
 * called while those records still hold the state to report. Most events go through Track, which
 * also writes a readable text of the parameters; the screen view and the received currency have
 * routes of their own.
 */
#include "game/liveops/battle_pass/battle_pass_tracking.h"

#include <algorithm>

#include "app/tracking/tracking.h"
#include "base/core/log.h"
#include "base/text/text.h"
#include "base/text/true_or_false.h"
#include "ecs/value_of.h"
#include "game/economy/wallet_coins/wallet_coins.h"
#include "game/liveops/battle_pass/battle_pass_levels.h"
#include "game/liveops/battle_pass/battle_pass_rewards.h"
#include "game/liveops/battle_pass/battle_pass_season.h"

using namespace BattlePassService;

namespace {

const Logger logger{"BattlePass"};

constexpr int SecondsPerHour = 3600;

// The operation text gets a line such as "amount: 5" for each parameter. It has to be built before
// the parameters are moved into the event.
void Track(std::string operation, std::string event, FendralParameters parameters) {
    for (const FendralParameter& each : parameters) operation += fmt::format("\n{}: {}", each.Name, each.ValueText());
    The<Tracking>().TrackEvent(std::move(operation), std::move(event), std::move(parameters));
}

void TrackBattlePassMain(BattlePassEntity pass, std::int64_t startTs, std::int64_t seconds, std::int64_t completeTs,
                         const char* status, bool isPremium) {
    // __func__ puts this function's name into the operation text, so the start and the end of a
    // pass share it, and renaming the function changes the text. The hours are a whole division:
    // 5400 seconds count as 1.
    Track(__func__, "battle_pass_main",
          {{"event_id", IdOf(pass)},
           {"event_start_ts", startTs},
           {"total_hours", seconds / SecondsPerHour},
           {"event_complete_ts", completeTs},
           {"total_pp_levels", LevelCountOf(pass)},
           {"event_status", status},
           {"is_premium", TrueOrFalse(isPremium)}});
}

FendralParameters ParametersOf(BattlePassEntity reward, const std::string& rewardName, bool isClaimedAll) {
    const BattlePassEntity pass = GetBattlePassFromRewardEntity(reward);
    return {{"event_name", IdOf(pass)},
            {"reward_name", rewardName},
            {"milestone_index", LevelIndexOf(reward) + 1},
            {"currency", GetBattlePassTokenID(pass)},
            {"cost", LevelUpCostOf(pass, LevelIndexOf(reward))},
            {"is_claimed_all", TrueOrFalse(isClaimedAll)},
            {"is_premium", TrueOrFalse(IsPremiumReward(reward))}};
}

void TrackRewardStage(BattlePassEntity reward, bool isClaimedAll) {
    // The name is written out because __func__ would give this helper's name instead of the public
    // function's.
    Track("TrackRewardStageOnNewLevelUnlock", "reward_stage",
          ParametersOf(reward, GiftOf(reward).RewardName(reward), isClaimedAll));
}

}  // namespace

void TrackBattlePassStart(BattlePassEntity pass) {
    const auto now = static_cast<std::int64_t>(UnixSeconds(The<Clock>().UtcNow()));
    // There is no completion time yet, so -1 is sent in its place.
    TrackBattlePassMain(pass, now, ConfigOf(pass).DurationSeconds, -1, "start",
                        pass.Has<BattlePassGetAllRewardsIapPurchased>());
}

void TrackBattlePassEnd(BattlePassEntity pass) {
    const IBattlePassConfig& config = ConfigOf(pass);
    std::int64_t end = pass.Get<BattlePassPlayerEndDate>().Value;
    // Without a recorded start it is counted back from the end. This must come before the last
    // chance is added: with an end at 1000000, a duration of 86400 and a last chance of 3600, the
    // start is 913600, the reported end 1003600 and the length 25 hours.
    const std::int64_t start = ValueOf<BattlePassPlayerStartDate>(pass, end - config.DurationSeconds);
    if (config.LastChanceEnabled && !AreAllRewardsClaimed(pass)) end += config.LastChanceDurationSeconds;

    // The reports count the level before the last as complete.
    const char* status = LevelOf(pass) + 1 < LevelCountOf(pass) ? "incomplete" : "complete";
    // With the golden ticket feature on, the ticket alone decides; otherwise the purchase of all
    // rewards does.
    const bool isPremium = IsGoldenTicketFeatureEnabled(pass) ? IsGoldenTicketPurchased(pass)
                                                              : pass.Has<BattlePassGetAllRewardsIapPurchased>();
    TrackBattlePassMain(pass, start, end - start, end, status, isPremium);
}

void TrackBattlePassRewardCollect(BattlePassEntity reward, const std::string& rewardName, bool allClaimed) {
    Track(__func__, "reward_claim", ParametersOf(reward, rewardName, allClaimed));
}

void TrackBattlePassTokensReceived(BattlePassEntity pass, const std::string& location, int quantity) {
    // A quantity below 1 is logged, but the event is still sent with it.
    if (quantity < 1)
        logger.Warn("TrackBattlePassTokensReceived received an incorrect token value of {} which is <= 0.", quantity);
    FendralParameters parameters{
        {"currency_type", "battle_pass_tokens"},
        {"level", ToText(std::min(LevelOf(pass), LevelCountOf(pass)))},
        {"level_tokens", ToText(IsLastLevelUnlocked(pass) ? -1 : LevelUpCostOf(pass, LevelOf(pass)))},
        {"currency", GetBattlePassTokenID(pass)},
        {"location", location},
        {"amount", quantity}};
    // This parameter is absent, not empty, when no booster runs, and it comes last so that the
    // order of the others stays the same.
    if (pass.Has<BattlePassTokensBooster>()) parameters.emplace_back("boosters", "token_multiplier_iap");
    Track(__func__, "currency_receive", std::move(parameters));
}

void TrackBattlePassCurrencyReceived(BattlePassEntity reward, int coins, int balance) {
    // The location joins the pass's id, the level index from 0 and the track, as in
    // "spring_3_4_free". A reward can be passed to IdOf and GetBattlePassTokenID because it
    // carries its pass's id.
    TrackCurrencyReceived({.Location = fmt::format("{}_{}_{}", IdOf(reward), LevelIndexOf(reward),
                                                   IsPremiumReward(reward) ? "premium" : "free"),
                           .SubLocation = "battlepass",
                           .Amount = coins,
                           .Balance = balance,
                           .CurrencyType = GetBattlePassTokenID(reward)});
}

void TrackRewardStageOnNewLevelUnlock(BattlePassEntity pass, int levelIndex, bool isClaimedAll) {
    for (const BattlePassEntity reward : GetAllNonEmptyRewards(IdOf(pass))) {
        // A level can have a free and a premium reward, so up to one event per track goes out;
        // empty rewards are left out by the group.
        if (LevelIndexOf(reward) == levelIndex) TrackRewardStage(reward, isClaimedAll);
    }
}

void TrackBattlePassRewardsScreenView(const std::string& location) {
    constexpr const char* Screen = "battle_pass_rewards_screen";
    The<Tracking>().TrackEvent(fmt::format("TrackScreenView(ScreenName: {}, details: {})", Screen, location),
                               "screen_view", {{"screen_name", Screen}, {"details", location}});
}
