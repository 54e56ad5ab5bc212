/*
 * Starts a season, counts it down and ends it. The start and end dates on the pass decide
 * everything else, and SecondsUntilEndDate measures the time left through the Season timer of the
 * pass. TryStart sets the dates once, and FollowDates derives the countdown, the last chance and
 * the end from them. Functions that lengthen or cut a season move the end date and leave those
 * consequences to FollowDates.
 */
#include "game/liveops/battle_pass/battle_pass_season.h"

#include <algorithm>
#include <cmath>

#include "base/core/log.h"
#include "base/text/text.h"
#include "ecs/value_of.h"
#include "game/liveops/battle_pass/battle_pass_levels.h"
#include "game/liveops/battle_pass/battle_pass_rewards.h"
#include "game/liveops/battle_pass/battle_pass_tracking.h"

namespace BattlePassService {
namespace {

const Logger logger{"BattlePass"};

double Now() { return UnixSeconds(The<Clock>().UtcNow()); }
double InSeconds(TimeSpan time) { return std::chrono::duration<double>(time).count(); }

// Reads "MM/dd/yyyy".
std::optional<DateTime> ReadDate(std::string_view text) {
    // The fixed offsets below depend on this shape. The digits themselves are checked by FromText,
    // which reads the parts again in ISO order: year, month, day.
    if (text.size() != 10 || text[2] != '/' || text[5] != '/') return {};
    DateTime date;
    const std::string iso = fmt::format("{}-{}-{}T00:00:00", text.substr(6), text.substr(0, 2), text.substr(3, 2));
    return FromText(iso, date) ? std::optional(date) : std::nullopt;
}

bool IsInDateRange(const IBattlePassConfig& config) {
    const std::optional<DateTime> first = ReadDate(config.StartDate), last = ReadDate(config.EndDate);
    if (!first) {
        logger.Warn("Unable to parse BattlePass start date{}", config.StartDate);
    } else if (!last) {
        logger.Warn("Unable to parse BattlePass End date{}", config.EndDate);
    } else if (*first > *last) {
        logger.Error("Start date '{}' cannot be after end date '{}'", config.StartDate, config.EndDate);
    } else {
        const DateTime now = The<Clock>().UtcNow();
        // Both bounds are midnight, so the range closes as the last day begins. A date that cannot
        // be read, or a reversed range, ends in false, and the season does not start.
        return *first <= now && now <= *last;
    }
    return false;
}

// In Unix seconds. With a shared cycle, a late starter gets only the rest of the current period.
double GetStartDate(BattlePassEntity pass) {
    const auto* epoch = pass.Find<BattlePassUniversalTimerEpoch>();
    if (!epoch) return Now();
    const double sinceEpoch = Now() - UnixSeconds(epoch->Value);
    if (sinceEpoch < 0) {
        logger.Error("BattlePass: UniversalTimerEpoch cannot be in the future");
        return Now();
    }
    // With a period of 1000 seconds and 2300 since the epoch, the remainder is 300: the season
    // began 300 seconds ago and 700 are left. The duration must not be zero, which TryStart checks
    // before it calls this.
    return Now() - std::fmod(sinceEpoch, ConfigOf(pass).DurationSeconds);
}

}  // namespace

// The list lies on the context and not on a pass, so a condition applies to each pass that tries
// to start.
void AddBattlePassStartCondition(BasicPredicate<BattlePassEntity> condition) {
    BattlePassContext& context = The<BattlePassContext>();
    if (!context.Has<BattlePassStartConditions>()) context.Add(BattlePassStartConditions{});
    context.Get<BattlePassStartConditions>().Value.push_back(std::move(condition));
}

bool CanStartBattlePass(BattlePassEntity pass) {
    const auto* conditions = The<BattlePassContext>().Find<BattlePassStartConditions>();
    return !conditions ||
           std::ranges::all_of(conditions->Value, [pass](const auto& each) { return each.IsSatisfied(pass); });
}

void TryStart(BattlePassEntity pass) {
    const IBattlePassConfig& config = ConfigOf(pass);
    // An end date stays after the season is over and is restored from the store, so a pass that
    // has once begun does not start again.
    if (!config.BattlePassEnabled || pass.Has<BattlePassPlayerEndDate>() || !CanStartBattlePass(pass)) return;
    if (config.DurationSeconds < 1 || (config.HasLimitedDateRange && !IsInDateRange(config))) return;

    const double start = GetStartDate(pass), end = start + config.DurationSeconds;
    pass.Get<BattlePassTimers>().Season.Begin(The<Clock>().UtcNow());
    pass.Replace(BattlePassPlayerStartDate{static_cast<std::int64_t>(start)});
    pass.Replace(BattlePassPlayerEndDate{static_cast<std::int64_t>(end)});
    pass.Set<BattlePassActive>(true);
    pass.Set<BattlePassFirstActivation>(true);
    TrackBattlePassStart(pass);
    TrackRewardStageOnNewLevelUnlock(pass, 0, false);
    // Comes last because it needs the timer and both dates. It gives the new season its countdown
    // at once.
    FollowDates(pass);
}

// With a clock that is behind, an end date before the start date would end the season at once.
static void SetSecondsLeft(BattlePassEntity pass, double seconds) {
    pass.Get<BattlePassTimers>().Season.Begin(The<Clock>().UtcNow());
    // With a start date of 1000, a clock at 400 and 50 seconds to go, the end becomes 1050 and not
    // 450.
    const double from = std::max(Now(), static_cast<double>(ValueOf<BattlePassPlayerStartDate>(pass)));
    pass.Replace(BattlePassPlayerEndDate{static_cast<std::int64_t>(from + seconds)});
}

static Period SeasonPeriod(BattlePassEntity pass) {
    const auto dateOf = [](std::int64_t seconds) { return DateTime(std::chrono::seconds(seconds)); };
    return {dateOf(ValueOf<BattlePassPlayerStartDate>(pass)), dateOf(ValueOf<BattlePassPlayerEndDate>(pass))};
}

double SecondsUntilEndDate(BattlePassEntity pass) {
    // A pass that has never begun gives 0, the same as one that ends at this moment. HasEnded
    // tells them apart.
    if (!pass.Has<BattlePassPlayerEndDate>()) return 0;
    return InSeconds(pass.Get<BattlePassTimers>().Season.TimeLeft(SeasonPeriod(pass), The<Clock>().UtcNow()));
}

// Today's duration is that of the next season and cuts no running one.
void MendEndDate(BattlePassEntity pass) {
    constexpr double LongestSeason = 366 * 86400.0;
    const double extra = IsExtraDurationPurchased(pass) ? ThemeOf(pass).ExtraDurationSeconds : 0;
    const double whole = ConfigOf(pass).DurationSeconds + extra, left = SecondsUntilEndDate(pass);
    // For a season of 30 days, 200 days left are accepted, but 400 exceed the limit of 366 and are
    // cut to 30. A season configured to last longer than 366 days is its own limit.
    if (ConfigOf(pass).DurationSeconds < 1 || left <= std::max(whole, LongestSeason)) return;
    logger.Warn("the end date of '{}' is {:.0f} seconds away; {:.0f} is used", IdOf(pass), left, whole);
    SetSecondsLeft(pass, whole);
}

bool HasEnded(BattlePassEntity pass) { return pass.Has<BattlePassPlayerEndDate>() && !pass.Has<BattlePassActive>(); }

// What is left of the time in which all rewards are on sale once more.
static double LastChanceSecondsLeft(BattlePassEntity pass) {
    const double sinceEnd = -SecondsUntilEndDate(pass);
    // Without locked rewards there is nothing left to buy, so there is no last chance.
    if (!ConfigOf(pass).LastChanceEnabled || sinceEnd < 0 || !HasLockedRewards(pass)) return 0;
    // With a last chance of 3600 seconds, 600 seconds after the end leave 3000, and 4000 seconds
    // after it leave 0.
    return std::max(ConfigOf(pass).LastChanceDurationSeconds - sinceEnd, 0.0);
}

// The end date stays in place, because HasEnded and TryStart recognise a finished pass by it.
static void End(BattlePassEntity pass) {
    pass.RemoveIfPresent<BattlePassCountdown>();
    pass.Set<BattlePassActive>(false);
    // The season has lasted its whole length before its start date, or a tester ended it. It must not go on later.
    if (Now() < static_cast<double>(pass.Get<BattlePassPlayerEndDate>().Value)) SetSecondsLeft(pass, 0);
    TrackBattlePassEnd(pass);
}

void FollowDates(BattlePassEntity pass) {
    pass.Get<BattlePassTimers>().Season.Observe(SeasonPeriod(pass), The<Clock>().UtcNow());
    const double untilEnd = SecondsUntilEndDate(pass);
    double left = untilEnd > 0 ? untilEnd : LastChanceSecondsLeft(pass);
    // An early end can shorten the time but not lengthen it: with 500 seconds left, an early end
    // in 20 gives 20, and one in 900 still gives 500. Left is not negative here, as std::clamp
    // requires.
    if (const auto* early = pass.Find<BattlePassEarlyEnd>()) left = std::clamp(early->Value - Now(), 0.0, left);

    // With no time left, the pass still stays active while a reward waits to be collected or the
    // extra duration can be offered. Its countdown then stands at 0.
    if (left <= 0 && !HasAnyAvailableRewards(pass) && !CanShowExtraDurationOfferPopup(pass)) return End(pass);
    pass.Replace(BattlePassCountdown{left});
    // The second condition covers an early end, which can use up the time before the end date has
    // passed.
    pass.Set<BattlePassLastChance>(untilEnd <= 0 || left <= 0);
}

void PauseCountdown(Scope& pause, BattlePassEntity pass) {
    pass.Set<BattlePassCountdownPaused>(true);
    // Runs when the scope ends, so it keeps its own copies of the pass and of the starting time.
    // The pass may be gone by then.
    pause.Defer([pass, since = The<Clock>().UnscaledTime()] {
        if (!pass) return;
        pass.Set<BattlePassCountdownPaused>(false);
        if (!pass.Has<BattlePassLastChance>()) return;  // more days were bought
        // Moving the end date by the pause keeps the time since the end unchanged. If the pause
        // begins 10 seconds after an end at 1000 and lasts 40, the end becomes 1040 and the clock
        // shows 1050, which is again 10 seconds.
        const auto passed = std::llround(The<Clock>().UnscaledTime() - since);
        pass.Replace(BattlePassPlayerEndDate{pass.Get<BattlePassPlayerEndDate>().Value + passed});
    });
}

void SetBattlePassCooldown(std::string_view id, double seconds) {
    if (const BattlePassEntity pass = GetBattlePassById(id)) pass.Replace(BattlePassEarlyEnd{Now() + seconds});
}

bool CanShowExtraDurationOfferPopup(BattlePassEntity pass) {
    return IsExtraDurationFeatureEnabled(pass) && !IsExtraDurationPurchased(pass) &&
           !pass.Has<BattlePassExtraDurationOfferSeen>() && !IsExtraDurationExpired(pass) &&
           !AreAllRewardsClaimed(pass) && !IsLastLevelUnlocked(pass);  // more time would bring nothing new
}

bool IsExtraDurationExpired(BattlePassEntity pass) {
    const double sinceEnd = -SecondsUntilEndDate(pass);
    // With a cutoff of 300 seconds, the offer is open from the end date until 300 seconds after
    // it. Before the end this also returns true, so no offer is made while the season still runs.
    return sinceEnd < 0 || sinceEnd > ThemeOf(pass).ExtraDurationCutoffAfterEndSeconds;
}

void ApplyExtraDuration(BattlePassEntity pass) {
    const int extra = ThemeOf(pass).ExtraDurationSeconds;
    // With 600 seconds left, an extra 86400 make 87000. If the season ended 600 seconds ago, the
    // player gets the full 86400 from now and loses nothing to the gap.
    if (SecondsUntilEndDate(pass) > 0) {
        pass.Replace(BattlePassPlayerEndDate{pass.Get<BattlePassPlayerEndDate>().Value + extra});
    } else {
        SetSecondsLeft(pass, extra);
    }
    FollowDates(pass);  // a slow payment may arrive after the last chance has begun
}

// Whether a feature is enabled comes from the theme, while a purchase is a flag on the pass that
// is saved and restored with it.
bool IsGoldenTicketFeatureEnabled(BattlePassEntity pass) { return ThemeOf(pass).GoldenTicketEnabled; }
bool IsGoldenTicketPurchased(BattlePassEntity pass) { return pass.Has<BattlePassGoldenTicketIapPurchased>(); }
bool IsExtraDurationFeatureEnabled(BattlePassEntity pass) { return ThemeOf(pass).ExtraDurationEnabled; }
bool IsExtraDurationPurchased(BattlePassEntity pass) { return pass.Has<BattlePassExtraDurationIapPurchased>(); }

}  // namespace BattlePassService
