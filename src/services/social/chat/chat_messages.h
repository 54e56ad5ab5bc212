// The messages of a team's chat, one class for each kind.
#pragma once

#include <memory>

#include "services/social/chat/chat_records.h"
#include "services/social/teams/team.h"

namespace social {

// No message is of the kind TEAM_UPDATES.
enum class ChatMessageType {
    TEXT,
    HELP,
    REWARD,
    JOIN_REQUEST,
    JOIN_ACCEPT,
    TEAM_UPDATES,
    JOIN_REJECT,
    KICK,
    MEMBER_LEFT,
    MEMBER_ROLE_UPDATED
};

struct ChatMessage {
    virtual ~ChatMessage() = default;

    std::string ID, Channel;
    TeamMember Sender;  // only with id, name and picture
    ChatMessageType Type = ChatMessageType::TEXT;
    std::int64_t CreatedAt = 0, UpdatedAt = 0;

    // Null for a message of another class.
    template <class Message>
    const Message* As() const {
        return dynamic_cast<const Message*>(this);
    }
};
using ChatMessages = std::vector<std::shared_ptr<ChatMessage>>;

template <ChatMessageType Kind>
struct ChatMessageOf : ChatMessage {
    ChatMessageOf() { Type = Kind; }
};

struct TextMessage : ChatMessageOf<ChatMessageType::TEXT> {
    std::string Text;
};

struct HelpMessage : ChatMessageOf<ChatMessageType::HELP> {
    int Max = 0, Received = 0;
    std::vector<std::string> Senders;
    bool IsHelpedByMe = false;  // since the app started

    void Help() { IsHelpedByMe = true; }
};

struct RewardMessage : ChatMessageOf<ChatMessageType::REWARD>, RewardData {
    bool IsClaimedByMe = false;  // since the app started

    void Claim() { IsClaimedByMe = true; }
};

struct JoinRequestMessage : ChatMessageOf<ChatMessageType::JOIN_REQUEST> {
    std::string RequestingSocialId, RequestingPlayerName, RequestingProfilePicture;
};

struct JoinAcceptMessage : ChatMessageOf<ChatMessageType::JOIN_ACCEPT>, JoinAcceptData {
    bool AutoAccepted() const { return SocialId.empty(); }
};

struct JoinRejectMessage : ChatMessageOf<ChatMessageType::JOIN_REJECT>, JoinRejectData {};
struct KickMessage : ChatMessageOf<ChatMessageType::KICK>, KickData {};
struct MemberLeftMessage : ChatMessageOf<ChatMessageType::MEMBER_LEFT>, MemberLeftData {};
struct MemberRoleUpdatedMessage : ChatMessageOf<ChatMessageType::MEMBER_ROLE_UPDATED>, MemberRoleUpdatedData {};

// How the chat treats one kind of message.
struct MessageKindRow {
    ChatMessageType Type;
    std::string_view PayloadType;
    std::shared_ptr<ChatMessage> (*Make)(const MessagePayload&);  // null if the payload lacks the kind's member
    bool AnnouncesUpdate = false;
    bool ChangesJoinRequests = false;
};
const MessageKindRow& RowOf(ChatMessageType type);

// Null for an unknown kind, and if the kind's data is missing.
std::shared_ptr<ChatMessage> ConvertPayloadToChatMessage(const MessageContentPayload& delivered,
                                                         const std::string& channelId);

}  // namespace social
