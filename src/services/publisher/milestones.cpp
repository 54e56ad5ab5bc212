/*
 * Turns the player's progress into attribution tokens, raised through TokenReached. Fixed
 * milestones come from the tables below; the server's rules are fetched once asked for and
 * evaluated by CheckDynamicEvents, which each of the public Send methods runs after its own
 * milestone. Two things are saved between runs: the tokens of unique rules already sent, and how
 * many of the minute milestones are done. Counters must be updated before a check, since the rules
 * read them at that moment.
 */
#include "services/publisher/milestones.h"

#include <fmt/ranges.h>

#include <algorithm>
#include <span>

#include "services/publisher/counters.h"
#include "services/publisher/expression_parser.h"
#include "services/publisher/orrivant_core.h"
#include "services/publisher/orrivant_log.h"

namespace {

constexpr std::string_view Filter = "[TemblaEventUtils]";

struct Milestone {
    int Threshold;
    std::string_view Token;
};
constexpr Milestone LevelMilestones[] = {{20, "Level_20"},    {50, "Level_50"},   {100, "Level_100"},
                                         {200, "Level_200"},  {300, "Level_300"}, {500, "Level_500"},
                                         {1000, "Level_1000"}};
constexpr Milestone InterstitialMilestones[] = {
    {10, "FullScreenWatched_10"}, {25, "FullScreenWatched_25"}, {50, "FullScreenWatched_50"}};
constexpr Milestone RewardedMilestones[] = {
    {10, "RewardedWatched_10"}, {25, "RewardedWatched_25"}, {50, "RewardedWatched_50"}};
constexpr Milestone MinuteMilestones[] = {
    {30, "Timespend_30"}, {60, "Timespend_60"}, {120, "Timespend_120"}, {210, "Timespend_210"}};
// Highest first, because SendRevenueEvents takes the first row that fits. In ascending order every
// match would give Revenue_1.
constexpr Milestone RevenueMilestones[] = {{10, "Revenue_10"}, {5, "Revenue_5"}, {2, "Revenue_2"}, {1, "Revenue_1"}};

constexpr Counter<std::string> SentTokens{"TB_Sent_Tokens"};
constexpr Counter<int> SentMinuteMilestones{"TB_PlayTime_Counter_v2"};

struct EventLogicResponse {
    std::vector<EventRule> Events;
};
template <class F>
void Fields(F& f, EventLogicResponse& r) {
    f("events", r.Events);
}

// Needs an exact match: level 50 gives Level_50, while 51 gives an empty token, which Send logs
// instead of raising. A value that jumps over a threshold therefore gets no token for it.
std::string_view TokenAt(std::span<const Milestone> milestones, int value) {
    const auto found = std::ranges::find(milestones, value, &Milestone::Threshold);
    return found == milestones.end() ? std::string_view() : found->Token;
}

// Goes by the count before this watch, so the token for 10 is sent with the 11th. The campaigns are tuned to that.
std::string_view CountWatch(std::span<const Milestone> milestones, Counter<int> total, Counter<int> session) {
    const std::string_view token = TokenAt(milestones, total.Get());
    total.IncrementByOne();
    session.IncrementByOne();
    return token;
}

}  // namespace

TemblaEventUtils::TemblaEventUtils(OrrivantCore& core) : core(core) {
    // The loop's tokens are views, so the text is kept in a variable that outlives the loop.
    const std::string saved = SentTokens.Get();
    for (const std::string_view token : Split(saved)) {
        if (!token.empty()) sentTokens.emplace_back(token);
    }
}

void TemblaEventUtils::SendLevelEvents(int level) { SendAndCheck(TokenAt(LevelMilestones, level)); }

void TemblaEventUtils::SendInterstitialEvents() {
    // CountWatch runs first, as the argument, so the event rules already see the total with this
    // watch included.
    SendAndCheck(CountWatch(InterstitialMilestones, MetaDataUtils::TotalInterstitialCount,
                            MetaDataUtils::SessionInterstitialCount));
}

void TemblaEventUtils::SendRewardedEvents() {
    SendAndCheck(
        CountWatch(RewardedMilestones, MetaDataUtils::TotalRewardedCount, MetaDataUtils::SessionRewardedCount));
}

void TemblaEventUtils::SendRevenueEvents(float revenueOfImpression) {
    // Compares the revenue of this single impression, not the lifetime total: 7 gives Revenue_5
    // alone, and 0.5 gives no token.
    const auto highest = std::ranges::find_if(
        RevenueMilestones, [&](const Milestone& milestone) { return revenueOfImpression >= milestone.Threshold; });
    if (highest != std::end(RevenueMilestones)) Send(highest->Token);
    CheckDynamicEvents();
}

void TemblaEventUtils::SendTimeSpendEvents(std::int64_t totalMinutes) {
    const int sent = SentMinuteMilestones.Get();
    // The saved count is also the index of the next row, so the rows must stay in ascending order.
    // One row is sent per call: at 70 minutes with none sent, this call sends Timespend_30 and the
    // next Timespend_60. The range test ends this after the last row and keeps a bad saved count
    // from indexing outside the table.
    if (sent >= 0 && sent < std::ssize(MinuteMilestones) && totalMinutes >= MinuteMilestones[sent].Threshold) {
        Send(MinuteMilestones[sent].Token);
        SentMinuteMilestones.Set(sent + 1);
    }
    CheckDynamicEvents();
}

void TemblaEventUtils::Send(std::string_view token) {
    if (token.empty()) {
        OrrivantLog::Log(Filter, "Token is not filled, no condition is matched");
    } else if (token.find("TEMP_FENDRAL") != token.npos) {
        OrrivantLog::Log(Filter, "Token is not injected. Make sure you imported the fendral correctly.");
    } else {
        TokenReached.Raise(std::string(token));
    }
}

void TemblaEventUtils::SendAndCheck(std::string_view token) {
    Send(token);
    CheckDynamicEvents();
}

Task<> TemblaEventUtils::FetchTokenLogicsFromEndpoint(Scope& scope) {
    auto response = co_await core.Post<EventLogicResponse>(scope, Endpoint::EventRules, BaseData{});
    // Replaces the rules even after an error or an empty answer, so those of an earlier fetch do
    // not stay in force.
    rules = response.Data ? std::move(response.Data->Events) : std::vector<EventRule>();
    if (response.IsError()) {
        OrrivantLog::LogError(Filter, "Error parsing JSON: " + response.ErrorMessage);
    } else if (!response.Data) {
        OrrivantLog::Log(Filter, "No logic received from the server");
    }
}

void TemblaEventUtils::CheckDynamicEvents() {
    if (!core.GetOpenResponse().InternalConfig.DynamicEventsEnabled) {
        // The exchange sets the flag while reading its old value, so this is logged once per
        // object and not at each check.
        if (!std::exchange(hasLoggedDisabled, true)) OrrivantLog::Log(Filter, "Dynamic events are disabled");
        return;
    }
    // Returning here leaves isNewSession set, so checks made before the rules arrive do not use up
    // the "newSession" condition.
    if (rules.empty()) return OrrivantLog::Log(Filter, "No dynamic events to check");

    const auto number = [](auto value) { return static_cast<double>(value); };
    // Taken once before the loop, so all rules of one check see the same values. The names are
    // those the server's conditions refer to.
    const ConditionContext context = {
        {"level", number(MetaDataUtils::CurrentLevel.Get())},
        {"levelCompleteCount", number(MetaDataUtils::LevelCompleteCount.Get())},
        {"totalInterstitialCount", number(MetaDataUtils::TotalInterstitialCount.Get())},
        {"totalRewardedCount", number(MetaDataUtils::TotalRewardedCount.Get())},
        {"timespend", number(core.GetTimeSpentInMinutes())},
        {"ltv", number(MetaDataUtils::AdLifetimeRevenue.Get())},
        {"newSession", isNewSession},
    };
    for (const EventRule& rule : rules) {
        // Tested before the condition, so a unique rule that was sent in an earlier run is skipped
        // as well. Rules that are not unique are sent again at each check in which their condition
        // holds.
        if (rule.Unique && std::ranges::find(sentTokens, rule.Token) != sentTokens.end()) continue;
        if (!EvaluateExpression(context, rule.Condition)) continue;
        Send(rule.Token);
        if (!rule.Unique) continue;
        sentTokens.push_back(rule.Token);
        // Saved at once in the comma-separated form that the constructor splits, so a token
        // survives if the app ends during the loop.
        SentTokens.Set(fmt::format("{}", fmt::join(sentTokens, ",")));
    }
    // Cleared after the whole loop, so each rule of the first full check sees the new session.
    isNewSession = false;
}
