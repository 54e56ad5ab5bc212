/*
 * Tests pictures from the atlas index to finished quads, on small atlases that are written to a
 * folder for each test. Some run without a store, where measures, places and versions can still be
 * checked; others connect a Shelf, which records what is uploaded. The later tests play whole
 * frames in the order BeginFrame, quads, PrepareToDraw, because a sweep is decided at the start of
 * a frame from what earlier frames used.
 */
#include "engine/draw/picture.h"

#include <gtest/gtest.h>

#include <array>
#include <map>
#include <set>

#include "base/core/log.h"
#include "engine/draw/pages.h"
#include "engine/draw/test_atlas.h"

namespace {

// All numbers are pixels, while the tests expect units: two pixels make one, except for the tree
// with its three. Sides are listed as left, top, right, bottom.
const std::vector<AtlasPicture> Faces = {
    {.Name = "panel",
     .X = 4,
     .Y = 4,
     .Width = 120,
     .Height = 100,
     .Slice = {40, 30, 40, 50},
     .Margin = {10, 6, 10, 20}},
    {.Name = "bar", .X = 132, .Y = 4, .Width = 200, .Height = 80, .Slice = {40, 0, 40, 0}},
    {.Name = "tree", .X = 340, .Y = 4, .Width = 90, .Height = 150, .PixelsPerUnit = 3, .Pivot = {45, 144}},
};

// Keeps the first pixel of every row that comes, by level.
struct Shelf : PageStore {
    void Allocate(const PageBank&) override {}
    void Free(const PageBank&) override {}
    std::map<int, std::vector<std::uint8_t>> Reds;
    // Rows are appended as they arrive, so a test sees both their content and how many came. A
    // page that is uploaded twice leaves twice as many.
    void Fill(int, int level, int, int, int width, int height, const void* pixels) override {
        if (width < PageSize >> level) return;  // the placeholder
        const auto* bytes = static_cast<const std::uint8_t*>(pixels);
        for (int y = 0; y < height; ++y) Reds[level].push_back(bytes[static_cast<std::size_t>(y * width) * 4]);
    }
};

std::vector<Rect> Boxes(const std::vector<Quad>& quads) {
    std::vector<Rect> boxes;
    // The lower left and the upper right corner.
    for (const Quad& quad : quads) boxes.push_back({quad.Corners[0].Place, quad.Corners[2].Place});
    return boxes;
}

// The set "cards" of square pictures "0", "1" and so on, without their pixels.
void WriteLoosePages(const TestAtlas& atlas, int count, int side) {
    AtlasIndex index;
    for (int i = 0; i < count; ++i) {
        index.Pages.push_back({.Width = side, .Height = side});
        index.Pictures.push_back({.Name = std::to_string(i), .Page = i, .X = 4, .Y = 4, .Width = 8, .Height = 8});
    }
    // The stream is a temporary, so the file is written and closed by the end of this statement.
    std::ofstream(atlas.Folder / "cards.json") << WriteJson(index);
}

}  // namespace

TEST(Pictures, KnowTheirMeasuresWithoutAWindow) {
    TestAtlas atlas;
    atlas.Write("ui", Faces, {{}, {}, {}});
    Pages pages;
    Pictures pictures(pages, atlas.Folder);
    ASSERT_TRUE(pictures.Load("ui"));

    const Picture& panel = *pictures.Find("panel");
    EXPECT_EQ(panel.Size, (Vec2{60, 50}));
    EXPECT_EQ(panel.Margin, (Sides{5, 3, 5, 10}));
    EXPECT_EQ(panel.Pivot, (Vec2{30, 28.5f})) << "the middle of the widget, not of its shadow";
    // 45 / 3 = 15 from the left, and (150 - 144) / 3 = 2 from the bottom, as the atlas counts from
    // the top.
    EXPECT_EQ(pictures.Find("tree")->Pivot, (Vec2{15, 2}));
}

TEST(Pictures, FacesKeepTheirCornersWhenStretched) {
    TestAtlas atlas;
    atlas.Write("ui", Faces, {{}, {}, {}});
    Pages pages;
    Pictures pictures(pages, atlas.Folder);
    pictures.Load("ui");

    std::vector<Quad> quads;
    AddPicture(quads, *pictures.Find("panel"), {{0, 0}, {200, 100}});
    std::vector<Rect> boxes = Boxes(quads);
    ASSERT_EQ(boxes.size(), 9u);
    // The margin moves the corner out to (-5, -10). The slices of 40 and 50 pixels are 20 and 25
    // units, so the part ends at (15, 15).
    EXPECT_EQ(boxes[0], (Rect{{-5, -10}, {15, 15}}));
    EXPECT_EQ(boxes[4], (Rect{{15, 15}, {185, 88}}));
    EXPECT_EQ(boxes[8], (Rect{{185, 88}, {205, 103}}));

    // One that stretches in width only is as high as asked for, and its ends grow with it.
    quads.clear();
    AddPicture(quads, *pictures.Find("bar"), {{0, 0}, {300, 80}});
    boxes = Boxes(quads);
    // There are no top and bottom rows. The bar is 40 units high and is drawn at 80, so its ends
    // grow from 20 to 40.
    ASSERT_EQ(boxes.size(), 3u);
    EXPECT_EQ(boxes[0], (Rect{{0, 0}, {40, 80}}));
    EXPECT_EQ(boxes[2], (Rect{{260, 0}, {300, 80}}));
}

TEST(Pictures, OtherSetsCoverAndUncoverTheSameNames) {
    TestAtlas atlas;
    atlas.Write("ui", Faces, {{}, {}, {}});
    atlas.Write("ui-Dark", {{.Name = "panel", .Width = 40, .Height = 40}}, {{}});
    Pages pages;
    Pictures pictures(pages, atlas.Folder);
    pictures.Load("ui");
    const Picture* panel = pictures.Find("panel");
    // Taken while only the first set is open, so the last line shows that unloading the other one
    // returns its layers.
    const int before = pictures.Version(), layers = pages.Taken();

    pictures.Load("ui-Dark");
    EXPECT_EQ(pictures.Find("panel"), panel);
    EXPECT_EQ(panel->Size, (Vec2{20, 20}));
    // The pointer is the same but its content is not, and only the version tells the owners of
    // cached quads.
    EXPECT_NE(pictures.Version(), before);
    pictures.Unload("ui-Dark");
    EXPECT_EQ(panel->Size, (Vec2{60, 50}));
    EXPECT_EQ(pages.Taken(), layers);
}

TEST(Pictures, WhatIsMissingOrBrokenIsSaidOnce) {
    TestAtlas atlas;
    std::ofstream(atlas.Folder / "broken.json") << R"({"pictures": [{"name": "a", "width": "wide"}]})";
    std::vector<std::string> heard;
    LogWatch watch([&](const LogLine& line) { heard.emplace_back(line.Text); });
    Pages pages;
    Pictures pictures(pages, atlas.Folder);
    EXPECT_FALSE(pictures.Load("nowhere"));
    EXPECT_FALSE(pictures.Load("broken"));
    const Picture* missing = pictures.Find("teddy");
    EXPECT_TRUE(missing->Missing && missing->Size.X > 0);
    EXPECT_EQ(pictures.Find("teddy"), missing);
    // One line for each failed Load and one for the first Find. The second Find is silent.
    ASSERT_EQ(heard.size(), 3u);
    EXPECT_NE(heard[0].find("nowhere.json"), std::string::npos);
    EXPECT_NE(heard[1].find("width"), std::string::npos) << heard[1];
    EXPECT_NE(heard[2].find("teddy"), std::string::npos);

    atlas.Write("toys", {{.Name = "teddy", .Width = 30, .Height = 30}}, {{}});
    pictures.Load("toys");
    EXPECT_FALSE(missing->Missing) << "the same picture shows what came later";
}

TEST(Pictures, PagesArriveWhole) {
    TestAtlas atlas;
    atlas.Write("half", {{.Name = "upper", .Width = 8, .Height = 512}}, {{}});
    Pages pages;
    Shelf shelf;
    // Comes before Pictures is made, as its constructor asks for the store.
    pages.Connect(&shelf);
    Pictures pictures(pages, atlas.Folder);
    pictures.LoadAhead("half");
    while (pictures.LoadedFraction("half") < 1) pictures.Upload(1);
    // The picture fills the upper half of the page, so the first half of the rows is 255 and the
    // rest 0. Rows that were lost, doubled or out of order while uploading in small steps would
    // show at any level.
    for (int level = 0; level < PageLevels; ++level) {
        const auto half = static_cast<std::size_t>(PageSize >> level) / 2;
        std::vector<std::uint8_t> expected(half, 255);
        expected.resize(2 * half, 0);
        EXPECT_EQ(shelf.Reds[level], expected) << level;
    }
    pictures.Unload("half");

    // A file that is cut off is reported, and its pictures stay empty.
    std::vector<std::string> heard;
    LogWatch watch([&](const LogLine& line) { heard.emplace_back(line.Text); });
    // Done after the Unload, so that the next Load has to read the file again. The index is
    // intact, which is why that Load still succeeds.
    std::filesystem::resize_file(atlas.Folder / "half.pages", 20);
    shelf.Reds.clear();
    EXPECT_TRUE(pictures.Load("half"));
    EXPECT_EQ(shelf.Reds[0], std::vector<std::uint8_t>(PageSize, 0));
    ASSERT_EQ(heard.size(), 1u);
    EXPECT_NE(heard[0].find("half.pages"), std::string::npos) << heard[0];
}

TEST(Pictures, AnOpenedSetHoldsOnlyThePagesThatQuadsNeed) {
    TestAtlas atlas;
    atlas.Write("hud", {{.Name = "bar", .Width = 8, .Height = 8}}, {{}});
    atlas.Write("shop", {{.Name = "offer", .Width = 8, .Height = 8}}, {{}});
    Pages pages;
    Shelf shelf;
    pages.Connect(&shelf);
    Pictures pictures(pages, atlas.Folder);
    // The layer of the placeholder, which is taken before any set is opened.
    const int builtIn = pages.Taken();
    ASSERT_TRUE(pictures.Open("hud") && pictures.Open("shop"));

    struct Frame {
        const char* Name;
        bool Releases;
        std::vector<const char*> Shown;
        int PagesHeld, PagesUploaded;
    };
    // The frames build on each other: each finds the pages that the one before left in memory.
    const Frame frames[] = {
        {"nothing is shown", false, {}, 0, 0},
        {"the first picture", false, {"bar"}, 1, 1},
        {"a popup opens", false, {"bar", "offer"}, 2, 1},
        {"it closes and stays cached", false, {"bar"}, 2, 0},
        {"memory is short", true, {"bar"}, 1, 0},
        {"it opens again", false, {"bar", "offer"}, 2, 1},
    };
    for (const Frame& frame : frames) {
        shelf.Reds.clear();
        const int version = pictures.Version();
        // Only a request, which BeginFrame carries out. It frees the offer's page, which the frame
        // before did not use.
        if (frame.Releases) pictures.ReleaseUnused();
        pictures.BeginFrame();
        EXPECT_EQ(pictures.Version() != version, frame.Releases) << frame.Name;
        std::vector<Quad> quads;
        for (const char* name : frame.Shown) AddPicture(quads, *pictures.Find(name), {{0, 0}, {4, 4}});
        pictures.PrepareToDraw();
        EXPECT_EQ(pages.Taken() - builtIn, frame.PagesHeld) << frame.Name;
        // The rows of level 0 tell how many pages came. A cached page adds none.
        EXPECT_EQ(std::ssize(shelf.Reds[0]), frame.PagesUploaded * PageSize) << frame.Name;
    }
}

TEST(Pictures, LoosePagesShareLayersAndAreSweptOnlyWhenThatCanHelp) {
    constexpr int Count = 40;  // ten layers, which is more than the budget
    TestAtlas atlas;
    WriteLoosePages(atlas, Count, PageSize / 2);
    Pages pages;
    Pictures pictures(pages, atlas.Folder);
    const int builtIn = pages.Taken();
    ASSERT_TRUE(pictures.Open("cards"));

    // Returns the number of sweeps in five frames that show the first pictures.
    const auto show = [&](int count) {
        const int version = pictures.Version();
        // Several frames, so that a sweep repeated in each would be counted.
        for (int frame = 0; frame < 5; ++frame) {
            pictures.BeginFrame();
            std::set<std::array<int, 3>> places;
            for (int i = 0; i < count; ++i) {
                const PageRect on = pictures.Find(std::to_string(i))->Area.Use();
                places.insert({on.Layer, on.U0, on.V0});
            }
            // No two pages may share a place on a layer.
            EXPECT_EQ(std::ssize(places), count);
            pictures.PrepareToDraw();
        }
        return pictures.Version() - version;
    };
    EXPECT_EQ(show(4), 0);
    EXPECT_EQ(pages.Taken() - builtIn, 1);
    // All pictures are shown, so a sweep can free nothing. It may be tried once but not in every
    // frame.
    EXPECT_EQ(show(Count), 1);
    EXPECT_EQ(pages.Taken() - builtIn, 10);
    pictures.ReleaseUnused();
    show(5);
    // Four pages fit on a layer, so five need two.
    EXPECT_EQ(pages.Taken() - builtIn, 2);
    pictures.ReleaseUnused();
    EXPECT_EQ(show(0), 1);
    EXPECT_EQ(pages.Taken(), builtIn);
}

TEST(Pictures, ASweepLeavesPicturesInPlaceUnlessThatWastesLayers) {
    constexpr int Count = 40, Side = PageSize / 2, PerLayer = 4;
    TestAtlas atlas;
    WriteLoosePages(atlas, Count, Side);
    Pages pages;
    Pictures pictures(pages, atlas.Folder);
    const int builtIn = pages.Taken();
    ASSERT_TRUE(pictures.Open("cards"));

    using Places = std::vector<std::array<int, 3>>;
    // Shows every picture for a step of 1 and every second one for 2, and returns where they lie.
    const auto show = [&](int step) {
        pictures.BeginFrame();
        Places places;
        for (int i = 0; i < Count; i += step) {
            const PageRect on = pictures.Find(std::to_string(i))->Area.Use();
            places.push_back({on.Layer, on.U0, on.V0});
        }
        pictures.PrepareToDraw();
        return places;
    };
    show(1);
    const Places before = show(2);
    EXPECT_EQ(pages.Taken() - builtIn, Count / PerLayer) << "each layer still holds a shown picture";
    // The 20 pictures that are left fit on five layers instead of ten, so now moving them is worth
    // it.
    EXPECT_NE(show(2), before);
    EXPECT_EQ(pages.Taken() - builtIn, Count / 2 / PerLayer);

    const Places packed = show(2);
    pictures.ReleaseUnused();
    // Even a sweep that is asked for leaves them alone, as they fill their layers already.
    EXPECT_EQ(show(2), packed);
    EXPECT_EQ(show(2), packed);
}

TEST(Pictures, APrefetchedSetIsLoadedOnceAndHidesItsNames) {
    TestAtlas atlas;
    atlas.Write("park", {{.Name = "tree", .Width = 8, .Height = 8}}, {{}});
    Pages pages;
    Shelf shelf;
    pages.Connect(&shelf);
    Pictures pictures(pages, atlas.Folder);
    pictures.Prefetch("park");
    pictures.EndPrefetch("park");  // given up while it is being decoded
    pictures.Prefetch("park");
    pictures.FinishLoading();
    EXPECT_FALSE(pictures.Has("tree"));

    pictures.Load("park");
    EXPECT_TRUE(pictures.Has("tree"));
    pictures.Unload("park");
    EXPECT_FALSE(pictures.Has("tree"));
    // The shelf was not cleared in between, so one page of rows means a single upload for two
    // prefetches and a Load.
    EXPECT_EQ(std::ssize(shelf.Reds[0]), PageSize);
}

TEST(Pictures, AWorldThatIsKeptLeavesTheNamesToTheOneThatIsPlayed) {
    TestAtlas atlas;
    atlas.Write("park", {{.Name = "tree", .Width = 8, .Height = 8}}, {{}});
    atlas.Write("coast", {{.Name = "tree", .Width = 16, .Height = 16}}, {{}});
    Pages pages;
    Pictures pictures(pages, atlas.Folder);
    // Found before any set is open, so it starts as the placeholder, and the same object has to
    // follow each world.
    const Picture& tree = *pictures.Find("tree");
    const std::pair<const char*, float> visits[] = {{"park", 4}, {"coast", 8}, {"park", 4}};
    for (const auto& [world, width] : visits) {
        pictures.LoadAhead(world);
        EXPECT_EQ(tree.Size.X, width) << world;
        // Adds a user before Unload takes one away, so the set and its pages survive while its
        // names are given up. The second visit to the park opens this kept set.
        pictures.Prefetch(world);
        pictures.Unload(world);
    }
}
