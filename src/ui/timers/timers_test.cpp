/*
 * Runs timers through simulated time and checks the order of their signals, the conditions that
 * hold them still, changes made by listeners, and their display. The fixture provides the services
 * that CanTick asks for, and Wait and Frame move the clock. The tests of signals compare a string
 * that the listeners build up.
 */
#include "ui/timers/timers.h"

#include "app/hub/app_paused_service.h"
#include "engine/device/device.h"
#include "ui/test_screen.h"
#include "ui/texts/localization.h"
#include "ui/timers/timer_view.h"

namespace {

// Offer takes its class from Clock and makes its own timer under the id "sale". Shop contains an
// Offer, which must find that same timer.
constexpr const char* Templates = R"(
popup Question "Sure?"
  button "Yes" -> Close
chip Clock {Time}
label Offer {Time} Class="Clock" SelfSetupOnEnable=yes TimerId=sale DurationInSeconds=70
column Shop
  Offer
)";

struct Timers : TestScreen {
    Timers() : TestScreen(Templates, [](Interface& interface) { interface.AddClass<TimerView>("Clock"); }) {}

    // Writes down each signal by name in the order it is raised. Ticked is left out, as it would
    // come with every counted frame.
    void Hear(Timer& timer) {
        const auto add = [this](const char* what) { return [this, what] { heard += what; }; };
        timer.Started.Connect(timer.Life, add("started "));
        timer.Paused.Connect(timer.Life, add("paused "));
        timer.Resumed.Connect(timer.Life, add("resumed "));
        timer.Stopped.Connect(timer.Life, add("stopped "));
        if (auto* const countdown = dynamic_cast<CountdownTimer*>(&timer)) {
            countdown->LoopCompleted.Connect(timer.Life, add("loop "));
            countdown->Completed.Connect(timer.Life, add("completed "));
        }
    }
    // Empties the record, so each check sees only what was raised since the last one.
    std::string Heard() { return std::exchange(heard, {}); }

    AppPausedService paused;
    Provide<AppPausedService> pausedHere{paused};
    Provided<TimerService> timers;
    const Provided<LocalizationService> texts;
    Scope map{"map"};
    std::string heard;
};

TEST_F(Timers, CountLoopsAfterADelay) {
    const auto timer = timers.Make<CountdownTimer>(map, "", 1.0f, 3);
    Hear(*timer);
    timer->Start(0.5f);
    Wait(0.4);
    EXPECT_EQ(Heard(), "");
    Wait(0.2);
    EXPECT_EQ(Heard(), "started ");
    Wait(0.5);
    timer->Pause();
    Wait(5);
    timer->Start(7);  // resumes at once, without the delay
    EXPECT_EQ(Heard(), "paused started resumed ");
    // About 0.6 s were counted before the pause. Another 1.7 s make 2.3 s, so two loops of 1 s are
    // over and about 0.7 of the third remains.
    Wait(1.7);
    EXPECT_EQ(Heard(), "loop loop ");
    EXPECT_NEAR(timer->CountdownPercent(), 0.7, 0.1);
    // The last loop raises Completed in place of LoopCompleted, and the timer then stops itself.
    Wait(1);
    EXPECT_EQ(Heard(), "completed stopped ");
}

TEST_F(Timers, StandStillWhileSomethingLiesOverTheGame) {
    const auto timer = timers.Make<StopwatchTimer>(map, "");
    timer->Start();
    // True if the timer gained time within half a second. Each condition below is undone before
    // the next is set, so only one at a time can hold the timer.
    const auto counts = [&] {
        const float before = timer->Seconds();
        Wait(0.5);
        return timer->Seconds() > before;
    };
    EXPECT_TRUE(counts());
    paused.SetPaused(true);
    EXPECT_FALSE(counts());
    paused.SetPaused(false);
    The<Device>().IsInFront = false;
    EXPECT_FALSE(counts());
    The<Device>().IsInFront = true;
    paused.SetShowingAd(true);
    EXPECT_FALSE(counts());
    paused.SetShowingAd(false);
    timer->MayTick = [] { return false; };
    EXPECT_FALSE(counts());
    timer->MayTick = {};
    CreateGamePopup("Question");
    Frame();
    EXPECT_FALSE(counts());
    // The popup is still open here, so only the switched-off flag lets the timer count again.
    timer->IsPausedDuringModalUi = false;
    EXPECT_TRUE(counts());
}

// When it completes, timer 0 ends timer 1, timer 2 ends itself, and timer 3 restarts twice.
TEST_F(Timers, MayDoAnythingWhileTheyAreTold) {
    std::weak_ptr<Timer> ended;
    int told[4] = {};
    std::shared_ptr<CountdownTimer> all[4];
    for (int i = 0; i < 4; ++i) {
        all[i] = timers.Make<CountdownTimer>(map, std::to_string(i), 0.1f);
        // Connected before the listeners that act, so a completion is counted even if its timer is
        // then ended or restarted.
        all[i]->Completed.Connect(map, [&told, i] { ++told[i]; });
    }
    // Weak, so that the test can see whether the timer is really freed once its own pointer is
    // reset.
    ended = all[1];
    all[0]->Completed.Connect(map, [&] {
        all[1]->Life.End();
        all[1].reset();
    });
    all[2]->Completed.Connect(map, [&] {
        all[2]->Life.End();
        all[2].reset();
    });
    all[3]->Completed.Connect(map, [&] {
        // The count already includes this completion: at 1 and 2 the timer restarts, at 3 it does
        // not.
        if (told[3] < 3) all[3]->Restart();
    });
    for (const auto& timer : all) timer->Start();
    Wait(2);
    // Timer 1 is never told, because timer 0 ends it before its own completion.
    EXPECT_EQ(std::vector(told, told + 4), (std::vector{1, 0, 1, 3}));
    EXPECT_FALSE(ended.lock());
    EXPECT_FALSE(timers.Find("2"));
    // all[3] still holds the timer, so Find must return null because its scope has ended, not
    // because it is gone.
    map.End();
    EXPECT_FALSE(timers.Find("3"));
}

TEST_F(Timers, AreShownUnderTheirName) {
    timers.Make<CountdownTimer>(map, "offer", 10.0f)->Start();
    // Not started here; its 90 seconds are set by the constructor. The view starts it below.
    timers.Make<CountdownTimer>(map, "offer", 90.0f);  // replaces the first
    EXPECT_EQ(timers.Find("offer")->Seconds(), 90);
    const GameEntity shown = CreateView("Clock");
    Frame();
    TimerView& view = *ViewOf<TimerView>(shown);
    view.Show(timers.Make<StopwatchTimer>(map, "other"));
    // The view must let go of the stopwatch, whose ticks would otherwise overwrite the text.
    view.Show(timers.Find("offer"));
    EXPECT_EQ(view.Root().Text(), "01m 30s");
    Wait(5.5);
    EXPECT_EQ(view.Root().Text(), "01m 24s");
    shown.Set<Destroyed>(true);
    Wait(1);
    // 90 - 5.5 - 1 = 83.5: the timer goes on counting after its view is destroyed.
    EXPECT_NEAR(timers.Find("offer")->Seconds(), 83.5, 0.1);
}

TEST_F(Timers, AViewSetsItselfUpFromItsTemplate) {
    const GameEntity first = CreateView("Offer");
    Wait(5.5);
    first.Set<Destroyed>(true);
    const GameEntity second = CreateView("Offer");
    Wait(1);
    // 70 - 5.5 - 1 = 63.5 seconds remain. A timer made anew by the second view would show more
    // than a minute and 8 seconds.
    EXPECT_EQ(ViewOf<TimerView>(second)->Root().Text(), "01m 03s");
    const GameEntity shop = CreateView("Shop");
    Frame();
    EXPECT_EQ(ViewOf<UiView>(shop)->Root().Child(0).Child(0).Text(), "01m 03s");
}

}  // namespace
