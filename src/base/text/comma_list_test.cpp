/*
 * Reads each text into a list that holds 1 and 2. Where the reader must refuse, the expected text
 * is that old list, so one column checks the result and that nothing changed.
 */
#include "base/text/comma_list.h"

#include <gtest/gtest.h>

TEST(CommaList, TakesAllNumbersOrNone) {
    const std::pair<const char*, const char*> cases[] = {
        {"40, 60,0", "40,60,0"}, {"5", "5"},         {"", "1,2"}, {"5,,9", "1,2"}, {"5,x", "1,2"}, {"-1", "1,2"},
        {"99999999999", "1,2"},  {"2000000", "1,2"},
    };
    for (const auto& [text, expected] : cases) {
        CommaList list{{1, 2}};
        EXPECT_EQ(FromText(text, list), std::string_view(expected) != "1,2") << text;
        EXPECT_EQ(ToText(list), expected) << text;
    }
}
