/*
 * Checks the camera's rules with tables of named cases on an upright screen and a small area,
 * where the results can be worked out by hand. Random positions then test that the clamped view
 * stays within the area and that clamping twice changes nothing. The remaining tests cover crossed
 * zoom limits, the farthest zoom on differently shaped screens, and a glide that is independent of
 * the frame rate.
 */
#include "game/map/camera/camera_rules.h"

#include <gtest/gtest.h>

#include "base/math/random.h"
#include "game/model/modes/camera_settings_data.h"

namespace {

// Five world units wide at zoom 5.
constexpr Vec2 Screen{1000, 2000};
// Ten units wide and twenty high, so the whole screen fits exactly at zoom 10.
constexpr Rect Area{{-5, -10}, {5, 10}};

void ExpectNear(Vec2 is, Vec2 wanted, const char* name) {
    EXPECT_NEAR(is.X, wanted.X, 1e-4f) << name;
    EXPECT_NEAR(is.Y, wanted.Y, 1e-4f) << name;
}

}  // namespace

TEST(CameraRules, ThePlayerSeesWhatNothingCovers) {
    struct Case {
        const char* Name;
        Covered Edges;
        Rect Seen;
    };
    // At zoom 5 the view is 5 by 10 units around (1, 2), so it begins at Y -3. A panel over 0.3 of
    // the height hides 3 units and raises that edge to 0.
    const Case cases[] = {
        {"the whole screen", {}, {{-1.5f, -3}, {3.5f, 7}}},
        {"a panel below", {.Bottom = 0.3f}, {{-1.5f, 0}, {3.5f, 7}}},
        {"a notch and round corners", {.Left = 0.1f, .Right = 0.1f, .Top = 0.05f}, {{-1, -3}, {3, 6.5f}}},
    };
    for (const Case& c : cases) {
        const Rect seen = MapSight{Screen, c.Edges}.From({1, 2}, 5);
        ExpectNear(seen.Min, c.Seen.Min, c.Name);
        ExpectNear(seen.Max, c.Seen.Max, c.Name);
    }
}

TEST(CameraRules, NothingBeyondTheAreaIsSeen) {
    struct Case {
        const char* Name;
        Vec2 At;
        float Zoom;
        Covered Edges;
        Vec2 Kept;
    };
    // At zoom 12 the view is 12 by 24 units and larger than the area. The bounds for Y cross at 2
    // and -2, and the lower edge wins with 2. With 0.1 covered at the left, the bounds for X are
    // -0.2 and -1, whose middle is -0.6.
    const Case cases[] = {
        {"inside it stays", {1, -4}, 5, {}, {1, -4}},
        {"too far to the right", {4, 0}, 5, {}, {2.5f, 0}},
        {"beyond a corner", {-90, 90}, 5, {}, {-2.5f, 5}},
        {"the panel hides what lies below the map", {0, -10}, 5, {.Bottom = 0.3f}, {0, -8}},
        {"a notch hides what lies above it", {0, 10}, 5, {.Top = 0.1f}, {0, 6}},
        {"where it is too small, it stands in the middle of its lower edge", {-3, 8}, 12, {}, {0, 2}},
        {"from whatever side one comes", {9, -8}, 12, {}, {0, 2}},
        {"beside a panel, that is the middle of what is left", {9, -8}, 12, {.Left = 0.1f}, {-0.6f, 2}},
    };
    for (const Case& c : cases) ExpectNear(KeptInside(c.At, c.Zoom, {Screen, c.Edges}, Area), c.Kept, c.Name);

    RandomService random(1);
    for (int i = 0; i < 1000; ++i) {
        const MapSight sight{Screen, {.Bottom = random.Float(0, 0.5f), .Top = random.Float(0, 0.2f)}};
        // Up to zoom 10 the view is never larger than the area, so it can be kept inside
        // completely.
        const float zoom = random.Float(1, 10);
        const Vec2 kept = KeptInside(random.Point(Vec2{-40, -40}, Vec2{40, 40}), zoom, sight, Area);
        const Rect seen = sight.From(kept, zoom), room = Area.Grown(1e-4f);
        EXPECT_TRUE(room.Contains(seen.Min) && room.Contains(seen.Max)) << "zoom " << zoom;
        // The comparison is exact on purpose: a tolerance would hide the small changes from frame
        // to frame that make the camera jitter.
        EXPECT_EQ(KeptInside(kept, zoom, sight, Area), kept) << "it would never rest";
    }
}

TEST(CameraRules, ZoomKeepsItsLimits) {
    struct Case {
        float Wanted;
        ZoomLimits Limits;
        float Zoom;
    };
    // In the last case the limits cross: 5 is first lowered to 2 and then raised to 10, the
    // nearest limit.
    for (const Case& c : {Case{1, {2, 10}, 2}, {12, {2, 10}, 10}, {5, {2, 10}, 5}, {5, {10, 2}, 10}}) {
        EXPECT_EQ(Limited(c.Wanted, c.Limits), c.Zoom) << c.Wanted;
    }
}

TEST(CameraRules, HowFarOneLooks) {
    constexpr Rect oneArea = Rect::Around({}, {10.8f, 19.2f}), two = Rect::Around({}, {10.8f, 38.4f});
    constexpr Vec2 phone{1080, 1920}, tablet{1536, 2048}, wide{2400, 1080};
    struct Case {
        const char* Name;
        Vec2 Screen;
        Rect Area;
        bool AsAuthored;
        float Zoom;
    };
    // The tablet sees 1.5 units of width per unit of zoom, and 10.8 / 1.5 is 7.2. The wide screen
    // would reach the sides at 2.43, so the least height decides instead.
    const Case cases[] = {
        {"an area fills a phone", phone, oneArea, true, 9.6f},
        {"no farther with two", phone, two, true, 9.6f},
        {"a wider screen would see beyond it", tablet, oneArea, true, 7.2f},
        {"a very wide one too, but a least height is seen", wide, oneArea, true, LeastSeenHeight / 2},
        {"else the smaller side counts", phone, {{0, 0}, {40, 30}}, false, 15},
        {"and the window's shape", wide, {{0, 0}, {40, 30}}, false, 9},
    };
    const CameraSettingsData settings{.MaxZoomOut = 9.6f};
    for (const Case& c : cases) {
        EXPECT_NEAR(FarthestZoom(settings, {c.Screen, {}}, c.Area, c.AsAuthored), c.Zoom, 1e-4f) << c.Name;
    }
    // Half of the width is covered, which leaves 1.6 units per unit of zoom, and 10.8 / 1.6 is
    // 6.75.
    constexpr MapSight besidePanel{{1600, 1000}, {.Left = 0.5f}};
    EXPECT_NEAR(FarthestZoom(settings, besidePanel, oneArea, true), 6.75f, 1e-4f);

    // The ratio 2400 / 1080 is about 2.22 and passes the threshold of 2.2, while 2160 / 1080 is 2
    // and keeps the ordinary limit.
    const CameraSettingsData forWide{.MaxZoomOut = 9,
                                     .UseCustomMaxZoomOutForDeviceSizeWh = true,
                                     .WhRateMinIfCustomMaxZoom = 2.2f,
                                     .MaxZoomOutIfDeviceWh = 6};
    EXPECT_EQ(FarthestZoom(forWide, wide), 6);
    EXPECT_EQ(FarthestZoom(forWide, {2160, 1080}), 9);
}

TEST(CameraRules, AGlideIsTheSameAtAnySpeedOfFrames) {
    EXPECT_NEAR(GlideLeftAfter(1 / 60.0f), 0.7225f, 1e-5f);
    // Two half frames must slow the glide as much as one whole frame.
    EXPECT_NEAR(GlideLeftAfter(1 / 120.0f) * GlideLeftAfter(1 / 120.0f), GlideLeftAfter(1 / 60.0f), 1e-5f);
    EXPECT_LT(GlideLeftAfter(0.5f), 0.001f);
}
