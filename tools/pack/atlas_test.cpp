/*
 * Packs generated pictures, decodes the resulting pages with PageOf and compares them with what
 * was drawn. Drawn, Ground and MakeSet build the input from plain formulas, so a failure repeats
 * exactly and no picture files are needed. ExpectPicturesWithRoomAroundThem does the main check,
 * for ordinary and for loose packing, by walking over the pieces of a picture and the four pixels
 * round them. The other tests look at compression, mipmaps, sliced faces and repeatability.
 */
#include "atlas.h"

#include "base/records/json.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstring>

namespace {

// Every pixel differs from its neighbours and from those of other pictures. An island is surrounded by nothing.
Image Drawn(int width, int height, int seed, bool isIsland) {
    // The image starts out as zeros, so the border that an island skips stays transparent black,
    // which is what Expected returns as nothing.
    Image image(width, height);
    for (int y = 0; y < height; y++)
        for (int x = 0; x < width; x++) {
            if (isIsland && (x == 0 || y == 0 || x == width - 1 || y == height - 1)) continue;
            std::uint8_t* pixel = image.At(x, y);
            pixel[0] = x * 7 + seed;
            pixel[1] = y * 5 + seed * 31;
            pixel[2] = (x + y) / 3;
            pixel[3] = 255;
        }
    return image;
}

struct Sample {
    const char* Name;
    int Width, Height;
    bool IsIsland;
};
constexpr Sample Samples[] = {
    {"a thing", 130, 77, true},
    {"a page full", PageSize, PageSize, true},
    {"a ground that fills its frame", 300, 200, false},
    {"a ground larger than a page", 1100, 300, false},
    {"a large thing", 1500, 40, true},
    {"a dot", 1, 1, false},
    {"a flag pole", 9, 1000, true},
};

struct Set {
    std::vector<AtlasPicture> Pictures;
    std::vector<Image> Images;
};
Set MakeSet() {
    Set set;
    const auto add = [&](const std::string& name, int width, int height, bool isIsland) {
        set.Pictures.push_back({.Name = name});
        set.Images.push_back(Drawn(width, height, static_cast<int>(set.Images.size()), isIsland));
    };
    for (const auto& [name, width, height, isIsland] : Samples) add(name, width, height, isIsland);
    // 37 shares no factor with 150, nor 53 with 170, so no two fillers have the same width or
    // height. Widths run from 20 to 169 and heights from 20 to 189; every third filler reaches its
    // edge.
    for (int i = 0; i < 150; i++) add(fmt::format("filler {}", i), 20 + i * 37 % 150, 20 + i * 53 % 170, i % 3 != 0);
    return set;
}

// What a page must hold at a place round a picture: the picture itself, what goes on beyond a piece of it, or nothing.
const std::uint8_t* Expected(const Image& image, bool reachesEdge, int x, int y) {
    static constexpr std::uint8_t Nothing[4] = {};
    // Clamping finds the nearest pixel of the whole picture, not of the piece. Beyond a cut
    // between two pieces the page must therefore hold the neighbouring piece's pixels, while at x
    // = -2 a picture that reaches its edge must repeat column 0.
    const int insideX = std::clamp(x, 0, image.Width - 1), insideY = std::clamp(y, 0, image.Height - 1);
    if (!reachesEdge && (insideX != x || insideY != y)) return Nothing;
    return image.At(insideX, insideY);
}

void ExpectPicturesWithRoomAroundThem(bool isLoose) {
    const Set set = MakeSet();
    const Atlas atlas = Pack(set.Pictures, set.Images, isLoose);
    std::vector<Image> pages;
    for (std::size_t i = 0; i < atlas.Index.Pages.size(); i++) pages.push_back(PageOf(atlas, i, 0));

    for (std::size_t i = 0; i < set.Images.size(); i++) {
        const Image& image = set.Images[i];
        const AtlasPicture& picture = atlas.Index.Pictures[i];
        ASSERT_EQ(picture.Width, image.Width) << picture.Name;
        ASSERT_EQ(picture.Height, image.Height) << picture.Name;
        std::vector<AtlasPiece> pieces = picture.Pieces;
        // The two members left out here become zero, so the piece starts at the picture's top left
        // corner.
        if (pieces.empty()) pieces = {{picture.Page, picture.X, picture.Y, picture.Width, picture.Height}};

        const bool reachesEdge = ReachesEdge(image);
        std::size_t area = 0, wrong = 0;
        for (const auto& [page, left, top, width, height, fromLeft, fromTop] : pieces) {
            area += static_cast<std::size_t>(width) * height;
            EXPECT_EQ(left % 4 + top % 4, 0) << picture.Name;
            // A piece as wide or as high as a page has no space for a margin in that direction.
            // These are assertions because the loop below would read outside a smaller page.
            if (isLoose && width < PageSize) ASSERT_TRUE(left >= 4 && left + width + 4 <= pages[page].Width);
            if (isLoose && height < PageSize) ASSERT_TRUE(top >= 4 && top + height + 4 <= pages[page].Height);
            for (int y = std::max(0, top - 4); y < std::min(PageSize, top + height + 4); y++)
                for (int x = std::max(0, left - 4); x < std::min(PageSize, left + width + 4); x++)
                    wrong += std::memcmp(pages[page].At(x, y),
                                         Expected(image, reachesEdge, x - left + fromLeft, y - top + fromTop), 4) != 0;
        }
        // A missing piece would leave no wrong pixels behind, so the areas must add up as well.
        EXPECT_EQ(area, static_cast<std::size_t>(image.Width) * image.Height) << picture.Name;
        EXPECT_EQ(wrong, 0) << picture.Name;
    }
}

TEST(Atlas, PicturesComeBackWithRoomAroundThem) { ExpectPicturesWithRoomAroundThem(false); }
TEST(Atlas, LoosePicturesBringTheirOwnRoom) { ExpectPicturesWithRoomAroundThem(true); }

// Gradients and a slanted edge between two hues, as grounds have them.
Image Ground(int width, int height) {
    Image image(width, height);
    for (int y = 0; y < height; y++) {
        for (int x = 0; x < width; x++) {
            // Stripes 50 pixels wide, whose edges move left by one pixel every three rows: the
            // first edge is at x = 50 in row 0 and at x = 40 in row 30.
            const bool isWater = (x + y / 3) / 50 % 2;
            std::uint8_t* pixel = image.At(x, y);
            pixel[0] = isWater ? 60 : 230;
            pixel[1] = 120 + y / 4;
            pixel[2] = isWater ? 210 : 90 + x / 20;
            pixel[3] = 255;
        }
    }
    return image;
}

TEST(Atlas, CompressedPicturesHaveTheirOwnPagesAndStayCloseToTheOriginal) {
    Image ground = Ground(1100, 200);
    const Atlas atlas =
        Pack({{.Name = "ground", .IsCompressed = true}, {.Name = "thing"}}, {ground, Drawn(20, 20, 0, true)});
    EXPECT_FALSE(atlas.Index.Pages.at(atlas.Index.Pictures[1].Page).IsEtc2);
    ASSERT_EQ(atlas.Index.Pictures[0].Pieces.size(), 2u);

    for (int level = 0; level < PageLevels; level++) {
        for (const AtlasPiece& piece : atlas.Index.Pictures[0].Pieces) {
            ASSERT_TRUE(atlas.Index.Pages.at(piece.Page).IsEtc2);
            const Image page = PageOf(atlas, piece.Page, level);
            const int width = piece.Width >> level, height = piece.Height >> level;
            double error = 0;
            for (int y = 0; y < height; y++) {
                for (int x = 0; x < width; x++) {
                    const std::uint8_t* stored = page.At((piece.X >> level) + x, (piece.Y >> level) + y);
                    const std::uint8_t* drawn = ground.At((piece.Left >> level) + x, (piece.Top >> level) + y);
                    for (int c = 0; c < 3; c++) error += std::abs(stored[c] - drawn[c]);
                }
            }
            // The mean error per channel may double from level to level: below 2 at full size,
            // below 4 at level 1. The stripes halve each time, so a larger share of the blocks
            // holds an edge.
            EXPECT_LT(error / (width * height * 3), 2 << level) << "level " << level << ", piece at " << piece.Left;
        }
        ground = Halved(ground);
    }
}

TEST(Atlas, SmallerLevelsBlendByAlpha) {
    Image image(8, 8);
    for (int y = 2; y < 6; y++)
        for (int x = 2; x < 6; x++) std::fill_n(image.At(x, y), 4, 200);
    const Atlas atlas = Pack({{.Name = "spot"}}, {image});
    // These numbers need the picture at the page's top left corner. At level 1 the pixel covers
    // columns and rows 2 to 3, inside the spot, and stays 200. At level 2 it covers 4 to 7, where
    // 4 of 16 pixels are set: 200 / 4 = 50.
    EXPECT_EQ(PageOf(atlas, 0, 1).At(1, 1)[3], 200);
    EXPECT_EQ(PageOf(atlas, 0, 2).At(1, 1)[3], 50);
}

TEST(Atlas, FacesKeepTheirCornersAndLittleOfTheMiddle) {
    const Image face = Drawn(200, 120, 3, true);
    const auto packed = [&](std::vector<float> slice) {
        return Pack({{.Name = "face", .Slice = std::move(slice)}}, {face}).Index.Pictures[0];
    };
    const AtlasPicture panel = packed({30, 20, 40, 50}), ribbon = packed({30, 0, 40, 0});
    // The slice gives left, top, right and bottom. Between the corners, 16 pixels remain of the
    // 130 columns and of the 50 rows. The ribbon has no top or bottom and keeps its full size,
    // even across.
    EXPECT_EQ(std::pair(panel.Width, panel.Height), std::pair(30 + 16 + 40, 20 + 16 + 50));
    EXPECT_EQ(std::pair(ribbon.Width, ribbon.Height), std::pair(200, 120)) << "shown as it is, too";
}

TEST(Atlas, IsTheSameEachTime) {
    const Set set = MakeSet();
    const Atlas once = Pack(set.Pictures, set.Images), again = Pack(set.Pictures, set.Images);
    EXPECT_EQ(WriteJson(once.Index), WriteJson(again.Index));
    EXPECT_TRUE(once.Pages == again.Pages);
}

}  // namespace
