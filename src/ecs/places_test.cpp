/*
 * Tests that a record is noted merely because some code uses it, and that CheckPlaces names the
 * clashing records and the nearest free place.
 */
#include "ecs/places.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "ecs/contexts.h"

namespace {

struct NeverCreated {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "NeverCreated"};
};

TEST(Places, ARecordIsKnownBeforeTheCodeThatUsesItRuns) {
    // Compiling the call to Create is enough; the lambda never runs.
    [[maybe_unused]] const auto neverCalled = [](GameContext& game) { game.Create(NeverCreated{}); };
    EXPECT_EQ(std::ranges::count(ecs::UsedRows(), &NeverCreated::Row), 1);
}

TEST(Places, TwoEventsOrCleanupsOfOneContextCannotShareAPlace) {
    const ecs::Row first{.Context = In::Game, .Name = "A", .Events = {{On::Added, 5}}, .Cleanup = {Ends::Record, 7}};
    // Each case is checked together with `first`. In the first one, place 6 is taken by B's own
    // other event, so 4 is suggested. The third shows that two events of one record clash as well.
    // An empty error means that no clash is expected: the contexts differ, or an event and a
    // cleanup have the same number, which are ordered separately.
    const struct {
        ecs::Row Second;
        std::string_view Error;
    } cases[] = {
        {{.Context = In::Game, .Name = "B", .Events = {{On::Added, 6}, {On::SelfRemoved, 5}}},
         "'A' and 'B' both have an event at place 5; the nearest free one is 4"},
        {{.Context = In::App | In::Game, .Name = "B", .Cleanup = {Ends::Entity, 7}},
         "'A' and 'B' both have a cleanup at place 7; the nearest free one is 8"},
        {{.Context = In::Game, .Name = "B", .Events = {{On::Added, 6}, {On::Removed, 6}}},
         "'B' and 'B' both have an event at place 6; the nearest free one is 7"},
        {{.Context = In::App, .Name = "OtherContext", .Events = {{On::Added, 5}}, .Cleanup = {Ends::Record, 7}}, ""},
        {{.Context = In::Game, .Name = "Crosswise", .Events = {{On::Added, 7}}, .Cleanup = {Ends::Record, 5}}, ""},
    };
    for (const auto& c : cases) {
        std::string error;
        try {
            ecs::CheckPlaces(std::array{&first, &c.Second});
        } catch (const std::exception& failure) {
            error = failure.what();
        }
        EXPECT_EQ(error, c.Error) << c.Second.Name;
    }
}

}  // namespace
