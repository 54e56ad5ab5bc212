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
    pages.GiveBack(3);

    pages.GiveBack(further);
    for (int i = 0; i < 8; ++i) pages.GiveBack(grounds + i);
    EXPECT_EQ(pages.BytesAllocated(), First);
    EXPECT_EQ(pages.Take(), 3);
}
