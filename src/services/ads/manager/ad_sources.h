// Where in the game an ad is asked for, as the publisher's servers know it.
#pragma once

#include <cstdint>

enum class InterstitialAdSource : std::uint8_t {
    InLevel,
    LevelComplete,
    LevelFail,
    Restart,
    InMeta,
    InSideLoop,
    Other
};
enum class RewardedAdCategory : std::uint8_t { Upgrade, Cosmetic, Booster, Income, Gatcha, Level, Other };
enum class RewardedAdSource : std::uint8_t { NormalLevel, Shop, SpecialLevel, Meta, IapStore, LiveEvent, Other };
