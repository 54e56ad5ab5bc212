// Views that display time: the level timer, and the countdowns of limited offers.
#pragma once

#include <string>

#include "base/tasks/task.h"
#include "ui/texts/durations.h"
#include "ui/views/ui_view.h"

// Counts down by itself, once a second. The view that contains it sets its Format.
class CountdownTimerView : public UiView {
public:
    void Describe(Names& names) override { names("Time", Time); }

    CountdownFormat Format;
    bool WaitExtraLastSecond = true;  // also shows 0 for a second

    void Setup(TimeSpan span) { Time = DurationText(span, Format); }
    // Restarts the countdown. It does nothing while the view is hidden, and hiding the view stops it.
    void StartCountdown(int seconds, float secondsForEach = 1);
    void StopCountdown() { counting.End(); }
    int CurrentSecondDisplayed() const { return current; }
    // Whether the displayed time is within one second of `seconds`.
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

// The timer of timed modes.
class LevelTimerView : public UiView {
public:
    void Describe(Names& names) override {
        names("Time", Time)("Left", Left)("HasEnd", HasEnd)("IsLate", IsLate)("Fill", fill);
    }

protected:
    void OnLinked() override;  // overrides must call it
    // `isInitial` is true for the value that the timer has when the view is set up for a map.
    virtual void UpdateCountdown(float timerSeconds, bool isInitial);
    virtual void SetFillImage(float timePerc);  // the remaining fraction, 0 to 1

private:
    void Update(bool isInitial);

    Value<std::string> Time;
    Value<float> Left;   // the remaining fraction, 0 to 1
    Value<bool> HasEnd;  // true for a countdown
    Value<bool> IsLate;  // true during the last seconds
    Widget fill;
};

// Shows the time remaining until `end`, such as "2d : 5h" or "9s".
class RemainingEventTimeUiView : public UiView {
public:
    void Describe(Names& names) override { names("Time", Time); }
    void Setup(DateTime end);

private:
    Task<> Count(Scope& counting, DateTime end);

    Value<std::string> Time;
    Scope counting{"remaining time"};
};
