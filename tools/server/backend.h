// What the development server does with a request: it checks the signature, plays the faults of the answers file, asks
// the route, saves what changed and writes a line of requests.jsonl.
#pragma once

#include <filesystem>
#include <functional>
#include <map>
#include <mutex>
#include <nlohmann/json.hpp>
#include <string>

#include "server/http.h"
#include "server/social/backend.h"

class Backend {
public:
    // `address` is what clients reach it by, such as http://127.0.0.1:8470. Fails if a file cannot be read.
    Backend(std::filesystem::path dataFolder, std::filesystem::path answersFile, std::string address);

    HttpAnswer Handle(const HttpRequest& request);  // from any thread
    void HandleChatEvent(int socket, const std::string& text);
    void ForgetSocket(int socket);
    std::function<void(SocketOrder)> CarryOrder = [](SocketOrder) {};  // gets what is to be sent on the WebSockets

    // Writes the publisher.json that lets the game in this data folder talk to the server.
    void WriteSettingsFor(const std::filesystem::path& playerFolder,
                          const std::filesystem::path& trustedCertificate = {}) const;

private:
    HttpAnswer Answer(const HttpRequest& request, const std::string& path, const nlohmann::json& record);
    bool IsSigned(const HttpRequest& request) const;
    nlohmann::json TakeFault(const std::string& path);
    void ReadAnswers();
    void RefreshAnswers();
    void Save();
    void LogRequest(const nlohmann::json& line) const;

    const std::filesystem::path dataFolder, answersFile;
    const std::string address;
    std::string gameId, gameSecret;

    std::mutex mutex;
    nlohmann::json saved, answers = nlohmann::json::object();
    std::string savedText, answersText;
    std::optional<SocialBackend> social;
    std::map<std::string, int> faultsPlayed;  // by path, since the answers file last changed
};
