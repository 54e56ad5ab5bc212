/*
 * Checks the order in which the maps of three challenges come out, singly, joined and interleaved.
 * Maps are told apart by their addresses, so the array of maps has to outlive the lists that point
 * into it.
 */
#include "game/model/worlds/special_levels.h"

#include "base/core/the.h"
#include "game/model/config/trovara_config.h"
#include "game/model/worlds/world_data.h"

#include <gtest/gtest.h>

TEST(SpecialLevels, AreMixedByTheirPlaces) {
    const MapData maps[6];
    const auto list = [&](std::initializer_list<int> places) {
        MapListData made;
        for (const int i : places) made.Maps.push_back({"map", &maps[i]});
        return made;
    };
    const auto of = [&](std::initializer_list<int> places) {
        std::vector<const MapData*> expected;
        for (const int i : places) expected.push_back(&maps[i]);
        return expected;
    };
    // The lengths differ, so that the interleaving must skip lists that have run out.
    const MapListData balloons = list({0, 1}), thief = list({2}), cleanup = list({3, 4, 5});
    TrovaraConfig config;
    // The lists are assigned after this line and still take effect, so the provided configuration
    // is this very object and not a copy.
    const Provide<const TrovaraConfig> here{config};
    EXPECT_TRUE(AllSpecialLevelsMixed().empty());
    config.SpecialLevelsBalloons = {"balloons", &balloons};
    config.SpecialLevelsThief = {"thief", &thief};
    config.SpecialLevelsCleanup = {"cleanup", &cleanup};

    EXPECT_EQ(SpecialLevels(GameMode::SpecialThief), of({2}));
    EXPECT_TRUE(SpecialLevels(GameMode::Classic).empty());
    EXPECT_EQ(AllSpecialLevels(), of({0, 1, 2, 3, 4, 5}));
    EXPECT_EQ(AllSpecialLevelsMixed(), of({0, 2, 3, 1, 4, 5}));
}
