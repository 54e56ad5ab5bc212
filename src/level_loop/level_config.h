// Level settings that do not depend on the game, such as when to ask for a rating and how long a victory takes.
#pragma once

#include <string>

struct LevelConfig {
    // Level numbers as the player sees them.
    int RatePopupLevelStart = 0, RatePopupLevelInterval = 0;
    int MinLevelForAds = 0, MinLevelForBottomUi = 0;

    // After the last level, the levels repeat: this fraction of the first ones is dropped, and the rest is shuffled in
    // ShuffleGroups groups.
    float RemovedLowerLevels = 0;
    int ShuffleGroups = 1;

    float WinAnimationDuration = 0, FailAnimationDuration = 0, WinParticlesDelay = 0;  // seconds
    std::string LevelCompleteSfx, LevelFailedSfx, LevelCompleteConfettiSfx;
};

template <class F>
void Fields(F& f, LevelConfig& c) {
    f("RatePopupLevelStart", c.RatePopupLevelStart).Under("General").Remote();
    f("RatePopupLevelInterval", c.RatePopupLevelInterval).Remote();
    f("MinLevelForAds", c.MinLevelForAds).Remote();
    f("MinLevelForBottomUi", c.MinLevelForBottomUi);
    f("RemovedLowerLevels", c.RemovedLowerLevels).Under("Level Shuffling");
    f("ShuffleGroups", c.ShuffleGroups);
    f("WinAnimationDuration", c.WinAnimationDuration).Under("Level Animations");
    f("FailAnimationDuration", c.FailAnimationDuration);
    f("WinParticlesDelay", c.WinParticlesDelay);
    f("LevelCompleteSfx", c.LevelCompleteSfx).Under("Level Sounds");
    f("LevelFailedSfx", c.LevelFailedSfx);
    f("LevelCompleteConfettiSfx", c.LevelCompleteConfettiSfx);
}

struct LevelKeyedAssetsCatalog {
    std::string LevelCompleteParticlesRef;  // a template in content/effects
};

template <class F>
void Fields(F& f, LevelKeyedAssetsCatalog& c) {
    f("LevelCompleteParticlesRef", c.LevelCompleteParticlesRef).Under("Level Effects");
}
