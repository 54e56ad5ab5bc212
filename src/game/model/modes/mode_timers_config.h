// The time limit of each timed mode, and the seconds that a rewarded video adds.
// A section of content/config/Trovara.json.
#pragma once

// Each pair holds a time limit and what a video adds to it. The first limit is in minutes while
// the other four are in seconds, so a caller has to convert before treating them alike.
struct ModeTimersConfig {
    int TimeModeRvAddSeconds = 0;
    int TimeModeMinutes = 0;

    int ThiefModeRvAddSeconds = 0;
    int ThiefModeTimerSeconds = 0;

    int BalloonModeRvAddSeconds = 0;
    int BalloonModeTimerSeconds = 0;

    int CleanupModeRvAddSeconds = 0;
    int CleanupModeTimerSeconds = 0;

    int HardModeRvAddSeconds = 0;
    int HardModeTimerSeconds = 0;
};

// The visitor gets each key with a reference to its field, so one list can serve whatever walks
// the record.
template <class F>
void Fields(F& f, ModeTimersConfig& c) {
    f("TimeModeRvAddSeconds", c.TimeModeRvAddSeconds).Under("Time Mode");
    f("TimeModeMinutes", c.TimeModeMinutes);
    // From here on every field is marked Remote and Positive; the Time Mode pair above carries
    // neither mark.
    f("ThiefModeRvAddSeconds", c.ThiefModeRvAddSeconds).Under("Thief Levels Mode").Remote().Positive();
    f("ThiefModeTimerSeconds", c.ThiefModeTimerSeconds).Remote().Positive();
    f("BalloonModeRvAddSeconds", c.BalloonModeRvAddSeconds).Under("Balloon Levels Mode").Remote().Positive();
    f("BalloonModeTimerSeconds", c.BalloonModeTimerSeconds).Remote().Positive();
    f("CleanupModeRvAddSeconds", c.CleanupModeRvAddSeconds).Under("Cleanup Levels Mode").Remote().Positive();
    f("CleanupModeTimerSeconds", c.CleanupModeTimerSeconds).Remote().Positive();
    f("HardModeRvAddSeconds", c.HardModeRvAddSeconds).Under("Hard Levels Mode").Remote().Positive();
    f("HardModeTimerSeconds", c.HardModeTimerSeconds).Remote().Positive();
}
