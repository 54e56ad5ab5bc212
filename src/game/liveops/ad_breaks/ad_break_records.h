// An ad break is an interstitial that interrupts a map. These records count towards the next one, across maps.
#pragma once

#include <functional>
#include <string>

#include "ecs/row.h"

// One variant of the breaks. AdBreakConfig chooses among them.
struct AdBreakData {
    bool UseTimeInterval = false, UseCollectedItems = false;
    bool UseLevels = false;            // a break comes when the bar is full, and each fill is a level
    std::string InterstitialPopupRes;  // the template of the popup before the ad, or empty
    bool ShowProgress = false;
    float ProgressBarDuration = 0.2f, ProgressBarShineDuration = 1;  // seconds

    bool HasPopup() const { return !InterstitialPopupRes.empty(); }
};
template <class F>
void Fields(F& f, AdBreakData& d) {
    f("UseTimeInterval", d.UseTimeInterval);
    f("UseCollectedItems", d.UseCollectedItems);
    f("UseLevels", d.UseLevels);
    f("InterstitialPopupRes", d.InterstitialPopupRes);
    f("ShowProgress", d.ShowProgress);
    f("ProgressBarDuration", d.ProgressBarDuration);
    f("ProgressBarShineDuration", d.ProgressBarShineDuration);
}

struct AdBreakDataRecord {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "AdBreakData", .Unique = true};
    AdBreakData Value;
};
struct AdBreakLevel {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "AdBreakLevel", .Unique = true, .Events = {{On::Added, 8}}};
    int Value = 0;
};
// From 0 to 1. It is recomputed with each find, not with each second.
struct AdBreakProgress {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "AdBreakProgress", .Unique = true, .Events = {{On::Added, 9}}};
    float Value = 0;
};
// In seconds of play.
struct NextAdBreakDelay {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "NextAdBreakDelay", .Unique = true};
    float Value = 0;
};
struct NextAdBreakRemainingCollectCount {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "NextAdBreakRemainingCollectCount", .Unique = true, .Events = {{On::Added, 145}}};
    int Value = 0;
};

// The intro tutorial was completed on the map in play.
struct FirstTutorialCompletedInCurrentSession {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "FirstTutorialCompletedInCurrentSession", .Unique = true};
};

// On a break's popup: what caused the break.
struct AdBreakInterstitialTrigger {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "AdBreakInterstitialTrigger"};
    std::string Value;
};

// Breaks may overlap. The last one to end resumes the level timer, if the first one found it running.
struct RunningAdBreaks {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "RunningAdBreaks", .Unique = true};
    int Count = 0;
    bool ResumesTimer = false;
};

// Another feature may set this to open a popup of its own, such as a leaderboard, in place of a break's popup. The
// function returns whether it did; the break then ends.
struct AdBreakPopupReplacement {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "AdBreakPopupReplacement", .Unique = true};
    std::function<bool()> TryOpen;
};
