/*
 * Checks the window's arithmetic on made-up screens, without opening a window. The first test
 * compares sizes worked out by hand and passes the result through KeptOnScreens. The second gives
 * KeptOnScreens places that must stay as they are, and then places that must be moved onto the one
 * screen left.
 */
#include "engine/frame/window_place.h"

#include <gtest/gtest.h>

#include <vector>

TEST(WindowPlace, TheFirstWindowFitsTheScreen) {
    struct Case {
        const char* name;
        Vec2 screen, lost, size;  // `lost` to the task bar at the lower edge
        bool isMaximised;
    };
    const Case cases[] = {
        {"a common monitor", {1920, 1080}, {0, 40}, {1440, 900}, false},
        {"a large one", {3840, 2160}, {0, 40}, {2880, 1800}, false},
        {"a laptop", {1366, 768}, {0, 40}, {1024, 640}, true},
        {"an upright one", {1080, 1920}, {0, 40}, {1064, 665}, false},
    };
    for (const Case& c : cases) {
        const WindowPlace place = FirstPlace({{}, c.screen - c.lost}, c.screen);
        EXPECT_EQ(place.Size, c.size) << c.name;
        EXPECT_EQ(place.IsMaximised, c.isMaximised) << c.name;
        // A first place must pass unchanged, or the window would move at the next start.
        EXPECT_EQ(KeptOnScreens(place, std::vector{Rect{{}, c.screen - c.lost}}), place) << c.name;
    }
}

TEST(WindowPlace, AKeptPlaceStaysWithinReach) {
    const Rect left{{0, 0}, {1920, 1040}}, right{{1920, 0}, {4480, 1400}};
    const WindowPlace onRight{.Corner = {2500, 100}, .Size = {1800, 1100}},
        across{.Corner = {1500, 60}, .Size = {1000, 700}};
    EXPECT_EQ(KeptOnScreens(onRight, std::vector{left, right}), onRight);
    // This window spans 1500 to 2500, so 580 of its width lie on the right screen and 420 on the
    // left. The right one is nearest, and 580 of title bar are enough to grip.
    EXPECT_EQ(KeptOnScreens(across, std::vector{left, right}), across);
    EXPECT_EQ(KeptOnScreens(onRight, {}), onRight) << "nobody knows the screens";

    struct Case {
        const char* name;
        WindowPlace kept;
    };
    // The third case leaves 40 of the title bar in view, less than the 120 needed.
    const Case lost[] = {
        {"the second screen is gone", onRight},
        {"its title bar is above the screen", {.Corner = {300, -200}, .Size = {900, 600}}},
        {"only its corner is left", {.Corner = {1880, 500}, .Size = {900, 600}}},
        {"it is larger than the screen", {.Corner = {0, 40}, .Size = {3000, 2000}}},
    };
    for (const Case& c : lost) {
        const WindowPlace place = KeptOnScreens(c.kept, std::vector{left});
        // Strictly greater, because centring leaves at least 20 above the title bar.
        EXPECT_GT(place.Corner.Y, left.Min.Y) << c.name;
        EXPECT_TRUE(left.Contains(place.Corner) && left.Contains(place.Corner + place.Size)) << c.name;
    }
    const WindowPlace full{.Corner = {2500, 100}, .Size = {900, 600}, .IsFullScreen = true};
    EXPECT_TRUE(KeptOnScreens(full, std::vector{left}).IsFullScreen);
}
