// The whole game against the development server.
#include <fmt/format.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <nlohmann/json.hpp>

#include "base/files/files.h"
#include "testing/dev_server.h"
#include "testing/play_script.h"

namespace {

// Makes the terms optional, so that a script can play on without accepting them first.
constexpr std::string_view NoTerms = R"({"answers": {"/v3/open": {"compliance": {"tos": {"required": false}}}}})";
// Script lines that play up to the first found item. Tests splice them in to show that the map can
// really be played.
constexpr std::string_view FindAnItem = R"(
wait-for-journal "analytics: level_start"
go-on
tap item any
expect map.found 1
)";

// Keeps the order of the server's request list, so one comparison checks the number of requests,
// their order and their results.
std::vector<int> StatusesOf(const DevServer& server, const std::string& path) {
    std::vector<int> statuses;
    for (const nlohmann::json& request : server.Requests()) {
        if (request["path"] == path) statuses.push_back(request["status"]);
    }
    return statuses;
}

}  // namespace

TEST(Publisher, ThirtyEventsSurviveAKillAndArriveOnce) {
    DevServer server(NoTerms);
    ASSERT_TRUE(PlayScript("wait-for-publisher\nquit", server.Player));

    // With the server down, the events below can only wait in the game's own queue.
    server.Stop();
    std::string script = "wait-for-journal \"analytics: \"\n";
    std::vector<std::string> sent;
    // The numbers run from 10 to 39, all with two digits, so sorting the names as text gives the
    // order in which they were sent.
    for (int number = 10; number < 40; ++number) {
        sent.push_back(fmt::format("numbered_{}", number));
        script += fmt::format("cheat Publisher \"Send event\" {}\n", sent.back());
    }
    // The two seconds leave the queue time to save itself before the kill, as its saves are half a
    // second apart.
    ASSERT_TRUE(PlayAndKill(script + "wait 2", server.Player));

    server.Start();
    // The second run would deliver again whatever the first one failed to remove from the saved
    // queue.
    for (int run = 0; run < 2; ++run) ASSERT_TRUE(PlayScript("wait-for-publisher\nquit", server.Player));

    std::vector<std::string> arrived;
    for (const nlohmann::json& event : server.Records("/v3/event")) {
        if (const std::string type = event["type"]; type.starts_with("numbered_")) arrived.push_back(type);
    }
    // Retries may arrive in another order, so only the content counts: a lost or repeated event
    // still makes the lists differ.
    std::ranges::sort(arrived);
    EXPECT_EQ(arrived, sent);
}

TEST(Publisher, ABadServerNeverKeepsThePlayerFromTheGame) {
    // The first set fails with status 500. The second replaces the bodies with text that is no
    // JSON, or with JSON of another shape.
    const char* const faults[] = {
        R"({"/v3/open": {"status": 500}, "/v4/user": {"status": 500}, "/v3/storage/download": {"status": 500}})",
        R"({"/v3/open": {"body": "<html>"}, "/v4/user": {"body": "[]"}, "/v3/event/retrieve": {"body": "7"}})",
    };
    for (const char* const fault : faults) {
        // The doubled braces are literal ones for the formatter, and the single pair takes the
        // fault.
        DevServer server(fmt::format(R"({{"faults": {}}})", fault));
        EXPECT_TRUE(PlayScript(fmt::format("{}expect publisher.ready true\nquit", FindAnItem), server.Player)) << fault;
    }
}

TEST(Publisher, DamagedSettingsMakeAnOfflinePlayerWhoKeepsTheLocalValues) {
    DevServer server;
    // The address is right and only GameSecret is absent, so the empty request list at the end
    // shows that the settings were refused as a whole.
    WriteFile(server.Player / "publisher.json",
              fmt::format(R"({{"ApiHost": "{}", "GameId": "a"}})", server->Address()));
    WriteFile(server.Player / "remote.json", R"({"colour": "red"})");
    EXPECT_TRUE(PlayScript(fmt::format(R"({}
cheat Publisher "Send event" lost
pause 10
wait-for-publisher
expect publisher.online false
expect publisher.waiting 0
expect remote.colour red
quit)",
                                       FindAnItem),
                           server.Player, {"GameSecret is missing"}));
    EXPECT_TRUE(server.Requests().empty());
}

// Both the local file and the server set `colour`, but only the server sets `size`. The second
// start expects red and large: the local value wins, and the server's values fill the gaps.
TEST(Publisher, ANewPlayerPlaysAndTheNextStartGets204) {
    DevServer server(R"({"remote": {"colour": "blue", "size": "large"}})");
    WriteFile(server.Player / "remote.json", R"({"colour": "red"})");
    ASSERT_TRUE(PlayScript(fmt::format(R"(
wait-for "OrrivantUI TosPopup"
expect publisher.gate terms
tap acceptButton
{}
bridge SetDeviceToken abc
wait-for-publisher
wait-for-journal "publisher: /v3/event 200 orrivant_send_device_token"
quit)",
                                       FindAnItem),
                           server.Player));
    ASSERT_TRUE(PlayScript(R"(
wait-for "Trovara TapToPlayMenu"
expect remote.colour red
expect remote.size large
wait-for-publisher
quit)",
                           server.Player));

    EXPECT_EQ(StatusesOf(server, "/v3/open"), (std::vector{200, 204}));
    // One entry for two runs: the accepted terms are not sent again at the second start.
    EXPECT_EQ(StatusesOf(server, "/v3/tos/accept"), std::vector{200});
    EXPECT_EQ(StatusesOf(server, "/v3/session"), std::vector{200}) << "the first run's, which ended when it quit";
}
