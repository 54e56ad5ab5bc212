// The game modes. The numeric values are saved, and the functions below classify modes by their ranges.
#pragma once

enum class GameMode {
    None = -1,
    Classic = 0,
    Pairs = 1,
    Time = 2,
    EliteHunt = 5,
    Adventure = 6,
    ClassicBlackAndWhite = 50,
    TimeBlackAndWhite = 51,
    EliteHuntBlackAndWhite = 52,
    ClassicNight = 75,
    PairsNight = 76,
    TimeNight = 77,
    EliteHuntNight = 78,
    SpecialThief = 100,
    SpecialBalloons = 101,
    SpecialCleanup = 102,
    Hard = 200,
    TimeLimitedEvent = 300,
    TimeLimitedEvent_Halloween2022 = 400,
    TimeLimitedEvent_Christmas = 401,
    TimeLimitedEvent_Valentine = 402,
    TimeLimitedEvent_St_Patrick = 403,
    TimeLimitedEvent_Easter = 404,
    TimeLimitedEvent_Spring = 405,
    TimeLimitedEvent_Summer = 406,
    Jumble = 500,
    Pvp = 600,
    Journey = 700,
    SkelvarFest = 800,
};

constexpr bool IsBetween(GameMode mode, int first, int last) {
    return static_cast<int>(mode) >= first && static_cast<int>(mode) <= last;
}
constexpr bool IsMainMode(GameMode mode) { return IsBetween(mode, 0, 99); }
constexpr bool IsSpecial(GameMode mode) { return IsBetween(mode, 100, 199); }
constexpr bool IsChallenge(GameMode mode) { return IsBetween(mode, 100, 200); }  // the special ones and Hard
constexpr bool IsTimeLimitedEvent(GameMode mode) { return IsBetween(mode, 300, 499); }
constexpr bool IsSeasonalEvent(GameMode mode) { return IsBetween(mode, 400, 499); }

// A progression is an order in which worlds unlock, such as the day or the night worlds.
enum class ProgressionType { Default = 0, Night = 1, Jumble = 2, BlackAndWhite = 3 };
