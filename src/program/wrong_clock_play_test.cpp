// What was bought for some days lasts through every mistake of the device's clock.
#include <fmt/core.h>

#include "base/files/temporary_folder.h"
#include "engine/store/store.h"
#include "testing/play_script.h"

namespace {

const struct {
    const char* Name;
    std::vector<const char*> Readings;  // of the clock, before it is right again
    bool LastsMeanwhile = false;
} Mistakes[] = {
    {"ahead by different years", {"2028-05-14", "2031-01-01"}},
    {"behind by different years", {"2020-01-01", "2026-03-10"}, true},
    {"behind by different months", {"2026-07-01", "2026-12-01", "2026-09-01"}, true},
    {"ahead, then behind", {"2027-06-01", "2020-01-01"}},
};

// With `restarts`, the clock is changed while the game is closed.
class WrongClock : public testing::TestWithParam<bool> {};
INSTANTIATE_TEST_SUITE_P(Restarts, WrongClock, testing::Bool());

TEST_P(WrongClock, EndsNothingThatWasBought) {
    const std::string isBought = R"(
        wait 1
        expect pass.id FarmPass_1
        expect pass.goldenTicket true
        expect pass.booster 2
        expect store.noAds.active true
        expect maps.snow.unlocked true
    )";
    const TemporaryFolder bought;
    Store(bought.Path).SetInt("Game.Trovara.TotalCollectedItemsInAllMaps", 161);
    ASSERT_TRUE(PlayScript(R"(
        set-clock 2027-03-10T09:00:00
        go-on
        cheat Trovara "Collect one"
        go-on
        buy pass_golden_ticket
        wait 2
        go-on
        buy pass_token_booster
        wait 2
        buy no_ads_all_maps
        wait 2
        go-on
    )" + isBought + "quit",
                           bought.Path));
    for (const auto& mistake : Mistakes) {
        SCOPED_TRACE(mistake.Name);
        const TemporaryFolder folder;
        std::filesystem::copy(bought.Path, folder.Path, std::filesystem::copy_options::recursive);
        std::string script;
        for (const char* date : mistake.Readings) {
            script += fmt::format("set-clock {}T09:30:00\nwait 1\n{}", date, mistake.LastsMeanwhile ? isBought : "");
            if (!GetParam()) continue;
            EXPECT_TRUE(PlayScript(script + "wait 1\nquit", folder.Path));
            script.clear();
        }
        EXPECT_TRUE(PlayScript(script + "set-clock 2027-03-10T09:30:00\n" + isBought, folder.Path));
    }
}

}  // namespace
