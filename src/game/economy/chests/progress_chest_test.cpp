/*
 * Claims three chests in a row under each tested value of ProgressChestClaimRvVersion, on a clock
 * set by hand, and compares when a video is asked for.
 */
#include "game/economy/chests/progress_chest.h"

#include "app/config/test_config.h"
#include "game/model/config/less_free_boosters_config.h"
#include "game/model/config/progress_chest_config.h"
#include "game/model/progression/test_worlds.h"

class ProgressChestTest : public TestWorlds {
protected:
    ProgressChestTest() {
        progressChestConfig.ProgressChestData = {{"chest", &chest}};
        contexts.Game.Replace(ProgressChestIndex{});
    }

    // With a single milestone each claim wraps to index 0 and starts a rest. That does not disturb
    // the test, as neither function it calls looks at the state.
    const ProgressChestData chest{.Milestones = {{.ItemsToCollect = 1}}};
    TestConfig<ProgressChestConfig> progressChestConfig;
    TestConfig<LessFreeBoostersConfig> lessFreeBoostersConfig;
};

TEST_F(ProgressChestTest, AsksForVideosAsConfigured) {
    struct Case {
        int Version;
        std::vector<bool> Asks;  // at noon, at one, and the next day
    };
    const Case cases[] = {{0, {false, false, false}},
                          {1, {false, true, true}},
                          {2, {false, true, false}},
                          {3, {true, true, true}},
                          {4, {false, false, false}}};
    for (const Case& c : cases) {
        // Each version must start as if no chest had ever been opened.
        data->Delete("Game.Trovara.LastDateChestOpenedKey");
        progressChestConfig.ProgressChestClaimRvVersion = c.Version;
        std::vector<bool> asks;
        for (const int hours : {12, 13, 36}) {
            clock.SetDeviceTime(DateTime{std::chrono::days{20000}} + std::chrono::hours{hours});
            asks.push_back(IsChestOpenedWithVideo());
            // Asking must not count as opening: only ConsumeProgressChest writes the date.
            EXPECT_EQ(IsChestOpenedWithVideo(), asks.back()) << "after a restart before the claim";
            ConsumeProgressChest();
        }
        EXPECT_EQ(asks, c.Asks) << "version " << c.Version;
    }
}
