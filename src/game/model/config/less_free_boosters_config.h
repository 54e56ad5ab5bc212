// The experiment that gives fewer boosters as rewards. A section of content/config/Trovara.json.
#pragma once

#include <vector>

#include "base/records/asset_ref.h"

struct ProgressChestData;
struct TimeLimitedEventData;

struct LessFreeBoostersConfig {
    // CurrentProgressChest uses the smaller rewards only if this is on and the version below
    // points to an entry.
    bool LessFreeBoosterExperimentEnabled = false;
    // Not clamped, unlike ProgressChestVersion: with one entry, version 1 selects nothing and the
    // normal chest stays.
    int LessFreeBoostersOnProgressChestsVersion = 0;
    int LessFreeBoostersOnHuntFeverVersion = 0;
    std::vector<AssetRef<::ProgressChestData>> LessRewardsForProgressChestData;
    std::vector<AssetRef<TimeLimitedEventData>> LessRewardsForHuntFeverEventData;
};

// The switch and both versions are marked Remote, the two lists are not: a remote value can choose
// among the entries, but not add any.
template <class F>
void Fields(F& f, LessFreeBoostersConfig& c) {
    f("LessFreeBoosterExperimentEnabled", c.LessFreeBoosterExperimentEnabled)
        .Under("Less Free Boosters Experiment")
        .Remote();
    f("LessFreeBoostersOnProgressChestsVersion", c.LessFreeBoostersOnProgressChestsVersion).Remote();
    f("LessFreeBoostersOnHuntFeverVersion", c.LessFreeBoostersOnHuntFeverVersion).Remote();
    f("LessRewardsForProgressChestData", c.LessRewardsForProgressChestData);
    f("LessRewardsForHuntFeverEventData", c.LessRewardsForHuntFeverEventData);
}
