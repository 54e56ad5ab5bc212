/*
 * Checks the text and numbers of events in the form in which an Analytics receiver gets them.
 * LastEvent is opened on a provided Tracking and keeps just the latest event, so an expectation
 * must directly follow its call. The order of calls matters too: event_index goes on from 0 to 1.
 */
#include "game/economy/tracking/trovara_tracking.h"

#include <gtest/gtest.h>

#include "base/core/the.h"

namespace {

struct LastEvent : Analytics {
    void LogEvent(std::string_view name, const FendralParameters& parameters) override {
        Text = fmt::format("{} {}", name, ToJoinString(parameters));
        Parameters = parameters;
    }
    void SetUserProperty(std::string_view, std::string_view) override {}

    std::string Text;
    FendralParameters Parameters;
};

TEST(TrovaraTracking, NumbersAndNamesHaveTheirAgreedForms) {
    LastEvent last;
    Provided<Tracking> tracking;
    tracking.Open(last);

    TrackTrovaraEventStart("easter", FromUnixSeconds(1'700'000'000.5), std::nullopt);
    EXPECT_EQ(last.Text, "trovara_event_start event_id: easter, timestamp: 1700000000.5, version: 2, event_index: 0");
    TrackTrovaraCollectionBadgeClaimed("Sea Shells");
    EXPECT_EQ(last.Text, "badge_claim feature: collections, badge_name: sea_shells, version: 2, event_index: 1");

    // Revenue, the parameter at index 4, is rounded to six decimals. Ties go to the even digit:
    // 2.5e-6 falls to 2e-6, but 3.5e-6 rises to 4e-6.
    const std::pair<double, double> revenues[] = {{0.00123456789, 0.001235}, {2.5e-6, 2e-6}, {3.5e-6, 4e-6}};
    for (const auto& [paid, sent] : revenues) {
        const AdImpressionData impression{.Revenue = paid};
        OnAdRevenuePaidEvent(&impression);
        EXPECT_DOUBLE_EQ(std::get<double>(last.Parameters.at(4).Value), sent);
    }
}

}  // namespace
