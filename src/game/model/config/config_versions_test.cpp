#include "game/model/config/config_versions.h"

#include "app/config/config.h"
#include "game/model/config/trovara_config.h"

#include <gtest/gtest.h>

#include <tuple>

TEST(ConfigVersions, StayWithinTheirLists) {
    TrovaraConfig config;
    const Provide<const TrovaraConfig> here{config};
    EXPECT_FALSE(CurrentAdBreak());
    config.AdBreakData = {{"few"}, {"some"}, {"many"}};
    config.ProgressChestData = {{"small"}, {"large"}};
    for (const auto& [version, adBreak, chest] :
         {std::tuple{-3, "few", "small"}, {1, "some", "large"}, {7, "many", "large"}}) {
        config.AdBreakConfigVersionAndroid = config.ProgressChestVersion = version;
        EXPECT_EQ(CurrentAdBreak().Key, adBreak);
        EXPECT_EQ(CurrentProgressChest().Key, chest);
    }

    // Some players are given less; a version that is not there changes nothing.
    config.LessRewardsForProgressChestData = {{"poor"}};
    EXPECT_EQ(CurrentProgressChest().Key, "large");
    config.LessFreeBoosterExperimentEnabled = true;
    EXPECT_EQ(CurrentProgressChest().Key, "poor");
    config.LessFreeBoostersOnProgressChestsVersion = 1;
    EXPECT_EQ(CurrentProgressChest().Key, "large");
}
