// A publisher's server for tests and benchmarks. It keeps what it receives and answers as it is told.
#pragma once

#include <fmt/core.h>

#include <filesystem>
#include <map>
#include <mutex>
#include <nlohmann/json.hpp>

#include "base/files/files.h"
#include "engine/network/test_server.h"

// Answers over a real socket through TestServer, so the code under test runs its normal network
// path. Handle stores each request and looks up the answer by path. It shares the answers and
// requests with Answer and Received, and the lock guards both.
class TestPublisher {
public:
    using Json = nlohmann::ordered_json;

    struct Request {
        std::string Path, Head, Body;

        Json Envelope() const { return Json::parse(Body); }
        // The envelope carries the record as text, so it is parsed twice: the body {"data":
        // "{\"level\": 3}"} gives {"level": 3}. A body that is no JSON throws.
        Json Record() const { return Json::parse(Envelope()["data"].get<std::string>()); }
    };

    // A later Answer for the same path replaces this one.
    TestPublisher() { Answer("/v3/open", 200, R"({"user_id": "u1", "hash": "h1"})"); }

    // Points every host at this server and fixes the secret, so a test can compute the expected
    // signature itself.
    void WriteSettings(const std::filesystem::path& dataFolder) const {
        const Json settings = {{"ApiHost", Host()},
                               {"PushHost", Host()},
                               {"LiveOpsHost", Host()},
                               {"GameId", "game"},
                               {"GameSecret", "secret"}};
        WriteFile(dataFolder / "publisher.json", settings.dump());
    }
    std::string Host() const { return server.Url(""); }

    // Other paths get 200 and an empty body.
    void Answer(const std::string& path, int status, std::string_view body = {}) {
        const std::lock_guard hold(lock);
        answers[path] = HttpText(status, body);
    }

    std::vector<Request> Received(std::string_view path) {
        const std::lock_guard hold(lock);
        // A copy in order of arrival, which stays valid while further requests come in.
        std::vector<Request> found = requests;
        std::erase_if(found, [&](const Request& request) { return request.Path != path; });
        return found;
    }

private:
    static std::string HttpText(int status, std::string_view body) {
        return fmt::format("HTTP/1.1 {} Status\r\nConnection: close\r\nContent-Length: {}\r\n\r\n{}", status,
                           body.size(), body);
    }

    std::string Handle(const std::string& text) {
        // For "POST /v3/open HTTP/1.1" the path starts at 5 and the next space is at 13, which
        // leaves the 8 characters "/v3/open".
        const std::size_t pathStart = text.find(' ') + 1, bodyStart = text.find("\r\n\r\n");
        const std::string path = text.substr(pathStart, text.find(' ', pathStart) - pathStart);

        const std::lock_guard hold(lock);
        // Two bytes past bodyStart keep the line break of the last header, so each header line in
        // Head ends alike. Four bytes skip the blank line too.
        requests.push_back({.Path = path, .Head = text.substr(0, bodyStart + 2), .Body = text.substr(bodyStart + 4)});
        return answers.contains(path) ? answers[path] : HttpText(200, "");
    }

    std::mutex lock;
    std::map<std::string, std::string> answers;
    std::vector<Request> requests;
    // Declared last, so the lock and the containers exist before the first request can arrive and
    // outlive the server.
    TestServer server{[this](const std::string& text) { return Handle(text); }};
};
