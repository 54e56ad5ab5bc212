/*
 * Tests that versions outside their lists still select a record, and when the smaller rewards
 * replace the normal chest. One test changes the same three configs step by step, so each
 * expectation builds on the values set before it.
 */
#include "game/model/config/config_versions.h"

#include "app/config/test_config.h"
#include "game/model/config/ad_break_config.h"
#include "game/model/config/less_free_boosters_config.h"
#include "game/model/config/progress_chest_config.h"

#include <gtest/gtest.h>

#include <tuple>

TEST(ConfigVersions, StayWithinTheirLists) {
    TestConfig<AdBreakConfig> adBreakConfig;
    TestConfig<LessFreeBoostersConfig> lessFreeBoostersConfig;
    TestConfig<ProgressChestConfig> progressChestConfig;
    // All lists are still empty, so the reference is null.
    EXPECT_FALSE(CurrentAdBreak());
    adBreakConfig.AdBreakData = {{"few"}, {"some"}, {"many"}};
    progressChestConfig.ProgressChestData = {{"small"}, {"large"}};
    for (const auto& [version, adBreak, chest] :
         {std::tuple{-3, "few", "small"}, {1, "some", "large"}, {7, "many", "large"}}) {
        // Both versions get the same number, but the lists differ in length: 7 becomes index 2 for
        // the ad breaks and 1 for the chests.
        adBreakConfig.AdBreakConfigVersionAndroid = progressChestConfig.ProgressChestVersion = version;
        EXPECT_EQ(CurrentAdBreak().Key, adBreak);
        EXPECT_EQ(CurrentProgressChest().Key, chest);
    }

    // Some players are given less; a version that is not there changes nothing.
    lessFreeBoostersConfig.LessRewardsForProgressChestData = {{"poor"}};
    // The version is still 7 from the last pass, and the experiment is off.
    EXPECT_EQ(CurrentProgressChest().Key, "large");
    lessFreeBoostersConfig.LessFreeBoosterExperimentEnabled = true;
    EXPECT_EQ(CurrentProgressChest().Key, "poor");
    // The list has one entry, so index 1 finds nothing and the normal chest returns.
    lessFreeBoostersConfig.LessFreeBoostersOnProgressChestsVersion = 1;
    EXPECT_EQ(CurrentProgressChest().Key, "large");
}
