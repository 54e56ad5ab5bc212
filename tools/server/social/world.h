// The players, teams and sockets of the development server, with what its requests and its chat both need of them.
#pragma once

#include <map>
#include <set>

#include "base/core/error.h"
#include "base/records/type.h"
#include "server/http.h"
#include "server/social/state.h"

namespace social {

// Ends a request with an error body, or a chat event with "denied".
struct Refusal : Error {
    Refusal(int status, const std::string& reason, int code = 0)
        : Error(reason), Status(status), Code(code != 0 ? code : status) {}

    int Status, Code;
};

struct ChatSocket {
    std::string SocialId;
    std::set<std::string> Channels;
};

std::int64_t Now();  // Unix seconds

class SocialWorld {
public:
    SocialState State;
    std::map<int, ChatSocket> Sockets;
    std::vector<SocketOrder> Outbox;  // carried out after each request or event

    // Both refuse an unknown id.
    SavedPlayer& PlayerWithId(const std::string& socialId);
    SavedTeam& TeamWithId(const std::string& teamId);

    SavedTeam* TeamOf(const std::string& socialId);  // null for a player who is a member of none
    bool IsOnline(const std::string& socialId) const;

    // Adds a message to the team's chat and sends it to the members who listen.
    MessageContentPayload Publish(SavedTeam& team, const SavedPlayer& sender, std::string payloadType,
                                  MessagePayload payload);
    void SendToPlayer(const std::string& socialId, const MessageContentPayload& message);  // on the personal channel

    // Answers with "acked" or "denied". Returns false for "denied".
    bool HandleChatEvent(int socket, const ChatEnvelope& event);
    void Deny(int socket, const ChatEnvelope& event, const std::string& reason);

private:
    AckPayloadWrapper RunChatEvent(ChatSocket& from, const ChatEnvelope& event);
    void Contribute(SavedTeam& team, const std::string& socialId, const ChatEnvelope& event);
    void Broadcast(const SavedTeam& team, const std::string& type, const MessageContentPayload& message);
    void Send(int socket, const std::string& type, const std::string& channel, std::string payload);
};

SavedMember* FindMember(SavedTeam& team, const std::string& socialId);  // also an applicant

// Refuses JSON that is no such record.
void ReadOrRefuse(std::string_view json, const Type& type, void* record);

}  // namespace social
