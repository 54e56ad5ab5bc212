/*
 * Checks the packer by exact positions in small bins: refusal and reuse, the choice of each
 * heuristic, and a batch with turning.
 */
#include "game/modes/jumble/sprite_packer.h"

#include <gtest/gtest.h>

using enum SpritePacker::FreeRectChoiceHeuristic;

TEST(SpritePacker, RefusesWhatDoesNotFitAndReusesWhatWasRemoved) {
    SpritePacker packer(100, 100, false);
    EXPECT_EQ(packer.Insert(nullptr, 60, 60, RectBestAreaFit).Rect, (PackedRect{0, 0, 60, 60}));
    // Only 100 x 40 above and 40 x 100 beside are free, each too narrow for 50 x 50.
    EXPECT_EQ(packer.Insert(nullptr, 50, 50, RectBestAreaFit).Rect, PackedRect{});
    EXPECT_EQ(packer.Insert(nullptr, 40, 100, RectBestAreaFit).Rect, (PackedRect{60, 0, 40, 100}));
    // 3600 and 4000 of 10000 are used.
    EXPECT_FLOAT_EQ(packer.Occupancy(), 0.76f);
    packer.Remove({0, 0, 60, 60});
    EXPECT_EQ(packer.Insert(nullptr, 50, 50, RectBestAreaFit).Rect, (PackedRect{0, 0, 50, 50}));
}

TEST(SpritePacker, EachHeuristicChoosesItsOwnPlace) {
    struct Case {
        SpritePacker::FreeRectChoiceHeuristic Method;
        PackedRect Placed;
    };
    // After the first rectangle, 100 x 30 is free above it and 40 x 70 beside it.
    const Case cases[] = {
        {RectBestShortSideFit, {0, 40, 20, 28}}, {RectBestLongSideFit, {60, 0, 20, 28}},
        {RectBestAreaFit, {60, 0, 20, 28}},      {RectBottomLeftRule, {60, 0, 20, 28}},
        {RectContactPointRule, {0, 40, 20, 30}},
    };
    // The short side rule leaves 2 above against 20 beside; the area rule leaves 2440 against
    // 2240. For contact, a height of 28 would tie at 48, while 30 also touches the top and gives
    // 70 against 50.
    for (const Case& c : cases) {
        SpritePacker packer(100, 70, false);
        packer.Insert(nullptr, 60, 40, c.Method);
        EXPECT_EQ(packer.Insert(nullptr, c.Placed.Width, c.Placed.Height, c.Method).Rect, c.Placed)
            << static_cast<int>(c.Method);
    }
}

TEST(SpritePacker, ABatchPlacesTheBestFitFirstAndMayTurnIt) {
    SpritePacker packer(100, 40, true);
    // Turned, 40 x 100 fills the bin with nothing left over, so it beats 30 x 30, which then finds
    // no room.
    packer.Insert({{nullptr, {0, 0, 30, 30}}, {nullptr, {0, 0, 40, 100}}}, RectBestAreaFit);
    ASSERT_EQ(packer.UsedRects().size(), 1u);
    EXPECT_EQ(packer.UsedRects()[0].Rect, (PackedRect{0, 0, 100, 40}));
}
