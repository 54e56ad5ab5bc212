#include "game/level/performance/performance_monitoring.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include "app/tracking/tracking.h"
#include "base/core/clock.h"
#include "base/core/log.h"
#include "ecs/contexts.h"
#include "game/level/performance/frame_log.h"
#include "ui/views/modal_records.h"
#include "ui/views/view_records.h"

TEST(PerformanceMonitoring, TellsAveragesOfPlacesAndLongFrames) {
    struct Told : Analytics {
        void LogEvent(std::string_view name, const FendralParameters& parameters) override {
            // The first parameter must hold a double, or std::get throws, so both events have to
            // put their number first.
            Line = fmt::format("{} {:.0f}", name, std::get<double>(parameters[0].Value));
            for (const FendralParameter& each : parameters) {
                if (each.Name == "screen_name") Line += " [" + each.ValueText() + "]";
                if (each.Name == "location") Line += " " + std::get<std::string>(each.Value);
            }
        }
        void SetUserProperty(std::string_view, std::string_view) override {}
        std::string Line;
    } told;
    Provided<Clock> clock;
    Provided<Tracking> tracking;
    tracking.Open(told);
    Contexts contexts;
    contexts.Game.Replace(ModalHistory{});
    const PerformanceMonitoringConfig config{30, 5, 200};
    Provide<const PerformanceMonitoringConfig> configHere{config};

    PerformanceMonitoringService service;
    const auto play = [&](int frames, float seconds) {
        told.Line.clear();
        for (int i = 0; i < frames; ++i) service.AddFrame(seconds);
        return told.Line;
    };
    const auto goTo = [&](const char* place, bool send = true) {
        told.Line.clear();
        service.SetNewLocation(place, send);
        return told.Line;
    };
    EXPECT_EQ(play(100, 0.1f), "");
    EXPECT_EQ(goTo("main_menu"), "");  // nobody knows where that was
    service.SetLocationDetails("home");
    EXPECT_EQ(play(30, 0.125f), "");
    EXPECT_EQ(play(1, 0.25f), "frame_spike 250 [] main_menu_home");
    contexts.Game.Replace(ModalHistory{{contexts.Game.Create(Asset{"Trovara SettingsScreen"})}});
    EXPECT_EQ(play(1, 0.25f), "frame_spike 250 [trovarasettingsscreen] main_menu_home");
    // The stay lasted 30 * 0.125 + 2 * 0.25 = 4.25 seconds, below the minimum of 5, so no average
    // is sent although sending was asked for.
    EXPECT_EQ(goTo("park"), "");  // a short stay
    // 240 frames of 0.125 seconds fill the interval of 30 seconds, and 1 / 0.125 gives the 8
    // frames per second.
    EXPECT_EQ(play(241, 0.125f), "average_fps 8 park_home");
    EXPECT_EQ(play(48, 0.125f), "");
    // These 48 frames last 6 seconds, which is enough for the minimum of 5.
    EXPECT_EQ(goTo("main_menu"), "average_fps 8 park_home");
    EXPECT_EQ(play(48, 0.125f), "");
    EXPECT_EQ(goTo("park", false), "");
}

TEST(FrameLog, TellsEveryFiveSecondsHowLongFramesTook) {
    std::string told;
    const LogWatch watch([&](const LogLine& line) { told = line.Text; });
    Contexts contexts;
    Clock clock;
    PerformanceLoggerSystem system;
    const auto play = [&](int frames, double seconds) {
        told.clear();
        for (int i = 0; i < frames; ++i) {
            clock.Advance(seconds);
            system.Execute(contexts.App, clock);
        }
        return told;
    };
    EXPECT_EQ(play(100, 0.1), "");
    contexts.App.Set<LogPerformance>(true);
    EXPECT_EQ(play(2, 0.25) + play(36, 0.125), "");
    // The frame of 0.5 seconds brings out the report without being part of it: the 38 frames
    // before it took 5 seconds, so 131.6 ms on average and 250 ms at most.
    EXPECT_EQ(play(1, 0.5), "avg: 131.6ms / 8fps, min: 125.0ms / 8fps, max: 250.0ms / 4fps");
    EXPECT_EQ(play(1, 6), "");  // nothing came before it
    EXPECT_EQ(play(40, 0.125), "");
    contexts.App.Set<LogPerformance>(false);
    EXPECT_EQ(play(1, 0.5), "");
}
