/*
 * Fills sprite lists in memory, culls them against a camera's rectangle and checks the quads that
 * come out: their order, their outlines, which camera sees them, and whether a reused result
 * equals a fresh one. Each sprite carries a small number in the red of its tint, and Names reads
 * it back, so expectations are plain lists in drawing order. Drawn wraps one culling round that
 * takes in a wide area and every object layer; tests with several cameras or a kept result call
 * Cull themselves.
 */
#include "engine/draw/sprites.h"

#include <gtest/gtest.h>

#include <random>

#include "engine/draw/picture.h"

namespace {

// One world unit large, its foot at its place. Quads are told apart by their tint's red.
const Picture Box = [] {
    Picture p;
    // At 100 pixels to a world unit, with the pivot in the middle of the lower edge, a sprite
    // placed at (10, 0) covers x from 9.5 to 10.5 and y from 0 to 1.
    p.Size = {100, 100};
    p.Pivot = {50, 0};
    return p;
}();

// Quads hold the tint in steps of 1/255, so name 3 goes in as 3/255 and is read back as 3. Names
// must therefore lie between 0 and 255. The sprite points to Box, which lives as long as the
// program.
Sprite At(float x, float y, int name = 0) {
    return {.Picture = &Box, .Placement = Affine::Placed({x, y}), .Tint = {static_cast<float>(name) / 255, 0, 0, 1}};
}

std::vector<int> Names(std::span<const Quad> quads) {
    std::vector<int> names;
    // One entry per quad, not per sprite: a sprite with an outline appears several times.
    for (const Quad& quad : quads) names.push_back(quad.Corners[0].Tint.R);
    return names;
}

const Rect Everything{{-1000, -1000}, {1000, 1000}};

std::vector<int> Drawn(SpriteList& list) {
    VisibleSprites visible;
    list.StartCulling();
    list.Cull(Everything, ~0u, visible);
    return Names(visible.Quads());
}

}  // namespace

// The sprites share one place, so only the sorting keys decide. Layer beats order: 1 has order -5
// but comes last because of its layer. Order beats depth: 4 has depth 900 but order -10, so it
// precedes 5. With all keys equal, as for 3 and 7, the older one comes first.
TEST(Sprites, LieByLayerOrderDepthAndAge) {
    SpriteList list;
    const auto add = [&](int name, SortingLayer layer, int order, float depth) {
        Sprite sprite = At(0, 0, name);
        sprite.Layer = layer;
        sprite.Order = order;
        sprite.Depth = depth;
        return list.Add(sprite);
    };
    add(1, SortingLayer::AboveUi, -5, 0);
    add(2, SortingLayer::Default, 0, 0);
    add(3, SortingLayer::Props, 10, 0);
    add(4, SortingLayer::Props, -10, 900);
    // The depths of this sprite and the next differ by only 0.01, so a sort key that rounds depth
    // more coarsely fails here.
    const SpriteId moved = add(5, SortingLayer::Props, 10, -19.21f);
    add(6, SortingLayer::Props, 10, -19.2f);
    add(7, SortingLayer::Props, 10, 0);
    add(8, SortingLayer::BelowProps, 0, 0);
    EXPECT_EQ(Drawn(list), (std::vector{8, 4, 5, 6, 3, 7, 2, 1}));

    // What comes to lie level with others keeps its age: it does not flicker between them.
    Sprite sprite = list[moved];
    // Now 3, 5 and 7 agree in layer, order and depth. Since 5 was added between the other two it
    // must land between them, although it was changed last.
    sprite.Depth = 0;
    list.Change(moved, sprite);
    EXPECT_EQ(Drawn(list), (std::vector{8, 4, 6, 3, 5, 7, 2, 1}));

    list.Remove(moved);
    // The youngest sprite still comes first, since its order -1 is below the 0 of sprite 8 in the
    // same layer.
    add(9, SortingLayer::BelowProps, -1, 0);
    EXPECT_EQ(Drawn(list), (std::vector{9, 8, 4, 6, 3, 7, 2, 1}));
}

TEST(Sprites, AnOutlineLiesBehindItsSpriteAndFollowsIt) {
    SpriteList list;
    Sprite sprite = At(0, 0, 1);
    sprite.Outline = 0.25f;
    sprite.OutlineTint = {2.0f / 255, 0, 0, 1};
    const SpriteId id = list.Add(sprite);
    list.Add(At(10, 0, 3));
    // Moves the sprite after it was added, so the outline has to move along. Both sprites then
    // share place and keys, and age puts 1 before 3.
    list.Place(id, Affine::Placed({10, 0}));

    VisibleSprites visible;
    list.Cull(Everything, ~0u, visible);
    // The outline is twelve quads in its own tint, 2, directly before the sprite's own quad.
    EXPECT_EQ(Names(visible.Quads()), (std::vector{2, 2, 2, 2, 2, 2, 2, 2, 2, 2, 2, 2, 1, 3}));
    const Rect covered = BoundsOf(visible.Quads());
    // The box spans 9.5 to 10.5 by 0 to 1; an outline of 0.25 widens this to 9.25 to 10.75 by
    // -0.25 to 1.25.
    EXPECT_NEAR(Distance(covered.Min, {9.25f, -0.25f}), 0, 1e-5);
    EXPECT_NEAR(Distance(covered.Max, {10.75f, 1.25f}), 0, 1e-5);
    EXPECT_EQ(visible.Quads().front().Corners[0].Second, 255);

    // The new sprite has no outline, so the twelve quads must go while the sprite keeps its place
    // before 3.
    list.Change(id, At(10, 0, 1));
    EXPECT_EQ(Drawn(list), (std::vector{1, 3}));
}

TEST(Sprites, KeepTheirOrderThroughAnyChange) {
    std::mt19937 random(7);
    SpriteList list;
    // A plain model of what the list should hold. Birth counts up without wrapping, so it gives
    // the true age to compare with.
    struct Known {
        SpriteId Id;
        float Depth;
        int Birth;
    };
    std::vector<Known> known;
    for (int step = 0, births = 0; step < 70'000; ++step) {
        // More are born over time than there are numbers for their age.
        const float depth = static_cast<float>(random() % 50);
        // Below 100 sprites each step adds one. From there on a step adds, changes or removes with
        // equal chance, so the list stays populated while sprites keep being replaced.
        if (known.size() < 100 || random() % 3 == 0) {
            Sprite sprite = At(0, 0);
            sprite.Depth = depth;
            known.push_back({list.Add(sprite), depth, ++births});
        } else {
            const std::size_t which = random() % known.size();
            if (random() % 2) {
                Sprite sprite = list[known[which].Id];
                // The model takes the new depth but keeps Birth, because a change must not make a
                // sprite younger.
                sprite.Depth = known[which].Depth = depth;
                list.Change(known[which].Id, sprite);
            } else {
                list.Remove(known[which].Id);
                known.erase(known.begin() + static_cast<std::ptrdiff_t>(which));
            }
        }
    }
    std::sort(known.begin(), known.end(),
              [](const Known& a, const Known& b) { return std::tie(a.Depth, a.Birth) < std::tie(b.Depth, b.Birth); });
    std::vector<int> expected;
    for (std::size_t i = 0; i < known.size(); ++i) {
        // Names are given only now, by expected position. Red has 256 values, so they repeat:
        // position 300 is painted as 44. Paint must leave the order alone.
        expected.push_back(static_cast<int>(i % 256));
        list.Paint(known[i].Id, {static_cast<float>(i % 256) / 255, 0, 0, 1});
    }
    EXPECT_EQ(Drawn(list), expected);
}

TEST(Sprites, AreVisibleToTheCamerasThatSeeThem) {
    SpriteList list;
    const SpriteId inside = list.Add(At(0, 0, 1)), outside = list.Add(At(5, 0, 2));
    Sprite other = At(0, 0, 3);
    // Stands in the same place as the first sprite, so only the camera's layer mask can tell them
    // apart.
    other.ObjectLayer = 9;
    const SpriteId collected = list.Add(other);
    EXPECT_FALSE(list.IsVisible(inside)) << "it was never drawn";

    VisibleSprites map, found;
    // One StartCulling covers both cameras, so visibility adds up: the second Cull makes
    // `collected` visible and leaves `inside` visible, although its mask excludes that one.
    list.StartCulling();
    list.Cull({{-2, -2}, {2, 2}}, ~(1u << 9), map);
    EXPECT_FALSE(list.IsVisible(collected));
    list.Cull({{-2, -2}, {2, 2}}, 1u << 9, found);
    EXPECT_EQ(Names(map.Quads()), std::vector{1});
    EXPECT_EQ(Names(found.Quads()), std::vector{3});
    EXPECT_TRUE(list.IsVisible(inside) && list.IsVisible(collected));
    EXPECT_FALSE(list.IsVisible(outside));

    // Its foot stands below, its head reaches in; turned it lies beside.
    list.Place(outside, Affine::Placed({0, -2.5f}));
    // From its foot at -2.5 the upright box reaches up to -1.5, past the view's lower edge at -2.
    // Turned by 180 degrees it reaches down to -3.5 and misses the view.
    list.Place(inside, Affine::Placed({0, -2.5f}, 180));
    // A new round forgets the last one; otherwise `inside` would still count as visible.
    list.StartCulling();
    list.Cull({{-2, -2}, {2, 2}}, ~0u, map);
    EXPECT_TRUE(list.IsVisible(outside));
    EXPECT_FALSE(list.IsVisible(inside));
}

// A camera that keeps its result gets the same picture as one that begins anew.
TEST(Sprites, AreDrawnTheSameWhenOnlyChangesAreWritten) {
    std::mt19937 random(3);
    // Whole numbers from 0 to most - 1. Few distinct values mean many equal depths, so age has to
    // decide often.
    const auto upTo = [&](int most) { return static_cast<float>(random() % static_cast<unsigned>(most)); };
    SpriteList list;
    std::vector<SpriteId> ids;
    const auto place = [&] { return Affine::Placed({upTo(40), upTo(40)}); };
    const auto any = [&] {
        Sprite sprite = At(upTo(40), upTo(40), static_cast<int>(upTo(256)));
        sprite.Depth = upTo(20);
        if (random() % 4 == 0) sprite.Outline = 0.1f;
        if (random() % 8 == 0) sprite.Masking = static_cast<Masking>(random() % 4);
        if (random() % 8 == 0) sprite.Layer = SortingLayer::Props;
        if (random() % 8 == 0) sprite.ObjectLayer = 9;
        return sprite;
    };
    for (int i = 0; i < 100; ++i) ids.push_back(list.Add(any()));

    const auto drawn = [](std::span<const Quad> quads, const Rect& view) {
        std::vector<std::pair<Vec2, int>> seen;
        for (const Quad& quad : quads) {
            // Quads outside the view are not compared, so the two results may differ there. Place
            // and red of the first corner stand for the quad.
            if (BoundsOf({&quad, 1}).Overlaps(view)) seen.emplace_back(quad.Corners[0].Place, quad.Corners[0].Tint.R);
        }
        return seen;
    };
    VisibleSprites kept;
    Rect view{{10, 10}, {26, 26}};
    for (int frame = 0; frame < 5000; ++frame) {
        for (int i = 0; i < 3; ++i) {
            // A reference, so that the replacement below overwrites the removed id and no later
            // step uses it.
            SpriteId& id = ids[random() % ids.size()];
            const auto what = random() % 100;
            if (what < 60) {
                list.Place(id, place());
            } else if (what < 70) {
                list.Paint(id, {upTo(256) / 255, 0, 0, 1});
            } else if (what < 80) {
                list.SetDepth(id, upTo(20));
            } else if (what < 95) {
                list.Change(id, any());
            } else {
                list.Remove(id);
                id = list.Add(any());
            }
        }
        // Each axis moves by -0.2, 0 or 0.2 per frame, so successive views of 16 by 16 overlap
        // almost entirely.
        const Vec2 step = Vec2{upTo(3) - 1, upTo(3) - 1} * 0.2f;
        view = {view.Min + step, view.Max + step};
        // Empty in each frame, while `kept` carries its content on from the frame before.
        VisibleSprites anew;
        list.StartCulling();
        list.Cull(view, ~(1u << 9), kept);
        list.Cull(view, ~(1u << 9), anew);
        ASSERT_EQ(drawn(kept.Quads(), view), drawn(anew.Quads(), view)) << "frame " << frame;
        ASSERT_EQ(drawn(kept.Masks(), view), drawn(anew.Masks(), view)) << "frame " << frame;
    }
}

TEST(Sprites, ShowNothingWithoutTheirPicture) {
    Picture frame = Box;
    frame.Stretches = true;
    SpriteList list;
    Sprite sprite = At(0, 0, 1);
    sprite.Picture = &frame;
    sprite.Size = {2, 2};
    const SpriteId id = list.Add(sprite);
    EXPECT_EQ(Drawn(list), std::vector{1});
    // Size and tint stay set, so the missing picture alone must make the quad disappear.
    sprite.Picture = nullptr;
    list.Change(id, sprite);
    EXPECT_EQ(Drawn(list), std::vector<int>{});
}
