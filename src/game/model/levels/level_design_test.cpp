/*
 * Checks that a level design survives the way from JSON to the structs and back, and that fields
 * left out keep the defaults of the structs. The first test also runs the lookup, grouping and
 * counting on the design it has just read.
 */
#include "game/model/levels/level_design.h"

#include "base/records/json.h"

#include <gtest/gtest.h>

// What editors write comes back letter for letter: saves depend on it.
TEST(LevelDesign, IsReadAndWrittenExactly) {
    // The order of the keys is that of the calls in Fields, and enums appear as numbers. Picture
    // is missing because it is empty and marked SkipEmpty; written out, it would break the
    // comparison.
    constexpr std::string_view Written =
        R"({"Areas":[{"Id":"Area_01","Batches":[{"Collectables":[)"
        R"({"Id":"Ball","Position":{"x":-4.5,"y":2.25,"z":0},"Parent":"","SortingLayer":3,"SortingOrder":412,)"
        R"("SkipShuffle":true,"Flipped":false,"Angle":0,"Scale":1,"Alpha":1,"Mask":0},)"
        R"({"Id":"Key","Position":{"x":3,"y":-1.5,"z":0},"Parent":"Props/Boat","SortingLayer":3,"SortingOrder":412,)"
        R"("SkipShuffle":false,"Flipped":true,"Angle":35,"Scale":0.8,"Alpha":1,"Mask":1},)"
        R"({"Id":"Ball","Position":{"x":1,"y":1,"z":0},"Parent":"","SortingLayer":3,"SortingOrder":3148001,)"
        R"("SkipShuffle":true,"Flipped":false,"Angle":0,"Scale":1,"Alpha":1,"Mask":0}],)"
        R"("GenericCollectables":[],"Masks":[{"Id":"Mask_Round","Position":{"x":6,"y":-3},"Angle":0,)"
        R"("Scale":{"x":1,"y":1},"Parent":""}]}]}]})";
    LevelContentData content;
    Problems problems;
    EXPECT_TRUE(ReadJson(Written, content, problems)) << problems.Text();
    // Compares text, not values, so a reordered field or another way to print 0.8 fails here too.
    EXPECT_EQ(WriteJson(content), Written);

    // Ball, Key, Ball makes two groups but three items; Ball leads because it appears first.
    const std::vector<CollectableGroupInfo> groups = GroupsOf(content.Find("Area_01")->Batches[0]);
    ASSERT_EQ(groups.size(), 2u);
    EXPECT_EQ(groups[0].CollectableId, "Ball");
    EXPECT_EQ(groups[0].CollectableCount, 2);
    EXPECT_EQ(ItemsCount(content), 3);
}

TEST(LevelDesign, WhatIsNotWrittenHasItsDefault) {
    LevelContentData content;
    Problems problems;
    ReadJson(R"({"Areas": [{"Id": "empty"}, {"Id": "one", "Batches": [{"Collectables": [{"Id": "Ball"}]}]}]})", content,
             problems);
    // The area has no Batches in the text, so it keeps the single empty batch it was constructed
    // with. Code that takes the first batch relies on that.
    EXPECT_EQ(content.Find("empty")->Batches.size(), 1u);
    const CollectableItemInfo& ball = content.Find("one")->Batches[0].Collectables[0];
    EXPECT_TRUE(ball.SkipShuffle);
    EXPECT_EQ(ball.Scale, 1);
    EXPECT_EQ(ball.SortingOrder, 1);
    // An unknown id gives null, which callers have to check before they use the result.
    EXPECT_EQ(content.Find("none"), nullptr);
}
