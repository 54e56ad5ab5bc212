/*
 * Answers whether an interstitial, a banner or the rating prompt may come now, from remote
 * settings, the clock, the current level and what was shown last. Initialize and InitRateUs read
 * the settings and start a FirstDelayLock, so they come before the checks. The interstitial and
 * banner checks test their conditions in a fixed order, and send the outcome as an event.
 * InterstitialDisplayed and RewardedVideoClosed move the time and level from which later checks
 * count; the rating prompt notes its own.
 */
#include "services/ads/manager/ad_rules.h"

#include "base/core/enums.h"
#include "services/ads/manager/ad_reports.h"
#include "services/publisher/orrivant.h"
#include "services/publisher/orrivant_core.h"
#include "services/publisher/popups/store_review.h"

namespace {

constexpr std::string_view ShowLogicLevelBased = "level_based", ShowLogicIncremental = "incremental",
                           ShowLogicAll = "all";
constexpr std::string_view InterstitialTag = "INTERSTITIAL-RULES", RateUsTag = "RATE-US";

double Now() { return The<Clock>().UnscaledTime(); }
int CurrentLevel() { return The<MonitoringUtils>().GetCurrentLevel().Level; }
// -1 stands for "not shown yet", since 0 would read as "just now".
int SecondsSince(double time) { return time > 0 ? static_cast<int>(Now() - time) : -1; }

void DescribeAdFreePeriod(Params& parameters) {
    parameters.Set("days_since_install", The<OrrivantCore>().DaysSinceFirstInstall())
        .Set("ad_free_days", The<RemoteValues>().Get("ad_free_days", 1));
}

}  // namespace

// Takes the time already played, divided by 1000 to get seconds, off the delay. With a delay of
// 600 and 240000 played, seconds is 360, and the lock opens when Ticks reaches 361. If more was
// played than the delay asks for, seconds is negative and IsLocked is false from the start.
void FirstDelayLock::Start(int delaySeconds) {
    seconds = delaySeconds - The<OrrivantCore>().TimeSpend() / 1000;
    startTime = Now();
}

std::int64_t FirstDelayLock::Ticks() const { return static_cast<std::int64_t>(Now() - startTime); }

// --- Interstitials

void InterstitialRules::Initialize(bool adFreeDay) {
    LogAds(InterstitialTag, "Initializing Interstitial Rules");
    const RemoteValues& remote = The<RemoteValues>();
    // The times and the level of the last ad are not reset here, so a second call keeps a running
    // cooldown.
    isAdFreeDay = adFreeDay;
    isEnabled = remote.Get("fendral_interstitial_enabled", true);
    displayInterval = remote.Get("fendral_ads_interstitial_display_interval", 60);
    firstLevelToDisplay = remote.Get("fendral_ads_interstitial_first_level_to_display", 15);
    levelFrequency = remote.Get("fendral_ads_interstitial_level_frequency", 2);
    showLogic = remote.Get("fendral_ads_display_logic", "level_based");
    firstDisplayAfterStart = remote.Get("fendral_ads_interstitial_first_int_display_after_start", 90);
    rewardedResetsTimer = remote.Get("fendral_ads_rewarded_resets_interstitial_timer", true);
    rewardedResetsLevelFrequency = remote.Get("fendral_ads_rewarded_resets_interstitial_level_frequency", true);
    firstDelay.Start(remote.Get("fendral_ads_first_interstitial_delay", 0));
}

void InterstitialRules::InterstitialDisplayed() {
    lastTimeAdDisplayed = Now();
    lastLevelAdDisplayed = CurrentLevel();
}

// The time is noted whatever the settings, and IsTimerReady decides whether it counts. The level
// switch has to be applied here, because lastLevelAdDisplayed is shared with the interstitials and
// the old value is lost once overwritten.
void InterstitialRules::RewardedVideoClosed() {
    lastTimeRewardedDisplayed = Now();
    if (rewardedResetsLevelFrequency) lastLevelAdDisplayed = CurrentLevel();
}

bool InterstitialRules::IsTimerReady(double now) const {
    if (firstDelay.IsLocked()) return false;
    if (displayInterval == 0) return true;

    const auto isOver = [&](double since, std::string_view log) {
        // Cutting to whole seconds opens the timer up to a second early: with an interval of 60,
        // 58.5 seconds leave 1 and block, 59.5 leave 0 and pass.
        const auto remaining = static_cast<std::int64_t>(displayInterval - (now - since));
        if (remaining >= 1) LogAds(InterstitialTag, "TimerLock: {}: {}", log, remaining);
        return remaining < 1;
    };
    // The cooldowns after a video and after an interstitial must both be over. The wait after the
    // start matters only until the first interstitial, and only for the "incremental" and "all"
    // logics.
    const bool countsVideo = rewardedResetsTimer && lastTimeRewardedDisplayed > 0;
    if (countsVideo && !isOver(lastTimeRewardedDisplayed, "Rewarded cooldown still in interval")) return false;
    if (lastTimeAdDisplayed > 0) return isOver(lastTimeAdDisplayed, "Still in interval");
    return (showLogic != ShowLogicIncremental && showLogic != ShowLogicAll) || now >= firstDisplayAfterStart;
}

// The order picks the reason that is reported when several rules block. The first delay is tested
// before the timer, because IsTimerReady is false for it as well and would turn it into a
// TimerCooldown.
AdShowResult InterstitialRules::Check(double now, int level) const {
    if (!isEnabled) return AdShowResult::InterstitialDisabled;
    if (isAdFreeDay) return AdShowResult::AdFreePeriod;
    if (firstDelay.IsLocked()) return AdShowResult::FirstDelayLock;
    if (!IsTimerReady(now)) return AdShowResult::TimerCooldown;
    if (showLogic != ShowLogicLevelBased && showLogic != ShowLogicAll) return AdShowResult::Allowed;
    // With a first level of 15, level 15 is still refused and 16 passes. A negative value switches
    // this rule off, and likewise the next one.
    if (firstLevelToDisplay >= 0 && level <= firstLevelToDisplay) return AdShowResult::LevelNotReached;
    // With a frequency of 2 and the last ad at level 16, level 17 is refused and 18 passes.
    if (levelFrequency >= 0 && level - lastLevelAdDisplayed < levelFrequency) return AdShowResult::LevelFrequency;
    return AdShowResult::Allowed;
}

AdShowResult InterstitialRules::ShouldShowInterstitial() const {
    const int level = CurrentLevel();
    const AdShowResult result = Check(Now(), level);
    Params parameters;
    parameters.Set("result", NameOf(result))
        .Set("display_logic", showLogic)
        .Set("level", level)
        .Set("time_since_start", static_cast<int>(Now()));
    switch (result) {
        case AdShowResult::AdFreePeriod:
            DescribeAdFreePeriod(parameters);
            break;
        case AdShowResult::TimerCooldown:
            parameters.Set("time_since_last_ad", SecondsSince(lastTimeAdDisplayed))
                .Set("time_since_last_rewarded", SecondsSince(lastTimeRewardedDisplayed))
                .Set("display_interval", displayInterval);
            break;
        case AdShowResult::LevelNotReached:
            parameters.Set("first_level_to_display", firstLevelToDisplay);
            break;
        case AdShowResult::LevelFrequency:
            parameters.Set("level_frequency", levelFrequency).Set("levels_since_last_ad", level - lastLevelAdDisplayed);
            break;
        case AdShowResult::FirstDelayLock:
            parameters.Set("first_delay_remaining", static_cast<int>(firstDelay.RemainingTime()));
            break;
        case AdShowResult::InterstitialDisabled:
            parameters.Set("fendral_interstitial_enabled", 0);
            break;
        default:
            break;
    }
    Orrivant::Event("ads_interstitial_rule_check", level, parameters);
    return result;
}

// --- Banners

void BannerRules::Initialize(bool adFreeDay) {
    LogAds("BANNER-RULES", "Initializing Banner Rules");
    isAdFreeDay = adFreeDay;
    isEnabled = The<RemoteValues>().Get("fendral_banner_enabled", false);
    firstDelay.Start(The<RemoteValues>().Get("fendral_ads_first_banner_delay", 1200));
}

AdShowResult BannerRules::ShouldShowBanner() const {
    AdShowResult result = AdShowResult::Allowed;
    Params parameters;
    // The first condition that holds wins, so a disabled banner is reported as disabled even in
    // the ad-free period.
    if (!isEnabled) {
        result = AdShowResult::BannerDisabled;
        parameters.Set("fendral_banner_enabled", 0);
    } else if (isAdFreeDay) {
        result = AdShowResult::AdFreePeriod;
        DescribeAdFreePeriod(parameters);
    } else if (firstDelay.IsLocked()) {
        result = AdShowResult::BannerDelayLock;
        parameters.Set("banner_delay_remaining", static_cast<int>(firstDelay.RemainingTime()));
    }
    Orrivant::Event("ads_banner_rule_check", -1, parameters.Set("result", NameOf(result)));
    return result;
}

// --- The rating prompt

void RateUsScheduler::InitRateUs() {
    LogAds(RateUsTag, "Initializing RateUs functionality");
    if (!IsRateUsEnabled) return LogAds(RateUsTag, "Rate Us disabled via remote config");

    const RemoteValues& remote = The<RemoteValues>();
    displayInterval = remote.Get("fendral_rate_us_display_interval", 100000);
    firstLevelToDisplay = remote.Get("fendral_rate_us_first_level_to_display", 10);
    levelFrequency = remote.Get("fendral_rate_us_level_frequency", 100000);
    showLogic = remote.Get("fendral_rate_us_display_logic", "level_based");
    firstDelay.Start(remote.Get("fendral_rate_us_first_delay", 600));
    life.Reopen();
    if (showLogic != ShowLogicIncremental) return;
    RepeatIncremental(life, remote.Get("fendral_rate_us_first_display_after_start", 600)).Forget();
}

// Asks after the first wait and then after each interval; an interval of 0 or less ends the loop
// after the first. A turn still has to pass the timer check, so it may end in a report instead of
// a prompt.
Task<> RateUsScheduler::RepeatIncremental(Scope&, int firstAfterSeconds) {
    co_await Seconds(firstAfterSeconds, Time::Real);
    ShowRateUsIncremental();
    while (displayInterval > 0) {
        co_await Seconds(displayInterval, Time::Real);
        ShowRateUsIncremental();
    }
}

void RateUsScheduler::ShowRateUs() {
    if (!IsRateUsEnabled) return LogAds(RateUsTag, "Rate Us disabled via remote config");
    showLogic == ShowLogicIncremental ? ShowRateUsIncremental() : ShowRateUsLevelBased();
}

void RateUsScheduler::OnLevelCompleted() {
    if (IsRateUsEnabled && showLogic == ShowLogicLevelBased) ShowRateUsLevelBased();
}

// Not const, because it stores the elapsed time that Times reports. The early returns leave the
// older value in place.
bool RateUsScheduler::IsRateUsTimerReady(double now) {
    if (firstDelay.IsLocked()) return false;
    // Before the first prompt the timer is ready at any time: below the interval by this line, and
    // from there on because the time since 0 is at least the interval.
    if (displayInterval == 0 || (lastTimeDisplayed == 0 && now < displayInterval)) return true;
    timeSinceLastDisplayed = now - lastTimeDisplayed;
    return displayInterval - timeSinceLastDisplayed < 1;
}

bool RateUsScheduler::IsLevelReady() const {
    if (firstDelay.IsLocked()) return false;
    const int level = CurrentLevel();
    const bool isDue = level - lastLevelDisplayed >= levelFrequency, isReached = level > firstLevelToDisplay;
    // -1 switches a rule off. With only the first level off, the frequency counts from level 0
    // until a prompt was shown, so a frequency of 5 first passes at level 5.
    if (firstLevelToDisplay == -1 && levelFrequency >= -1) return levelFrequency == -1 || isDue;
    if (levelFrequency == -1 && firstLevelToDisplay >= 0) return isReached;
    // With both rules on, the first prompt skips the frequency. For 10 and 100000 it is due from
    // level 11 on; if shown there, the next waits for level 100011.
    return (lastLevelDisplayed < 1 || isDue) && isReached;
}

void RateUsScheduler::ShowRateUsLevelBased() {
    // Both are worked out before the test, so that the report can tell which of them blocked.
    const bool isLevelReady = IsLevelReady(), isTimerReady = IsRateUsTimerReady(Now());
    if (isLevelReady && isTimerReady) return Request(life).Forget();
    ReportLocked(
        Params().Set("is_level_ready", TrueOrFalse(isLevelReady)).Set("is_timer_ready", TrueOrFalse(isTimerReady)));
}

void RateUsScheduler::ShowRateUsIncremental() {
    if (IsRateUsTimerReady(Now())) return Request(life).Forget();
    ReportLocked(Params().Set("is_timer_ready", TrueOrFalse(false)));
}

Params RateUsScheduler::Times() const {
    return Params()
        .Set("time_since_last_time_rate_us_displayed", timeSinceLastDisplayed)
        .Set("last_displayed_rate_us_time", lastTimeDisplayed);
}

void RateUsScheduler::ReportLocked(Params reasons) const {
    LogAds(RateUsTag, "LOCKED on ShowRateUs");
    Orrivant::Event("RateUsEvent_NotShowCalled", CurrentLevel(), reasons.MergeParams(Times()));
}

Task<> RateUsScheduler::Request(Scope&) {
    LogAds(RateUsTag, "ShowRateUs called");
    Orrivant::Event("RateUsEvent_ShowCalled", CurrentLevel(), Times());
    const auto answer = std::make_shared<Answer<bool>>();  // the review may outlive the scheduler
    The<OrrivantStoreReview>().RequestReview([answer](bool isShown) { answer->Give(isShown); });
    if (!co_await answer->Asked()) {
        LogAds(RateUsTag, "Rate Us popup couldn't be shown");
        co_return;
    }
    // Noted only once the store has answered that the prompt was shown. A failed request leaves
    // both values alone and so starts no new cooldown.
    lastTimeDisplayed = Now();
    lastLevelDisplayed = CurrentLevel();
    LogAds(RateUsTag, "Rate Us popup was shown successfully");
}
