/*
 * Checks the blending of the timer's colours by itself, and the level and event clocks on a test
 * screen. The clock tests put records into the game context or call Setup, let time pass, and read
 * the text off the widgets.
 */
#include "game/level/hud/timers.h"

#include "app/config/test_config.h"
#include "app/startup/registry.h"
#include "game/level/hud/register.h"
#include "game/level/hud/timer_style.h"
#include "game/map/device_time/device_time.h"
#include "game/map/level_timer_records.h"
#include "game/map/map_records.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/modes/mode_timers_config.h"
#include "game/model/worlds/world_data.h"
#include "ui/test_screen.h"
#include "ui/texts/localization.h"

namespace {

constexpr Color Green{0, 1, 0, 1}, Yellow{1, 1, 0, 1}, Red{1, 0, 0, 1};

// The order of the views in the screen text gives the numbers for Text: 0 is the level timer, 1
// the event clock. RegisterHud makes both names known to the interface.
struct TimersTest : TestScreen {
    TimersTest()
        : TestScreen("screen Clocks\n  LevelTimerView\n  RemainingEventTimeUiView\n", [](Interface& interface) {
              Registry registry({.Views = &interface});
              RegisterHud(registry);
          }) {}

    // Walks down from the clock's root to the first widget with text, taking the second child
    // where there are several.
    static std::string Text(int clock) {
        Widget at = The<Interface>().OpenViews().front()->Parts().at(static_cast<std::size_t>(clock))->Root();
        while (at && at.Text().empty()) at = at.Child(at.ChildCount() > 1 ? 1 : 0);
        return at.Text();
    }

    // Two minutes make a total of 120 seconds, so a timer at 120 has a share of 1.
    TestConfig<ModeTimersConfig> modeTimersConfig{{.TimeModeMinutes = 2}};
    // The red step at 0.3 lies above 35.5 / 120, about 0.296, so both later cases show plain red.
    TimerStyleData style{{{0.3f, Red}, {1, Green}}};
    Provide<const TimerStyleData> styleHere{style};
};

}  // namespace

TEST(TimerStyle, ColoursTurnIntoEachOther) {
    const TimerStyleData style{{{1, Green}, {0.5f, Yellow}, {0.25f, Red}}};
    struct Case {
        float Share;
        Color Shows;
    };
    // 0.75 and 0.375 lie halfway between two steps. 0.1 is below the lowest step and takes its
    // colour, while 1.2 is above the highest and gets the fallback red.
    const Case cases[] = {
        {1, Green}, {0.75f, {0.5f, 1, 0, 1}}, {0.5f, Yellow}, {0.375f, {1, 0.5f, 0, 1}}, {0.1f, Red}, {1.2f, Red},
    };
    for (const Case& c : cases) EXPECT_EQ(ProgressColor(style, c.Share), c.Shows) << c.Share;
}

TEST_F(TimersTest, TheClockShowsWhatIsLeftUntilTheMapIsComplete) {
    const GameModeData mode{.Id = "Time", .Type = GameMode::Time, .HasTimer = true};
    const MapData map{.Id = "park", .GameMode = {"Time", &mode}};
    contexts.Game.Replace(MapDataRecord{&map});
    CreateGameScreen("Clocks");
    Wait(1);
    struct Case {
        float Seconds;
        const char* Shows;
        Color Fill;
    };
    // The two halves show the rounding to even: 35.5 reads 36 and 34.5 reads 34.
    for (const Case& c : {Case{120, "02:00", Green}, {35.5f, "00:36", Red}, {34.5f, "00:34", Red}}) {
        contexts.Game.Replace(LevelTimer{c.Seconds});
        Frame();
        EXPECT_EQ(Text(0), c.Shows);
        EXPECT_EQ(The<Interface>().OpenViews().front()->Part<LevelTimerView>()->Find("Fill").Tint(), c.Fill);
    }
    // Set before the timer changes, so the view ignores the 0 and keeps its last text.
    contexts.Game.Set<MapComplete>(true);
    contexts.Game.Replace(LevelTimer{0});
    Frame();
    EXPECT_EQ(Text(0), "00:34");
}

TEST_F(TimersTest, WhatIsOfferedForAWhileCountsToItsEnd) {
    const Provided<LocalizationService> texts;
    CreateGameScreen("Clocks");
    Wait(1);
    The<Interface>().OpenViews().front()->Part<RemainingEventTimeUiView>()->Setup(DeviceTimeUtc() +
                                                                                  std::chrono::milliseconds(61500));
    EXPECT_EQ(Text(1), "1m : 1s");
    // The text changes once a second. The last change was at 10 seconds, with 51.5 left, which
    // reads "51s".
    Wait(10.5);
    EXPECT_EQ(Text(1), "51s");
    // Well past the end: a negative remainder still reads "0s".
    Wait(60);
    EXPECT_EQ(Text(1), "0s");
}
