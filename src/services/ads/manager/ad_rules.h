// The publisher's own rules for interstitials, banners and the rating prompt. They read some of the keys of the game's
// pacing, but decide nothing in this game: only the debug page asks them. "Now" is real seconds since the start.
#pragma once

#include <cstdint>
#include <string>

#include "base/tasks/task.h"

class Params;

enum class AdShowResult : std::uint8_t {
    Allowed,
    AdFreePeriod,
    TimerCooldown,
    LevelNotReached,
    LevelFrequency,
    FirstDelayLock,
    BannerDelayLock,
    InterstitialDisabled,
    BannerDisabled,
};

// Holds something back until the player has played for so long, in all runs together. It counts in whole seconds, and
// opens one second after the count has reached 0.
class FirstDelayLock {
public:
    void Start(int delaySeconds);
    bool IsLocked() const { return seconds >= 1 && Ticks() <= seconds; }
    std::int64_t RemainingTime() const { return std::max<std::int64_t>(seconds - Ticks(), 0); }

private:
    std::int64_t Ticks() const;

    std::int64_t seconds = 0;
    double startTime = 0;
};

class InterstitialRules {
public:
    void Initialize(bool isAdFreeDay);
    AdShowResult ShouldShowInterstitial() const;  // also reports the check
    bool IsTimerReady(double now) const;

    void InterstitialDisplayed();
    void RewardedVideoClosed();

private:
    AdShowResult Check(double now, int level) const;

    int displayInterval = 0, firstLevelToDisplay = 0, levelFrequency = 0, firstDisplayAfterStart = 0;
    std::string showLogic = "unknown";
    bool isEnabled = false, isAdFreeDay = false;
    bool rewardedResetsTimer = false, rewardedResetsLevelFrequency = false;
    FirstDelayLock firstDelay;
    double lastTimeAdDisplayed = 0, lastTimeRewardedDisplayed = 0;  // 0 until one was
    int lastLevelAdDisplayed = 0;
};

class BannerRules {
public:
    void Initialize(bool isAdFreeDay);
    AdShowResult ShouldShowBanner() const;  // also reports the check

private:
    bool isEnabled = false, isAdFreeDay = false;
    FirstDelayLock firstDelay;
};

// Decides when to ask the store for its rating prompt.
class RateUsScheduler {
public:
    void InitRateUs();
    void ShowRateUs();
    void OnLevelCompleted();

    // These apply their rules whatever the switch says.
    void ShowRateUsLevelBased();
    void ShowRateUsIncremental();
    bool IsRateUsTimerReady(double now);

    bool IsRateUsEnabled = false;  // nothing in the game turns it on

private:
    Task<> RepeatIncremental(Scope& scope, int firstAfterSeconds);
    Task<> Request(Scope& scope);
    bool IsLevelReady() const;
    void ReportLocked(Params reasons) const;
    Params Times() const;

    int displayInterval = 0, firstLevelToDisplay = 0, levelFrequency = 0, lastLevelDisplayed = 0;
    std::string showLogic;
    FirstDelayLock firstDelay;
    double lastTimeDisplayed = 0, timeSinceLastDisplayed = 0;
    Scope life{"rate-us scheduler"};
};
