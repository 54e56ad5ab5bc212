/*
 * Checks the post-bid chain and the recent price window against a real store in a temporary
 * folder. The chain tests change the shared section first and then call Chain(), so each chain is
 * built from the settings under test. State that has to survive a restart is checked by building a
 * second object over the same store.
 */
#include <gtest/gtest.h>

#include "app/config/remote_values.h"
#include "base/files/temporary_folder.h"
#include "engine/store/store.h"
#include "services/ads/manager/ad_reports.h"
#include "services/ads/manager/ad_unit_ids.h"
#include "services/ads/manager/post_bid.h"
#include "services/publisher/ad_config.h"

namespace {

class AdManager : public testing::Test {
protected:
    // Unit b is dynamic, from 1.1 to 2 in steps of 0.2, with one retry.
    PostBidAdUnitManager Chain() {
        FormatUnitIds ids;
        ids.PostbidA = "a";
        ids.PostbidB = "b";
        return PostBidAdUnitManager::TryFromAdChain(section, ids, "postbid_rewarded").value();
    }

    // The folder comes before the store because the store is opened on its path, and members are
    // destroyed in reverse, so the folder outlasts the store.
    TemporaryFolder folder;
    Provided<Store> store{folder.Path.string()};
    Provided<RemoteValues> remote;
    PostbidAdunitsConfig section{.Enabled = true,
                                 .AdunitA = PostbidAdunitConfig{.Enabled = true, .Order = 1},
                                 .AdunitB = PostbidAdunitConfig{.Enabled = true,
                                                                .Multiplier = 1.3,
                                                                .MaxConsecutiveFailCycles = 2,
                                                                .Order = 2,
                                                                .MinMultiplier = 1.1,
                                                                .MaxMultiplier = 2,
                                                                .StepUp = 0.2,
                                                                .StepDown = 0.2},
                                 .AdunitC = {}};
};

TEST_F(AdManager, AFailingUnitSpendsRetriesAndLowersItsFloorAsConfigured) {
    const struct {
        bool FailApplyNextCycle, MidMultRetries;
        // In the second row the first failure keeps 1.3 * 10 = 13, the next steps down by 0.2 to
        // 1.1 * 10 = 11, and the third stays there because 1.1 is the minimum.
        const char* Steps;  // after each failure: whether it is retried, and its floor over an eCPM of 10
    } cases[] = {
        {false, false, "+11.00 +11.00 -11.00 "},
        {false, true, "+13.00 +11.00 +11.00 "},
        {true, false, "-11.00 +11.00 -11.00 "},
        {true, true, "+13.00 -11.00 +11.00 "},
    };
    for (const auto& c : cases) {
        section.FailApplyNextCycle = c.FailApplyNextCycle;
        section.MidMultRetries = c.MidMultRetries;
        PostBidAdUnitManager chain = Chain();
        PostBidAdUnitState& unit = *chain.GetUnit("b");
        // Unit b has no floor of its own: until a price is known there is nothing to multiply. The
        // 10 set on unit a below supplies it.
        EXPECT_FALSE(chain.TryGetFloorPrice(unit));
        chain.UpdateLastEcpm(*chain.GetUnit("a"), 10);
        std::string steps;
        for (int failure = 0; failure < 3; ++failure) {
            // Asking stands for one failure and changes the unit's state, so it is called once per
            // turn and before the floor is read.
            steps += chain.HasRetryAttemptsLeft(unit) ? "+" : "-";
            steps += chain.TryGetFloorPrice(unit).value() + " ";
        }
        EXPECT_EQ(steps, c.Steps);
    }
}

TEST_F(AdManager, AUnitIsSkippedAfterItsFailedCyclesUntilItLoads) {
    section.DisableUnitAfterConsecutiveFailCycles = true;
    PostBidAdUnitManager chain = Chain();
    PostBidAdUnitState& unit = *chain.GetUnit("b");
    for (int cycle = 0; cycle < 2; ++cycle) {
        EXPECT_FALSE(chain.IsUnitDisabledDueToConsecutiveFails(unit));
        chain.AddConsecutiveFailCycle(unit);
    }
    EXPECT_TRUE(chain.IsUnitDisabledDueToConsecutiveFails(unit));
    // A load ends the run of failures, so the unit that two failed cycles
    // (MaxConsecutiveFailCycles) had disabled is usable again.
    chain.UpdateLastEcpm(unit, 5);
    EXPECT_FALSE(chain.IsUnitDisabledDueToConsecutiveFails(unit));
}

TEST_F(AdManager, AStoredMultiplierHoldsOnlyWithinItsBounds) {
    constexpr std::string_view File = "postbid_dynamic_multiplier_rewarded_b";
    section.PersistDynamicMultiplier = true;
    PostBidAdUnitManager chain = Chain();
    chain.UpdateLastEcpm(*chain.GetUnit("b"), 10);
    // The load raised the multiplier from 1.3 by the 0.2 step to 1.5. A fresh chain can know that
    // only from the store.
    EXPECT_EQ(Chain().GetUnit("b")->FloorMultiplier, 1.5);
    // One text is no number, 0 lies under the minimum of 1.1, 2.5 lies over the maximum of 2, and
    // nan is within no range.
    for (const char* nonsense : {"abc", "0", "2.5", "nan"}) {
        store.WriteFile(File, nonsense);
        EXPECT_EQ(Chain().GetUnit("b")->FloorMultiplier, 1.3) << nonsense;
        // A rejected value must not stay behind; a missing file and an empty one both pass.
        EXPECT_EQ(store.ReadFile(File).value_or(""), "");
    }
}

TEST_F(AdManager, RecentPricesAreKeptInAWindowAndLeftOutOfARecordWhileEmpty) {
    const auto json = [] {
        // A new RecentEcpms for each record forces a read of the stored file, so these checks
        // cover loading as well as the window.
        Ilrd record;
        RecentEcpms().ApplyRecentEcpms(record);
        return record.ConvertToJson();
    };
    store.WriteFile("recent_shown_ecpms", "{nonsense");
    EXPECT_EQ(json().find("recent"), std::string::npos);
    EXPECT_NE(json().find(R"("adUnitName":null)"), std::string::npos);
    // Each price goes through its own object, and so through the file. 0 and 12000 are refused, 5
    // falls out of the default window of three, and 6, 7 and 8 remain, with an average of 7.
    for (const double ecpm : {5, 6, 0, 7, 12000, 8}) RecentEcpms().TrackShownEcpm(AdFormat::Rewarded, ecpm);
    EXPECT_NE(json().find(R"("recentRewardedEcpms":[6,7,8])"), std::string::npos) << json();
    EXPECT_EQ(RecentEcpms().GetRecentRewardedEcpmAverage(), 7);
}

}  // namespace
