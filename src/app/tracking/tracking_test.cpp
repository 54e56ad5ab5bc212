/*
 * Drives Tracking with small analytics classes that record what reaches them, and reads parameter
 * collections from JSON text.
 */
#include "app/tracking/tracking.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include "app/tracking/parameter_collection.h"

// Calls made before Open must reach the service afterwards: properties first, then events in call
// order, with calls after Open at the end.
TEST(Tracking, WaitsUntilItIsOpened) {
    struct Told : Analytics {
        void LogEvent(std::string_view name, const FendralParameters& parameters) override {
            std::string line(name);
            for (const FendralParameter& each : parameters) {
                std::visit([&](const auto& value) { line += fmt::format(" {}={}", each.Name, value); }, each.Value);
            }
            Lines.push_back(line);
        }
        void SetUserProperty(std::string_view name, std::string_view value) override {
            Lines.push_back(fmt::format("{} is {}", name, value));
        }
        std::vector<std::string> Lines;
    } told;

    Tracking tracking;
    tracking.TrackButtonClicked("sound", "off");
    tracking.SetAnalyticsUserProperty("mood", "calm");
    tracking.SetAnalyticsUserProperty("pet", "cat");
    // Replaces "calm" but keeps the place before "pet".
    tracking.SetAnalyticsUserProperty("mood", "merry");
    tracking.LogAnalyticsEvent("found", {{"seconds", 1.5}}, 3);
    EXPECT_TRUE(told.Lines.empty());
    tracking.Open(told);
    tracking.TrackButtonClicked("play");
    // The index follows the sending order across queued and direct calls: 0 and 1 were held back,
    // 2 was sent at once.
    EXPECT_EQ(
        told.Lines,
        (std::vector<std::string>{
            "mood is merry", "pet is cat", "gui_interaction gui_element=sound value=off version=1 event_index=0",
            "found seconds=1.5 version=3 event_index=1", "gui_interaction gui_element=play version=1 event_index=2"}));
}

TEST(Tracking, AFailureStopsNothingElse) {
    struct Picky : Analytics {
        void LogEvent(std::string_view name, const FendralParameters&) override { Sent += name; }
        void SetUserProperty(std::string_view name, std::string_view) override {
            if (name == "bad") throw std::runtime_error("refused");
            Sent += name;
        }
        std::string Sent;
    } kit;

    Tracking tracking;
    // Refused by the kit on Open; the property after it must still arrive.
    tracking.SetAnalyticsUserProperty("bad", "1");
    tracking.SetAnalyticsUserProperty("good,", "1");
    // The null action is skipped and the throwing one is logged; the event behind them is still
    // sent.
    tracking.Track({nullptr, [](Tracking&) { throw std::runtime_error("broken"); }});
    tracking.LogAnalyticsEvent("event");
    tracking.Open(kit);
    EXPECT_EQ(kit.Sent, "good,event");
}

TEST(Tracking, ParametersAreReadFromAnArrayOnly) {
    // The first entry has no ValueType and reads as Long. The second has type 2, so "x" is used
    // and 5 ignored.
    EXPECT_EQ(ToJoinString(ReadParameterCollection(R"([{"ParameterName": "a", "LongValue": 1},
        {"ParameterName": "b", "ValueType": 2, "StringValue": "x", "LongValue": 5}])")),
              "a: 1, b: x");
    EXPECT_TRUE(ReadParameterCollection(R"({"ParameterName": "a"})").empty());
    EXPECT_ANY_THROW(ReadParameterCollection(R"([{"ParameterName": "a"}, {"ParameterName": "a"}])"));
}
