// Texts that show time: the clock of a map, and countdowns for all that is offered for a while.
#pragma once

#include <string>

#include "base/tasks/task.h"
#include "base/text/countdown.h"
#include "ui/views/ui_view.h"

// Counts down by itself, a step each second. Who has one in a template sets its format.
class CountdownTimerView : public UiView {
public:
    void Describe(Names& names) override { names("Time", Time); }

    CountdownFormat Format;
    bool WaitExtraLastSecond = true;  // the 0 stays for a second, too

    void Setup(TimeSpan span) { Time = Written(span, Format); }
    // From the beginning; nothing while it is not seen, and it ends when it is hidden.
    void StartCountdown(int seconds, float secondsForEach = 1);
    void StopCountdown() { counting.End(); }
    int CurrentSecondDisplayed() const { return current; }
    // Whether it agrees with a newly computed time: one second more or less does.
    bool IsDisplayedSecondsEqualTo(int seconds) const { return std::abs(current - seconds) < 2; }

    Signal<> CountdownStarted, CountdownComplete;
    Signal<int> CountdownSecondsChanged;

private:
    void OnDisabled() override { StopCountdown(); }
    Task<> Count(Scope& counting, int seconds, float secondsForEach);

    Value<std::string> Time;
    Scope counting{"countdown"};
    int current = 0;
};

// The clock of modes that have one.
class LevelTimerView : public UiView {
public:
    void Describe(Names& names) override {
        names("Time", Time)("Left", Left)("HasEnd", HasEnd)("IsLate", IsLate)("Fill", fill);
    }

private:
    void OnLinked() override;
    void Update();

    Value<std::string> Time;
    Value<float> Left;   // of all the time, 0 to 1
    Value<bool> HasEnd;  // it does not only count up
    Value<bool> IsLate;  // the last seconds
    Widget fill;
};

// Until then: 2d : 5h, at last 9s.
class RemainingTimeView : public UiView {
public:
    void Describe(Names& names) override { names("Time", Time); }
    void Setup(DateTime end);

private:
    Task<> Count(Scope& counting, DateTime end);

    Value<std::string> Time;
    Scope counting{"remaining time"};
};
