/*
 * Checks, on a clock moved by hand, that TimeSourceTimer leaves out its pauses and that its waits
 * follow the time source it was given. The fixture holds the clock and the tasks, and Pass moves
 * the clock before it runs a turn, so a test decides exactly how much time lies between two
 * expectations.
 */
#include "base/tasks/time_source_timer.h"

#include <gtest/gtest.h>

using namespace std::chrono_literals;

namespace {

struct TimeSourceTimers : testing::Test {
    Provided<Clock> TheClock;
    Provided<Tasks> TheTasks{TheClock};
    Scope Map{"map"};

    void Pass(double seconds) {
        TheClock.Advance(seconds);
        TheTasks.RunTurn();
    }
};

TEST_F(TimeSourceTimers, MeasureWithoutPauses) {
    TimeSourceTimer timer(UnscaledTimeSource());
    EXPECT_FALSE(timer.HasReached(-1s));
    timer.Start();
    Pass(2);
    // Reached means passed: at exactly 2 s the answer is still no, and one tick less is a yes.
    EXPECT_FALSE(timer.HasReached(2s));
    EXPECT_TRUE(timer.HasReached(2s - TimeSpan(1)));
    timer.Pause();
    Pass(5);
    timer.Start();  // does not resume it
    EXPECT_EQ(timer.Time(), 2s);
    timer.Resume();
    Pass(1);
    EXPECT_EQ(timer.Time(), 3s);
    timer.Pause();
    timer.Restart();
    Pass(1);
    EXPECT_EQ(timer.Time(), 1s);
}

Task<> Wait(Scope&, const TimeSourceTimer* timer, TimeSpan span, Scope* until) {
    co_await timer->AwaitSpan(span, *until);
}

TEST_F(TimeSourceTimers, AreAwaitedOnTheirOwnClock) {
    TimeSourceTimer scaled(ScaledTimeSource()), real(UnscaledTimeSource()), none;
    for (TimeSourceTimer* timer : {&scaled, &real, &none}) timer->Start();
    Pass(10);
    TheClock.SetScale(0);
    Scope life{"life"};
    const Task<> forGame = Wait(life, &scaled, 3s, &Map), forReal = Wait(life, &real, 3s, &Map);
    EXPECT_FALSE(Wait(life, &none, 3s, &Map).IsRunning());
    // The span counts from the start of the wait, not from Start, or the 10 s above would have
    // ended it.
    Pass(3);
    EXPECT_TRUE(forReal.IsRunning());
    Pass(0.1);
    EXPECT_FALSE(forReal.IsRunning());
    EXPECT_TRUE(forGame.IsRunning());
    Map.End();
    Pass(0.1);
    EXPECT_EQ(forGame.Status(), TaskStatus::Succeeded);
}

TEST_F(TimeSourceTimers, MayFollowAClockWithAScaleOfItsOwn) {
    TimeContext fast{Time::Game, 2};
    TimeSourceTimer timer([&fast] { return fast.Now; });
    timer.Start();
    Pass(0.0164);
    fast.Tick();
    EXPECT_FLOAT_EQ(fast.DeltaTime, 0.0328f);
    // 0.0164 s at scale 2 are 32.8 ms, expected here as the rounded 33.
    EXPECT_EQ(timer.Time(), 33ms);
}

}  // namespace
