// What was bought for some days lasts through every mistake of the device's clock.
#include <fmt/core.h>

#include "base/files/temporary_folder.h"
#include "engine/store/store.h"
#include "testing/play_script.h"

namespace {

// LastsMeanwhile is set where the clock is only behind: no bought period can be over then, so the
// purchases are checked at each wrong reading too. In the other cases they are checked once the
// clock is right again.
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

// The first find starts the season of the pass.
const std::string Buy = R"(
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
)";
const std::string IsBought = R"(
    wait 1
    expect pass.id FarmPass_1
    expect pass.goldenTicket true
    expect pass.booster 2
    expect store.noAds.active true
    expect maps.snow.unlocked true
)";

// With `restarts`, the clock is changed while the game is closed.
class WrongClock : public testing::TestWithParam<bool> {};
INSTANTIATE_TEST_SUITE_P(Restarts, WrongClock, testing::Bool());

TEST_P(WrongClock, EndsNothingThatWasBought) {
    const TemporaryFolder bought;
    Store(bought.Path).SetInt("Game.Trovara.TotalCollectedItemsInAllMaps", 161);
    // The purchase is made once and copied for each mistake below, so that none starts from the
    // damage of another. It is an ASSERT because without the purchase the copies would have
    // nothing to keep.
    ASSERT_TRUE(PlayScript("set-clock 2027-03-10T09:00:00\n" + Buy + IsBought + "quit", bought.Path));
    for (const auto& mistake : Mistakes) {
        SCOPED_TRACE(mistake.Name);
        const TemporaryFolder folder;
        std::filesystem::copy(bought.Path, folder.Path, std::filesystem::copy_options::recursive);
        std::string script;
        for (const char* date : mistake.Readings) {
            script += fmt::format("set-clock {}T09:30:00\nwait 1\n{}", date, mistake.LastsMeanwhile ? IsBought : "");
            // Without restarts the script grows over the readings and is played in one go after
            // the loop. With restarts each reading is a run of its own, and the run after the loop
            // just sets the clock right, to half an hour after the purchase.
            if (!GetParam()) continue;
            EXPECT_TRUE(PlayScript(script + "wait 1\nquit", folder.Path));
            script.clear();
        }
        EXPECT_TRUE(PlayScript(script + "set-clock 2027-03-10T09:30:00\n" + IsBought, folder.Path));
    }
}

TEST_P(WrongClock, RenewsNothingWhileItIsBehind) {
    const TemporaryFolder folder;
    Store(folder.Path).SetInt("Game.Trovara.TotalCollectedItemsInAllMaps", 161);
    std::string script = "set-clock 2027-03-10T09:00:00\n" + Buy + IsBought + R"(
        cheat "Special Offers" StartProExpirableOffer
        wait 2
        go-on
        expect offers.expirable.Pro.running true
    )";
    // Each period is over before the last of these steps, none of which is longer than the shortest that still runs.
    for (const char* date : {"01T09", "02T05", "03T01", "08T01", "13T01", "28T01"}) {
        // The dates are 20 hours, 20 hours, 5, 5 and 15 days apart, and the last step to 12
        // February is 15 days again. That makes 41 days and 16 hours, which end more than a year
        // before the date of purchase, so the periods have to end by the time that passed and not
        // by a date in 2027.
        script += fmt::format("set-clock 2026-01-{}:00:00\nwait 1\n", date);
        if (!GetParam()) continue;
        EXPECT_TRUE(PlayScript(script + "quit", folder.Path));
        script.clear();
    }
    EXPECT_TRUE(PlayScript(script + R"(
        set-clock 2026-02-12T01:00:00
        wait 1
        expect offers.expirable.Pro.running false
        expect store.noAds.active false
        expect maps.snow.unlocked false
        expect pass.id FarmPass_2
    )",
                           folder.Path));
}

TEST_P(WrongClock, EndsNothingThatIsBoughtWhileItIsBehind) {
    const TemporaryFolder folder;
    Store(folder.Path).SetInt("Game.Trovara.TotalCollectedItemsInAllMaps", 161);
    // The game sees 8 March 2027 before the clock falls back to 20 December, so the purchase is
    // made at a time that is already known to be too early.
    std::string script = "set-clock 2027-03-08T09:00:00\nwait 1\nset-clock 2026-12-20T09:00:00\n" + Buy + IsBought;
    if (GetParam()) {
        ASSERT_TRUE(PlayScript(script + "quit", folder.Path));
        script.clear();
    }
    // Setting the clock right jumps 80 days ahead, which must not use up what was bought. After 23
    // more hours everything still holds; 7 days and 1 hour after the correction the booster, the
    // removal of ads and the snow map are over, while the golden ticket stays.
    EXPECT_TRUE(PlayScript(script + "set-clock 2027-03-10T09:00:00\n" + IsBought + R"(
        set-clock 2027-03-11T08:00:00
    )" + IsBought + R"(
        set-clock 2027-03-17T10:00:00
        wait 1
        expect pass.goldenTicket true
        expect pass.booster 0
        expect store.noAds.active false
        expect maps.snow.unlocked false
    )",
                           folder.Path));
}

}  // namespace
