/*
 * Checks how fractions are parsed from differently written texts, and which text remains after
 * several loads.
 */
#include "app/config/remote_values.h"

#include <gtest/gtest.h>

TEST(RemoteValues, FractionsAreReadInEveryNumberStyle) {
    const std::pair<const char*, double> cases[] = {
        {"1,234.5", 1234.5}, {" (2.5) ", -2.5}, {"3-", -3}, {"1e2", 100}, {"1,5e", 1}, {"0.1,5", 1}, {"", 1},
    };
    for (const auto& [text, number] : cases) {
        RemoteValues remote;
        remote.Set("key", text);
        // The fallback is 1.0, so a 1 in the table marks a text that cannot be parsed, such as
        // "1,5e".
        EXPECT_EQ(remote.Get("key", 1.0), number) << text;
    }
}

TEST(RemoteValues, ConfigurationsLoadOnTopOfEachOtherAndLocalValuesWin) {
    RemoteValues remote;
    remote.Set("local", "mine");
    EXPECT_TRUE(remote.Init(R"({"tag": "A", "data": {"keys": ["old", "local", "gone"], "values": ["1", "2", "3"]}})"));
    // The null removes "gone", and "y" lacks a value, hence false; "x" and the tag B stay.
    EXPECT_FALSE(remote.Init(R"({"tag": "B", "data": {"keys": ["x", "gone", "y"], "values": ["4", null]}})"));
    EXPECT_FALSE(remote.Init(R"({"tag": "C", "data": )"));
    EXPECT_EQ(remote.All(), (RemoteValues::Texts{{"local", "mine"}, {"old", "1"}, {"x", "4"}}));
    EXPECT_EQ(remote.Tag(), "B");
}
