/*
 * Checks consent, the event builders and the campaign type against the desktop kits, whose output
 * is read back from the journal. The fixture provides the store, journal and device that the tests
 * share with the kits. Reading the lines also marks them as seen, so each check covers only what
 * was written since the one before.
 */
#include <gtest/gtest.h>

#include "base/files/temporary_folder.h"
#include "engine/device/device.h"
#include "engine/store/store.h"
#include "services/analytics/event_builders.h"
#include "services/analytics/tracking_consent.h"
#include "services/attribution/attribution_service.h"
#include "services/attribution/fendral_attribution.h"
#include "services/kits/kits_on_desk.h"
#include "services/publisher/analytics_adapter.h"

namespace {

using Lines = std::vector<std::string>;

class AnalyticsKits : public testing::Test {
protected:
    // The journal's lines since the last call.
    Lines Written() {
        const Lines& all = journal.Lines();
        // std::exchange returns the old mark and moves it to the end. With four lines and a mark
        // of 0, this call returns all four and the next one none.
        return {all.begin() + std::exchange(seen, std::ssize(all)), all.end()};
    }

    // The order matters: the store needs the folder's path and the device the journal. The kits
    // are built last and destroyed first.
    TemporaryFolder folder;
    Provided<Store> store{folder.Path};
    Provided<Journal> journal;
    Provided<Device> device{journal, false};
    // Optional, so that a test can rebuild the kits while the store and journal live on.
    std::optional<KitsOnDesk> kits{std::in_place};
    std::ptrdiff_t seen = 0;
};

TEST_F(AnalyticsKits, ARefusalHoldsAtOnceAndAfterARestart) {
    // The event sent before InitializeAnalytics must leave no line, nor may the parameter without
    // a value, while `true` is written as 1.
    const auto report = [] {
        OrrivantAnalyticsManager adapter;
        adapter.LogEvent("too_early");
        adapter.InitializeAnalytics();
        adapter.LogEvent("shown", {{"none", {}}, {"paid", true}});
        adapter.LogMessage("a step");
        adapter.LogException(std::runtime_error("a fault"));
        The<Attribution>().TrackEvent({.Token = "token"});
    };
    const Lines all{"analytics: shown paid=1", "crash reports: a step", "crash reports: exception: a fault",
                    "attribution: event token"};
    const auto answer = [this](bool isGranted) {
        using enum ConsentPurpose;
        for (const ConsentPurpose purpose : {Analytics, Crash, Attribution})
            TrackingConsent().Record(purpose, isGranted);
        // Drops the lines that recording the answer may have written.
        Written();
    };
    report();
    EXPECT_EQ(Written(), all);

    answer(false);
    report();
    EXPECT_EQ(Written(), Lines{});

    // The refusal is not recorded again, so only what outlived the old kits can keep the new ones
    // silent.
    kits.emplace();
    const TrackingConsent restarted;
    Written();
    report();
    EXPECT_EQ(Written(), Lines{});

    answer(true);
    report();
    EXPECT_EQ(Written(), all);
}

TEST_F(AnalyticsKits, BuildersValidateAndWaitForTheirBlockers) {
    GdprTrackingEventBlocker blocker;
    AnalyticsTrackingService analytics(The<Analytics>(), {&blocker});
    // The attribution builder looks this up when it sends.
    const Provided<FendralAttribution> door;
    AttributionTrackingService attribution({&blocker});

    // Setting `a` again replaces 1 but keeps its place before the version. The next two events
    // fail, one without a name and one without a key, yet they use up the indexes 1 and 2.
    analytics.EventBuilder("plain").AddParameter("a", 1).SetVersion(2).AddParameter("a", "again").Send();
    analytics.EventBuilder().SetVersion(1).Send();
    analytics.EventBuilder("keyless").SetIsGeneric(true).SetStep("one").Send();
    EXPECT_EQ(Written(), Lines{"analytics: plain event_index=0 a=again version=2"});

    blocker.SetGdprConsent(false);
    // A generic event drops the name `x`, so 0.5 becomes arg0 and 7 becomes arg1.
    analytics.EventBuilder("any")
        .SetIsGeneric(true)
        .SetKey("k")
        .SetStep("s")
        .AddParameter("x", 0.5)
        .AddGeneric(7)
        .Send();
    analytics.SetAnalyticsUserProperty("mood", "calm");
    attribution.EventBuilder("buy").AddParameter("a", "b").SetCallbackId("c").SetTransactionId("t").Send();
    // A second refusal must neither release nor lose what is held.
    blocker.SetGdprConsent(false);
    EXPECT_EQ(Written(), Lines{});
    blocker.SetGdprConsent(true);
    EXPECT_EQ(Written(), (Lines{"analytics: any event_index=3 key=k step=s arg0=0.5 arg1=7",
                                "analytics: the player's mood is calm",
                                "attribution: event buy a=b callback_id=c transaction_id=t"}));
}

TEST_F(AnalyticsKits, TheFirstAttributionDecidesTheCampaignType) {
    const std::pair<const char*, CampaignType> cases[] = {{"Spring-CPE-roas", CampaignType::Cpe},
                                                          {"us_TOP", CampaignType::Cpe},
                                                          {"ROAS_d7", CampaignType::Roas},
                                                          {"", CampaignType::Other}};
    Tracking tracking;
    for (const auto& [name, type] : cases) {
        // Each case has to start without the type that the previous one stored.
        store.Delete("Fendral.Campaign.Type");
        AttributionSource source;
        const AttributionService service(store, tracking, source);
        source.AttributionChanged.Raise({.Campaign = name});
        // If a later campaign counted, "ROAS_d7" would end as Cpe.
        source.AttributionChanged.Raise({.Campaign = "later-cpe"});
        EXPECT_EQ(service.Campaign(), type) << name;
        // A second service gets no signal here and has to find the type in the store.
        EXPECT_EQ(AttributionService(store, tracking, source).Campaign(), type) << name;
    }
}

}  // namespace
