#include <gtest/gtest.h>

#include "base/files/temporary_folder.h"
#include "testing/play_script.h"

TEST(RandomPlayer, LogsNoErrorsAndLeavesAGameThatPlays) {
    const TemporaryFolder folder;
    // Cheats can leave the tutorial nothing to point at, and a second request for a map is refused during a load.
    const std::vector<std::string_view> tolerated = {"nothing is left to be found", "A level is already loading"};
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
