/*
 * Counts the bytes that Pages holds as layers are taken and given back, with no store connected,
 * so that only the bookkeeping is tested.
 */
#include "engine/draw/pages.h"

#include <gtest/gtest.h>

TEST(Pages, BanksAreAllocatedWhenNeededAndFreedWithTheirLastLayer) {
    constexpr std::size_t Page = PageBytesWithLevels, First = Pages::FirstSharedLayers * Page;
    Pages pages;
    EXPECT_EQ(pages.BytesAllocated(), 0u);
    for (int i = 0; i < Pages::FirstSharedLayers; ++i) pages.Take();
    EXPECT_EQ(pages.BytesAllocated(), First);

    const int grounds = pages.TakeBank(8, PageFormat::Etc2), further = pages.Take();
    EXPECT_EQ(pages.BytesAllocated(), First + Page + Pages::FurtherSharedLayers * Page);
    // Leaves a hole in the first bank. Its other layers are still taken, so the bank outlives
    // FreeSpareBanks, and the last Take must fill the hole.
    pages.GiveBack(3);

    pages.GiveBack(further);
    for (int i = 0; i < 8; ++i) pages.GiveBack(grounds + i);
    pages.FreeSpareBanks();
    EXPECT_EQ(pages.BytesAllocated(), First);
    EXPECT_EQ(pages.Take(), 3);
}

TEST(Pages, AWorldTakesOverTheBankOfTheWorldBefore) {
    struct Case {
        const char* Name;
        int Layers, Allocated;
    };
    for (const Case& next : {Case{"as large", 20, 20}, Case{"slightly smaller", 18, 20}, Case{"much smaller", 9, 9},
                             Case{"larger", 21, 21}}) {
        Pages pages;
        const int first = pages.TakeBank(20, PageFormat::Rgba);
        for (int i = 0; i < 20; ++i) pages.GiveBack(first + i);
        const int second = pages.TakeBank(next.Layers, PageFormat::Rgba);
        // The second request either fits into the old bank, as 18 layers do into 20, or replaces
        // it. Keeping both would give 29 layers for the third case and 41 for the last.
        EXPECT_EQ(pages.BytesAllocated(), next.Allocated * PageBytesWithLevels) << next.Name;
        EXPECT_EQ(pages.Taken(), next.Layers) << next.Name;
        for (int i = 0; i < next.Layers; ++i) pages.GiveBack(second + i);
        pages.FreeSpareBanks();
        EXPECT_EQ(pages.BytesAllocated(), 0u) << next.Name;
    }
}
