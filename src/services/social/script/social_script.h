// The social layer's only caller: the script commands, and what they remember for their prints (docs/social.md).
#pragma once

#include <map>
#include <memory>
#include <span>

#include "base/records/raw_json.h"
#include "services/social/chat/chat_client.h"
#include "services/social/chat/team_chat_manager.h"

namespace social {

class Leaderboard;

// How an operation ended.
struct OperationOutcome {
    bool Ok = false;
    std::string Error;
    RawJson Result;
};

class SocialScript {
public:
    explicit SocialScript(Scope& life);

    // The manager that was the current one last, or null. Its errors are collected from the first call on.
    std::shared_ptr<TeamChatManager> Chat();

    OperationOutcome Last;
    std::vector<std::string> Events;
    std::vector<ErrorEventArgs> ChatErrors;
    Team LastTeam;
    std::map<int, std::shared_ptr<Leaderboard>> Leaderboards;

    Scope& Life;

private:
    std::shared_ptr<TeamChatManager> chat;
    Connection chatErrors;
};

// Runs with the words of its line. It throws a ScriptError for a wrong word; any other exception is its outcome.
using Words = std::vector<std::string>;
using ScriptOperation = Task<OperationOutcome> (*)(Scope& scope, Words words);

struct OperationRow {
    std::string_view Name;
    ScriptOperation Run;
};
std::span<const OperationRow> SocialCommands();

std::string DescribeMessages(const ChatMessages& messages);  // as `print chat` shows them

}  // namespace social
