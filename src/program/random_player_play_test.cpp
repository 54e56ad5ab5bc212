#include <gtest/gtest.h>

#include "base/files/temporary_folder.h"
#include "testing/play_script.h"

TEST(RandomPlayer, LogsNoErrorsAndLeavesAGameThatPlays) {
    const TemporaryFolder folder;
    // The script commands can ask for a map during a load, which is refused.
    const std::vector<std::string_view> tolerated = {"A level is already loading"};
    EXPECT_TRUE(PlayScript(R"(
play-randomly 120
wait 6
go-home
go-on
load-map station
go-on
tap item any)",
                           folder.Path, tolerated));
}
