/*
 * Turns a delivered chat record into a message object of the class for its kind. The MessageKinds
 * table drives it: ConvertPayloadToChatMessage finds the row by payload type, the row's Make
 * builds the object from the matching payload member, and the sender, channel and times are added
 * last. RowOf searches the same table by enum value, so a new kind needs a row here for both
 * lookups.
 */
#include "services/social/chat/chat_messages.h"

#include <algorithm>

#include "base/text/text.h"

namespace social {
namespace {

// For the classes that derive from their data.
template <class Data>
void Fill(std::type_identity_t<Data>& message, const Data& data) {
    // type_identity_t keeps the message out of deduction, so Data comes from the second argument
    // and the message binds as its base. Just that base is assigned; the ChatMessage part stays as
    // it is.
    message = data;
}

void Fill(TextMessage& message, const std::string& text) { message.Text = text; }

void Fill(HelpMessage& message, const HelpRequestData& data) {
    message.Max = data.Requested;
    message.Received = data.Received;
    message.Senders = data.Senders;
}

void Fill(JoinRequestMessage& message, const JoinRequestData& data) {
    message.RequestingSocialId = data.SocialId;
    message.RequestingPlayerName = data.PlayerName;
    message.RequestingProfilePicture = data.ProfilePicture;
}

// The member pointer is a template argument, so each kind yields a plain function pointer of one
// signature for the table.
template <class Message, auto Member>
std::shared_ptr<ChatMessage> Make(const MessagePayload& payload) {
    if (!(payload.*Member)) return nullptr;
    const auto message = std::make_shared<Message>();
    Fill(*message, *(payload.*Member));
    return message;
}

using enum ChatMessageType;
// PayloadType must be lower case here, because the lookup lower-cases the incoming name first.
// TEAM_UPDATES has no row, so RowOf fails for it.
constexpr MessageKindRow MessageKinds[] = {
    {.Type = TEXT,
     .PayloadType = "text",
     .Make = Make<TextMessage, &MessagePayload::TextMessage>,
     .AnnouncesUpdate = true},
    {.Type = HELP,
     .PayloadType = "help_request",
     .Make = Make<HelpMessage, &MessagePayload::HelpRequest>,
     .AnnouncesUpdate = true},
    {.Type = REWARD,
     .PayloadType = "reward",
     .Make = Make<RewardMessage, &MessagePayload::Reward>,
     .AnnouncesUpdate = true},
    {.Type = JOIN_REQUEST,
     .PayloadType = "join_request",
     .Make = Make<JoinRequestMessage, &MessagePayload::JoinRequest>,
     .ChangesJoinRequests = true},
    {.Type = JOIN_ACCEPT,
     .PayloadType = "join_accept",
     .Make = Make<JoinAcceptMessage, &MessagePayload::JoinAccept>,
     .AnnouncesUpdate = true,
     .ChangesJoinRequests = true},
    {.Type = JOIN_REJECT,
     .PayloadType = "join_reject",
     .Make = Make<JoinRejectMessage, &MessagePayload::JoinReject>,
     .AnnouncesUpdate = true,
     .ChangesJoinRequests = true},
    {.Type = KICK, .PayloadType = "kick", .Make = Make<KickMessage, &MessagePayload::Kick>},
    {.Type = MEMBER_LEFT, .PayloadType = "member_left", .Make = Make<MemberLeftMessage, &MessagePayload::MemberLeft>},
    {.Type = MEMBER_ROLE_UPDATED,
     .PayloadType = "member_role_updated",
     .Make = Make<MemberRoleUpdatedMessage, &MessagePayload::MemberRoleUpdated>},
};

std::string SenderNameOf(const MessageContentPayload& delivered) {
    // For these two IDs the ID itself serves as the name, even if the record brings another.
    if (delivered.SenderId == "dashboard-admin" || delivered.SenderId == "system-admin") return delivered.SenderId;
    return delivered.SenderName.empty() ? "Unknown" : delivered.SenderName;
}

}  // namespace

const MessageKindRow& RowOf(ChatMessageType type) {
    const auto* const row = std::ranges::find(MessageKinds, type, &MessageKindRow::Type);
    if (row == std::end(MessageKinds)) Fail<ArgumentError>("no message has the kind {}", static_cast<int>(type));
    return *row;
}

std::shared_ptr<ChatMessage> ConvertPayloadToChatMessage(const MessageContentPayload& delivered,
                                                         const std::string& channelId) {
    // The payload type alone picks the row: a record of type `kick` that carries just a reward
    // gives null, not a reward message.
    const auto* const row =
        std::ranges::find(MessageKinds, LowerCase(delivered.PayloadType), &MessageKindRow::PayloadType);
    if (row == std::end(MessageKinds) || !delivered.SpecificPayload) return nullptr;
    std::shared_ptr<ChatMessage> message = row->Make(*delivered.SpecificPayload);
    if (!message) return nullptr;
    message->ID = delivered.Id;
    message->Channel = channelId;
    message->Sender = {
        .Id = delivered.SenderId, .Name = SenderNameOf(delivered), .ProfilePicture = delivered.SenderProfilePicture};
    message->CreatedAt = delivered.CreatedAt;
    message->UpdatedAt = delivered.UpdatedAt;
    return message;
}

}  // namespace social
