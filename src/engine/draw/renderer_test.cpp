/*
 * Draws small scenes into offscreen images, reads them back and compares single pixels with
 * colours worked out by hand. The fixture opens a renderer without a window and writes an atlas of
 * three plain squares, and the tests build sprites or quads from these, from a white picture or
 * from text. Scenes count y upwards but images count rows from the top, so a point at height y of
 * a 400 pixel canvas is checked in row 400 - y. The effects must run between the drawing and End,
 * as they change what has been drawn so far.
 */
#include "engine/draw/renderer.h"

#include <gtest/gtest.h>

#include "base/math/curve.h"
#include "engine/draw/color_grade.h"
#include "engine/draw/looks.h"
#include "engine/draw/picture.h"
#include "engine/draw/sprites.h"
#include "engine/draw/test_atlas.h"
#include "engine/text/text.h"

namespace {

struct Spot {
    const char* name;
    int x, y;
    Color color;
};

// Compares the largest difference of the three colour channels, and ignores alpha. The tolerance
// of 0.02 is about five steps of an 8-bit channel, which leaves room for rounding. A miss doesn't
// stop the test, so one run reports every wrong spot by name.
void ExpectColors(const Image& image, std::initializer_list<Spot> spots) {
    for (const Spot& spot : spots) {
        const Color c = image.At(spot.x, spot.y), w = spot.color;
        const float off = std::max({std::abs(c.R - w.R), std::abs(c.G - w.G), std::abs(c.B - w.B)});
        EXPECT_LT(off, 0.02f) << spot.name << " is " << c.R << ' ' << c.G << ' ' << c.B;
    }
}

const Color Red{1, 0, 0, 1}, Green{0, 1, 0, 1}, Blue{0, 0, 1, 1}, White{}, Black{0, 0, 0, 1};

class Drawing : public testing::Test {
protected:
    Drawing() {
        atlas.Write("test",
                    {{.Name = "red", .X = 8, .Y = 8, .Width = 200, .Height = 200},
                     {.Name = "green", .X = 216, .Y = 8, .Width = 200, .Height = 200},
                     {.Name = "glass", .X = 424, .Y = 8, .Width = 200, .Height = 200}},
                    {Red, Green, Blue.WithAlpha(0.5f)});
        // Open returns null on a machine without usable graphics, and a constructor can't hold a
        // fatal assertion. That is why each test first asserts the renderer before it touches it.
        renderer = Renderer::Open({.Window = false}, pages);
    }

    TestAtlas atlas;
    Pages pages;
    std::unique_ptr<Renderer> renderer;
    const Affine eye = Eye({{0, 0}, {4, 4}});  // 100 pixels a unit
};

}  // namespace

TEST_F(Drawing, SpritesLieOverTheGroundWithTheirLooksAndMasks) {
    ASSERT_TRUE(renderer);
    Pictures pictures(pages, atlas.Folder);
    ASSERT_TRUE(pictures.Load("test"));
    const Picture *red = pictures.Find("red"), *green = pictures.Find("green"), *glass = pictures.Find("glass");

    SpriteList list;
    // Picture and placement are set last, so a caller's sprite only needs to name the fields that
    // differ from the defaults.
    const auto add = [&](const Picture* picture, Vec2 centre, Sprite sprite = {}) {
        sprite.Picture = picture;
        sprite.Placement = Affine::Placed(centre);
        list.Add(sprite);
    };
    add(green, {0.5f, 3.5f});
    // Glass and green share a place, so Order puts the glass on top: half blue over green gives 0,
    // 0.5, 0.5.
    add(glass, {0.5f, 3.5f}, {.Order = 1});
    add(red, {1.5f, 3.5f}, {.White = 1});
    add(red, {2.5f, 3.5f}, {.Grey = 1});
    add(red, {3.5f, 3.5f}, {.Tint = White.WithAlpha(0.5f)});
    // The mask covers the right half of both.
    add(green, {1, 0.5f}, {.Masking = Masking::Mask});
    // Red spans x from 0 to 1 and its mask from 0.5 to 1.5, so pixel 25 lies outside the mask and
    // pixel 75 inside. The mask itself shows no green.
    add(red, {0.5f, 0.5f}, {.Masking = Masking::Inside});
    add(green, {3, 0.5f}, {.Masking = Masking::Mask});
    add(red, {2.5f, 0.5f}, {.Masking = Masking::Outside});

    std::vector<Quad> ground;
    // The ground fills only the lower half, so row 150, at height 2.5, still shows the background
    // and row 250, at height 1.5, the ground.
    AddPicture(ground, *pictures.White(), {{0, 0}, {4, 2}}, Blue);
    VisibleSprites visible;
    list.StartCulling();
    list.Cull({{0, 0}, {4, 4}}, ~0u, visible);
    renderer->Begin({400, 400}, Black);
    renderer->DrawGround(ground, eye);
    renderer->DrawSprites(visible, eye);
    renderer->End();
    ExpectColors(renderer->Read(), {{"glass over green", 50, 50, {0, 0.5f, 0.5f}},
                                    {"white", 150, 50, White},
                                    {"grey", 250, 50, {0.3f, 0.3f, 0.3f}},
                                    {"half there", 350, 50, {0.5f, 0, 0}},
                                    {"background", 200, 150, Black},
                                    {"ground", 200, 250, Blue},
                                    {"outside the mask, seen inside only", 25, 350, Blue},
                                    {"inside the mask, seen inside only", 75, 350, Red},
                                    {"outside the mask, seen outside only", 225, 350, Red},
                                    {"inside the mask, seen outside only", 275, 350, Blue}});
}

TEST_F(Drawing, TheCanvasShowsTextBoxesAndRoundCorners) {
    ASSERT_TRUE(renderer);
    Pictures pictures(pages, atlas.Folder);
    // The path is relative, so the test has to run from the folder that holds the built content.
    Fonts fonts(pages, "build/content/fonts");
    std::vector<Quad> quads;
    const auto write = [&](const char* text, Vec2 centre, const TextStyle& style) {
        const LaidText laid = fonts.Lay(text, style);
        const std::size_t first = quads.size();
        quads.insert(quads.end(), laid.Quads.begin(), laid.Quads.end());
        // Moves only the quads just appended, so that the middle of the text lands on the centre;
        // those written earlier stay put.
        Place(std::span(quads).subspan(first), Affine::Placed(centre - laid.Size * 0.5f));
    };
    // A radius of half the side turns the square into a disc around pixel 100, 100. Pixel 20, 20
    // is about 113 away from there and so cut off, while 30, 100 is only 70 away.
    AddRounded(quads, *pictures.White(), {{0, 200}, {200, 400}}, 100, Red);
    write("I", {100, 300}, {.Weight = 800, .Size = 150, .Ink = Green, .Edge = Blue, .EdgeWidth = 15});
    write("l", {300, 300}, {.Weight = 800, .Size = 24, .Ink = White});

    // The same quads are drawn at both sizes, so the text isn't laid out again for the larger one.
    // All positions scale with k, which is 1 and then 2.
    for (const int size : {400, 800}) {
        renderer->Begin({size, size}, Black);
        renderer->DrawCanvas(quads, Eye({{0, 0}, {400, 400}}));
        renderer->End();
        const Image image = renderer->Read();
        const int k = size / 400;
        ExpectColors(image, {{"corner cut off", 20 * k, 20 * k, Black},
                             {"disc", 30 * k, 100 * k, Red},
                             {"letter", 100 * k, 100 * k, Green},
                             {"beside the disc", 202 * k, 100 * k, Black}});
        // A thin stroke is sharp at every size: full in its middle, gone a pixel beside it.
        int touched = 0, full = 0;
        for (int x = 280 * k; x < 320 * k; ++x) {
            const float light = image.At(x, 100 * k).G;
            touched += light > 0.02f;
            full += light > 0.98f;
        }
        EXPECT_GE(full, 3 * k) << size;
        // Full pixels count as touched too, so the difference is the partly lit ones. Their limit
        // stays at 3 while the full ones must grow from 3 to 6, so a stroke that was merely
        // enlarged, soft edges included, would risk failing here.
        EXPECT_LE(touched - full, 3) << size;
    }
}

TEST_F(Drawing, LooksAreMadeOfQuads) {
    ASSERT_TRUE(renderer);
    Pictures pictures(pages, atlas.Folder);
    ASSERT_TRUE(pictures.Load("test"));
    std::vector<Quad> quads;
    // Returns the index of the picture's first quad, which stays valid when the vector grows, as a
    // pointer wouldn't.
    const auto add = [&](const char* name, Vec2 centre) {
        const std::size_t first = quads.size();
        AddPicture(quads, *pictures.Find(name), Rect::Around(centre, {60, 60}));
        return first;
    };
    AddOutline(quads, add("red", {50, 350}), 10, White);
    const Gradient gradient{{{0, White}, {0.5f, Black}, {1, White}}};
    Colour(quads, add("red", {150, 350}), gradient, Rect::Around({150, 350}, {60, 60}), 90);
    Shine(quads, add("red", {250, 350}), Rect::Around({250, 350}, {60, 60}), 0.5f, 1);
    AddPicture(quads, *pictures.White(), {{0, 0}, {400, 200}});
    // Added last, so it lies over everything outside its hole and halves what is below: white
    // becomes 0.5, 0.5, 1 and red 0.5, 0, 0.5. The gradient's ends are checked 2.5 units inside
    // the picture, where red is about 0.92 and ends up near 0.46.
    AddVeil(quads, *pictures.White(), {{150, 50}, {250, 150}}, 50, 10, Blue.WithAlpha(0.5f));

    renderer->Begin({400, 400}, Black);
    renderer->DrawCanvas(quads, Eye({{0, 0}, {400, 400}}));
    ExpectColors(renderer->Read(), {{"outline", 14, 50, {0.5f, 0.5f, 1}},
                                    {"what it goes round", 25, 50, {0.5f, 0, 0.5f}},
                                    {"beyond the outline", 5, 50, {0, 0, 0.5f}},
                                    {"gradient's start", 150, 77, {0.47f, 0, 0.5f}},
                                    {"gradient's middle", 150, 50, {0.01f, 0, 0.5f}},
                                    {"gradient's end", 150, 22, {0.47f, 0, 0.5f}},
                                    {"shine", 250, 50, {0.5f, 0.49f, 0.99f}},
                                    {"beside the shine", 222, 50, {0.5f, 0, 0.5f}},
                                    {"veil", 20, 380, {0.5f, 0.5f, 1}},
                                    {"hole", 200, 300, White},
                                    {"corner of the hole", 155, 255, {0.5f, 0.5f, 1}}});
    renderer->End();
}

TEST_F(Drawing, TheWholeFrameIsColouredAndBlurred) {
    ASSERT_TRUE(renderer);
    Pictures pictures(pages, atlas.Folder);
    std::vector<Quad> quads;
    AddPicture(quads, *pictures.White(), {{0, 0}, {200, 400}}, Red);
    const auto draw = [&](auto effect) {
        renderer->Begin({400, 400}, Black);
        renderer->DrawCanvas(quads, Eye({{0, 0}, {400, 400}}));
        effect();
        renderer->End();
        return renderer->Read();
    };
    // Red first turns into a grey of 0.3, then the filter makes it 0.3, 0.15, 0. In the opposite
    // order the result would be an even grey.
    ExpectColors(draw([&] { renderer->Grade({.Saturation = 0, .Filter = {1, 0.5f, 0, 1}}); }),
                 {{"grey, then toned", 100, 200, {0.3f, 0.15f, 0}}, {"black", 300, 200, Black}});
    for (const float strength : {3.0f, 15.0f}) {
        const Image blurred = draw([&] { renderer->Blur(strength); });
        ExpectColors(blurred, {{"far on the left", 150, 10, Red}, {"far on the right", 250, 200, Black}});
        // The border is at x = 200, and the centres of pixels 197 and 202 both lie 2.5 pixels from
        // it, so their reds must add up to 1. Row 390 is close to the lower edge, where a blur
        // that mixed in black from beyond the image would lower the sum at strength 15.
        const float left = blurred.At(197, 390).R, right = blurred.At(202, 390).R;
        EXPECT_NEAR(left + right, 1, 0.02f) << strength;
        // Strength counts pixels of a screen 1080 wide, so 15 becomes 15 * 400 / 1080 = 5.6 here,
        // and 2.5 pixels over the border a Gaussian leaves about 0.32. Strength 3 becomes 1.1 and
        // leaves about 0.01.
        EXPECT_NEAR(right, strength < 10 ? 0.01f : 0.32f, 0.03f) << "how far red reaches over the border";
    }
}
