// The other side of the social layer: its proxy, its chat and its report page. docs/social.md tells the rules.
#pragma once

#include <filesystem>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "server/http.h"

struct Call;
namespace social {
class SocialWorld;
}

class SocialBackend {
public:
    // Fails if the file exists and cannot be read.
    SocialBackend(std::filesystem::path stateFile, std::string gameId, std::string gameSecret);
    ~SocialBackend();

    HttpAnswer AnswerRequest(Call& call);  // its signature is already checked
    HttpAnswer OpenSocket(const Call& call);
    HttpAnswer ShowReport(const Call& call) const;

    // With a `denial` the event is denied for that reason and has no effect. Returns whether it was acknowledged.
    bool HandleChatEvent(int socket, const std::string& text, const std::optional<std::string>& denial);
    void ForgetSocket(int socket);

    std::vector<SocketOrder> TakeOrders();
    void Save();

private:
    const std::filesystem::path stateFile;
    const std::string gameId, gameSecret;
    std::string savedText;
    std::unique_ptr<social::SocialWorld> world;
};
