// The development server on a free port, with a player's data folder that knows it:
//
//     DevServer server(R"({"answers": {"/v3/open": {"user_country": "DE"}}})");
//     EXPECT_TRUE(PlayScript("go-on\nwait-for-publisher", server.Player));
//     EXPECT_EQ(server.Records("/v3/tos/accept").size(), 1u);
#pragma once

#include <filesystem>
#include <nlohmann/json_fwd.hpp>
#include <optional>
#include <string_view>
#include <vector>

#include "base/files/temporary_folder.h"
#include "server/development_server.h"

class DevServer {
    const TemporaryFolder folder;

public:
    explicit DevServer(std::string_view changes = "{}", bool usesTls = false);

    // Writes the answers file: the default one with these changes merged over it.
    void ChangeAnswers(std::string_view changes);

    void Stop() { server.reset(); }
    void Start();  // again, on the same port and with all that it kept
    DevelopmentServer* operator->() { return &server.value(); }

    std::vector<nlohmann::json> Requests() const;                      // the lines of requests.jsonl
    std::vector<nlohmann::json> Records(std::string_view path) const;  // of the requests that were answered with 200

    const std::filesystem::path Player = folder.Path / "player";

private:
    ServerOptions options{.Port = 0, .Data = folder.Path / "server", .Answers = folder.Path / "answers.json"};
    std::optional<DevelopmentServer> server;
};
