/*
 * Compares the rows of a full and of an empty build record, including how a time of 0 ticks is
 * shown.
 */
#include "app/config/build_info.h"

#include "base/records/json.h"

#include <gtest/gtest.h>

// Lets WriteJson turn the rows into one text, so that the comparison also covers their order.
template <class F>
void Fields(F& f, BuildInfoRow& r) {
    f("Title", r.Title);
    f("Value", r.Value);
}

TEST(BuildInfo, IsShownAlsoWhereNothingIsKnown) {
    EXPECT_EQ(WriteJson(Describe({"1.0", "main", "4add89e", 639'180'127'015'000'000})),
              R"([{"Title":"Fendral Version","Value":"1.0"},{"Title":"Git Branch","Value":"main"},)"
              R"({"Title":"Git Commit SHA","Value":"4add89e"},)"
              R"({"Title":"Build Timestamp","Value":"Thu, 25 Jun 2026 19:31:41 GMT"}])");
    EXPECT_EQ(Describe({}).front().Value, "Unknown");
    EXPECT_EQ(Describe({}).back().Value, "Mon, 01 Jan 0001 00:00:00 GMT");
}
